import { listOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { openPreview } from '@/features/sheets/records'
import { openPage } from '@/kit/pages'
import type { PartAddress } from './progress'

/** A journal or negotiation that tells of a part. */
export interface PartRecord {
  id: Id
  username?: string
  time: string
  content: string
  excel_file?: string
}

/** Somebody's records of one month. */
export interface RecordMonth {
  name: string
  user_id: Id
  time: string
}

interface MonthGroup {
  name: string
  time?: RecordMonth[] | null
}

const { workLogEmployWorkLog, workLogEmployMonthWorkLog } = api
const { projectAcceptanceDataProjectChangeNegotiate, projectAcceptanceDataUserProjectChangeNegotiate } = api

/** What can be attached to a part, and how it is looked at. */
export const recordKinds = {
  workLog: {
    title: '选择日志',
    askMonths: workLogEmployWorkLog,
    askMonth: workLogEmployMonthWorkLog,
    open: ({ id }: PartRecord) => openPage('/pages/journal/detail/detail', { id, swiperCurrent: 1 }),
  },
  negotiateLog: {
    title: '选择洽商记录',
    askMonths: projectAcceptanceDataProjectChangeNegotiate,
    askMonth: projectAcceptanceDataUserProjectChangeNegotiate,
    open: ({ excel_file }: PartRecord) => openPreview(excel_file),
  },
}
export type RecordKind = keyof typeof recordKinds

/** The journals or negotiations of one part of a building. */
export function recordsOf(type: RecordKind, part: Partial<PartAddress>) {
  const about = { ...part, type }
  const { askMonths, askMonth } = recordKinds[type]
  const linked = ({ id }: PartRecord) => ({ ...about, id, floor_construction_id: part.id })
  return {
    list: async () => ({ rows: listOf(await api.projectAcceptanceDataProcessRecord<PartRecord[]>(about)) }),
    attach: (record: PartRecord) => api.projectAcceptanceDataUpdateProcessRecord(linked(record)),
    detach: (record: PartRecord) => api.projectAcceptanceDataDestroyProcessRecord(linked(record)),
    listMonths: async () => listOf(await askMonths<MonthGroup[]>(about)),
    listMonth: async ({ user_id, time: month }: RecordMonth) =>
      listOf(await askMonth<PartRecord[]>({ project_id: Number(part.project_id), user_id, month })),
  }
}
