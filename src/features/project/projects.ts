import { listOf, rowsOf, type Numeric, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'
import { useStore } from '@/common/store'

/** 1 being built, 2 awaiting settlement, 4 awaiting payment, 3 settled. */
export type ProjectStatus = 1 | 2 | 3 | 4

/** In the order of tabs and choices. */
export const projectStatuses: { name: string; value: ProjectStatus }[] = [
  { name: '在施项目', value: 1 },
  { name: '待结算项目', value: 2 },
  { name: '待收款项目', value: 4 },
  { name: '已结算项目', value: 3 },
]

/** What narrows a list of projects. */
export interface ProjectQuery {
  status: ProjectStatus
  search: string
}

export interface ProjectListRow {
  Name: string
  /** The project's number, which may be missing. */
  InnCode?: string | null
  /** 1 or 2 marks a project in the company's list. */
  is_yield?: Numeric
}

type Row = ProjectListRow & { ID: number }

export const listProjects = async ({ search, ...query }: ProjectQuery & PageQuery) =>
  rowsOf(await api.getprojectListV5<Row[]>({ ...query, app_version: useStore().userInfo.app_version, ...(search && { search }) }))

/** The projects that the user may change; the list comes whole. */
export const listOwnProjects = async ({ status, search }: ProjectQuery) =>
  ({ rows: listOf(await api.projectmodifylist<Row[]>({ status, search })) })

/** The projects that are being built. */
export const listBuiltProjects = async ({ search }: { search: string }) =>
  ({ rows: listOf(await api.materialdealapplygetall<(ProjectListRow & { id: number })[]>({ status: 1, search })) })

export const listCategories = async () => listOf(await api.v2AppProjectProjectCategory<{ id: number; name: string }[]>())

export interface NamedProject {
  id: number
  proname: string
}

/** The projects that are called exactly so. */
export const listNamed = async (name: string) =>
  listOf(await api.projectgetproname<NamedProject[]>({ search: name })).filter(({ proname }) => proname === name)
