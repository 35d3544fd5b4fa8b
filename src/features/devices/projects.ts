import { listOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import type { ProjectListRow, ProjectQuery } from '@/features/project/projects'
import { edition } from './devices'

interface JoinedProject extends ProjectListRow {
  Code: Id
}

/** The projects in which the user takes part; the one where something is produced now stands out. */
export async function listJoined({ status, search }: ProjectQuery) {
  const query = search ? { search, app_version: 1 } : { app_version: edition() }
  const rows = listOf(await api.getStaffOrderList<JoinedProject[]>({ status, ...query }))
  return { rows: rows.map(row => ({ ...row, is_yield: Number(row.is_yield) === 2 ? 2 : 0 })) }
}

/** The projects that have devices to pay for. */
export const listWithCosts = async ({ status, search }: ProjectQuery) =>
  ({ rows: listOf(await api.deviceprojectgetlist<(ProjectListRow & { id: Id })[]>({ status, search, app_version: edition() })) })
