import { listOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { downloadUrl, exportExcel } from '@/common/exports'
import type { TableColumn } from '@/components/list/tableLines'
import type { ProjectListRow, ProjectQuery } from '@/features/project/projects'
import { projectColumns, recordedIn, type Run } from './records'

const person = { label: '人员', of: 'username' } as const
const amount = { label: '出货量', of: 'total' } as const

/** How a project's output is looked up; the server knows the kinds by their place in this list. */
export const outputKinds: { name: string; columns: TableColumn<Run>[] }[] = [
  { name: '按时间查询', columns: projectColumns },
  { name: '按砼标号查询', columns: [person, { label: '砼标号', of: 'concretename' }, amount] },
  { name: '按楼号查询', columns: [person, { label: '楼号', of: ({ House }) => `${House ?? ''}# 楼` }, amount] },
  { name: '按做法查询', columns: [person, { label: '做法', of: 'technicstename' }, amount] },
  { name: '按人员查询', columns: [person, amount] },
]

interface OutputProject extends ProjectListRow {
  ID: Id
  total?: Numeric
}

export const listOutput = async ({ status, search }: ProjectQuery) =>
  ({ rows: listOf(await api.getYieldList<OutputProject[]>({ status, search })) })

interface OutputQuery {
  id: Id
  name: string
  /** Its place in `outputKinds`. */
  type: number
}

/** Both are empty when all of it is asked for. */
export interface Days {
  from: string
  to: string
}

const isAll = ({ from }: Days) => !from

/** Only what is listed run by run has days to choose. */
export async function readOutput({ id: proid, name: proname, type }: OutputQuery, days: Days) {
  const range = type === 0 && { starttime: days.from, endtime: days.to, status: isAll(days) ? 1 : 0 }
  const answer = recordedIn(await api.getYieldDetail<{ proid?: Id; devicerun?: Run[] | null }>({ proid, type, proname, ...range }))
  return { proid: answer.proid ?? proid, runs: answer.devicerun ?? [] }
}

/** The server wants two quotation marks for a day that isn't set. */
export function exportOutput(proid: Id, { name: proname, type }: OutputQuery, days: Days) {
  const range = { starttime: days.from || "''", endtime: days.to || "''", status: isAll(days) ? 1 : 0 }
  return exportExcel(downloadUrl(api.exportyieldlist(), { proid, proname, type, ...range }))
}
