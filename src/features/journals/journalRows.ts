import { listOf, rowsOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { kindName } from './kinds'

/** Where somebody has worked, and with whom. */
export interface JournalPlace {
  construction_area?: string | null
  team_display?: string | null
  team_leader_name?: string | null
}

export const placeFacts = ({ construction_area, team_display, team_leader_name }: JournalPlace) => ({
  施工地点: construction_area || undefined,
  施工班组: team_display || undefined,
  队长: team_leader_name || undefined,
})

export interface JournalRow extends JournalPlace {
  ID?: number
  id?: number
  type: Numeric
  LogTime: string
  /** 0 while the user hasn't opened it. */
  is_read?: Numeric
  Pname?: string
  username?: string
  Content?: string | null
  pre_shift_person_count?: Numeric | null
  acceptance_record?: string | null
  acceptance_status?: Numeric | null
  construction_progress_name?: string | null
  progress_description?: string | null
}

const acceptances: Partial<Record<number, string>> = { 1: '未验收', 2: '验收合格', 3: '验收不合格需整改' }

/** What a journal says, in short. */
export function summaryOf(row: JournalRow) {
  const { Content, pre_shift_person_count: heads, construction_progress_name, progress_description } = row
  const texts = {
    1: [Content, heads || heads === 0 ? `核对人数 ${heads}人` : ''],
    2: [row.acceptance_record || acceptances[Number(row.acceptance_status)]],
    3: [construction_progress_name, progress_description],
  }[Number(row.type)]
  return texts ? texts.filter(Boolean).join(' ') || kindName(row.type) : Content || '无工作内容'
}

/** The server counts its pages from 0. */
export const listJournals = async ({ pagenum, ...query }: { pagenum: number }) =>
  rowsOf(await api.worklogViewList<JournalRow[]>({ ...query, pagenum: pagenum - 1 }))

interface ProjectAnswer {
  ID: number
  Name: string
  InnCode?: string | null
}

export async function listReadableProjects() {
  const projects = listOf(await api.worklogViewProjects<ProjectAnswer[]>())
  const named = projects.map(({ ID, Name, InnCode }) => ({ id: `${ID}`, name: InnCode ? `${Name}(${InnCode})` : Name }))
  return [{ id: '', name: '全部' }, ...named]
}
