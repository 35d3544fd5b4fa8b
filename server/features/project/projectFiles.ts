import type { Feature, MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import type { Project } from '../organisation/organisation'
import { mustUse } from '../organisation/menu'
import { may } from '../organisation/rights'
import { projectsInView } from '../staff/memberProjects'
import { bodyCategories, projectCategories, type Level, type UnitKey } from './projectCodes'

declare module '../../state' {
  interface State { projectFiles: ProjectFile[] }
}

/** What is kept of a project besides its name and place, under the project's id. */
export interface ProjectFile {
  id: number
  /** `InnCode` */
  number: string
  worksName: string
  /** 1 being built, 2 awaiting settlement, 4 awaiting payment, 3 settled. */
  status: number
  /** 1 or 2 stresses it in the company's list. */
  mark: number
  startsOn: string
  endsOn: string
  categoryId: number
  /** Into what its buildings are divided. */
  bodyId: number
  levels: Level[]
  regionId: number
  specificationId: number
  /** The part that the user's own company takes, and the specialties that it brings. */
  ownUnitId: number
  specialtyIds: number[]
  firms: Partial<Record<UnitKey, number>>
  testingBodyId: number
  contacts: Contact[]
  /** Users of the company. */
  subcontractLeaderIds: number[]
  businessLeaderId: number
  /** Of the other staff. */
  staffIds: number[]
  partCategoryIds: (number | string)[]
  createdBy: number
}

/** Whom a participating unit has named for one of its jobs in the project. */
export interface Contact {
  jobId: number
  name: string
  phone: string
}

export const projectFiles: Feature = {
  tables: ['projectFiles'],

  seed(state, { contractor, housing, tunnel, school, clinic, market, administrator }) {
    const firm = (kindId: number) =>
      state.firms.find(firm => firm.companyId === contractor.id && firm.kindId === kindId)!.id
    const firms = { firm_a: firm(1), firm_b: firm(2), firm_supervision: firm(3), firm_build: firm(4) }
    openFile(state, housing, {
      number: '20250301',
      worksName: '云栖苑A&B地块住宅总承包工程',
      startsOn: '2025-03-01',
      firms,
      testingBodyId: firm(0),
      contacts: [{ jobId: 21, name: '周敏', phone: '13800000002' }, { jobId: 11, name: '沈立', phone: '13900000041' }],
      createdBy: administrator.id,
    })
    openFile(state, tunnel, {
      number: '20250302', worksName: tunnel.name, mark: 1, startsOn: '2025-05-10', categoryId: 62, firms, createdBy: administrator.id,
    })
    for (const [project, status, number] of [[school, 2, '20240601'], [clinic, 4, '20240302'], [market, 3, '20230901']] as const) {
      openFile(state, project, { number, worksName: project.name, status, firms })
    }
    for (const project of state.projects) if (!state.projectFiles.some(({ id }) => id === project.id)) openFile(state, project, {})
  },
}

export const fileOf = (state: State, { id }: Pick<Project, 'id'>) => one(state.projectFiles, id)

export function openFile(state: State, { id }: Project, facts: Partial<Omit<ProjectFile, 'id'>>) {
  const { categoryId = projectCategories[0]!.id } = facts
  const { bodyId } = one(projectCategories, categoryId)
  const file: ProjectFile = {
    id,
    number: '',
    worksName: '',
    status: 1,
    mark: 0,
    startsOn: '',
    endsOn: '',
    bodyId,
    levels: one(bodyCategories, bodyId).levels,
    regionId: 310000,
    specificationId: 1,
    ownUnitId: 2,
    specialtyIds: [],
    firms: {},
    testingBodyId: 0,
    contacts: [],
    subcontractLeaderIds: [],
    businessLeaderId: 0,
    staffIds: [],
    partCategoryIds: [],
    createdBy: 0,
    ...facts,
    categoryId,
  }
  state.projectFiles.push(file)
  return file
}

/** What a list of projects shows to the caller of those whose name holds the searched text. */
export const searchedProjects = ({ state, person, params }: MemberCall) =>
  projectsInView(state, person).filter(({ name }) => name.includes(params.text('search', '')))

/** One tab of such a list: being built, awaiting settlement and so on, or with 0 all of them. */
export const projectsInState = (call: MemberCall) => searchedProjects(call)
  .filter(project => [0, fileOf(call.state, project).status].includes(call.params.number('status')))

/** The project that a request names, for whoever may see it. */
export const seenProject = (call: MemberCall, name = 'project_id') => projectSeen(call, call.params.number(name))

export function projectSeen({ state, person }: MemberCall, id: number) {
  const project = projectsInView(state, person).find(project => project.id === id)
  if (!project) throw new Refusal('您无权查看该项目')
  return project
}

export function editedProject(call: MemberCall, name?: string) {
  const project = seenProject(call, name)
  mustEdit(call)
  return project
}

/** For whoever records what is built and accepted. */
export const mustAccept = (call: MemberCall) => mustUse(call, 'shengchanguanli', 'ziliaoguanli', 'yanshouguidang')

export function mustEdit({ state, person }: MemberCall) {
  if (!may(state, person, 'editProjects')) throw new Refusal('您没有编辑项目的权限')
}
