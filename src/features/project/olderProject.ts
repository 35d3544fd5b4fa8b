import { listIn, listOf, numbered, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import type { ContactRow } from './contacts'
import type { Firm } from './firms'
import type { ProjectLevel } from './projectForm'

/** The people of one job whom a project has chosen among the other staff. */
export interface OtherStaffChoice {
  project_person_category_id: Id
  project_photographer_id: Id[]
}

/** The firms of a project, as the older forms name them. */
export const unitSlots = [
  { key: 'firm_a', label: '建设单位' },
  { key: 'firm_b', label: '施工单位' },
  { key: 'firm_supervision', label: '监理单位' },
  { key: 'firm_build', label: '分包单位' },
  { key: 'measurement_mechanism', label: '检测单位' },
] as const
export type SlotKey = (typeof unitSlots)[number]['key']
export type ChosenFirms = Partial<Record<SlotKey, Pick<Firm, 'id' | 'name'>>>

/** Somebody of the company. */
export interface Colleague {
  id: number
  username: string
}

interface Named { UserID: Id; username: string }

/** What both older forms fill in. */
export interface OlderForm {
  title: string
  contract_name: string
  inncode: string
  radius: string
  /** Who lead it for the subcontractor. */
  leaders: Colleague[]
  business?: Colleague
  firms: ChosenFirms
}

interface OlderRecord {
  Name: string
  contract_name?: string | null
  InnCode?: string | null
  ORange?: Numeric | null
  cate_id: number
  cate_name?: string | null
  body_cate_name?: string | null
  Status: Numeric
  StartTime?: string | null
  EndTime?: string | null
  is_accept?: Numeric
  /** 1: the user may change the status. */
  is_manager?: Numeric
  navs?: ProjectLevel[] | null
  contract?: Partial<Record<string, Id | null>> | null
  measurement_mechanism?: string | null
  measurement_mechanism_id?: Id | null
  agent?: (ContactRow & { job?: string })[] | null
  groundassign?: Named[] | null
  business?: Named[] | null
  photographer?: OtherStaffChoice[] | null
  part_category_name?: string[] | null
  part_category_value?: Id[] | null
}

/** Under which names the older records carry a project's firms. */
export type FirmFields = Partial<Record<string, Id | null>>

export function firmsOf(contract: FirmFields, testing: { id?: Id | null; name?: string | null }): ChosenFirms {
  const chosen = unitSlots.map(({ key }): [SlotKey, Id | null | undefined, string] => key === 'measurement_mechanism'
    ? [key, testing.id, testing.name ?? '']
    : [key, contract[key], String(contract[`${key}_name`] ?? '')])
  return Object.fromEntries(chosen.filter(([, id, name]) => id || name).map(([key, id, name]) => [key, { id: Number(id ?? 0), name }]))
}

const colleague = ({ UserID: id, username }: Named): Colleague => ({ id: Number(id), username })

/** A project as the older pages know it. */
export async function readOlderProject(id: string | undefined) {
  const record = recordOf(await api.v2AppProjectInfo<OlderRecord>({ id }))
  const leaders = new Map((record.groundassign ?? []).map(person => [Number(person.UserID), colleague(person)]))
  return {
    ...record,
    // The record itself doesn't say which project it is.
    ID: Number(id),
    Status: Number(record.Status),
    StartTime: record.StartTime ?? '',
    EndTime: record.EndTime ?? '',
    navs: record.navs ?? [],
    agent: record.agent ?? [],
    leaders: [...leaders.values()],
    business: listIn(record.business).map(colleague),
    firms: firmsOf(record.contract ?? {}, { id: record.measurement_mechanism_id, name: record.measurement_mechanism }),
  }
}

export const listManagers = async () => numbered(listOf(await api.getManager<Colleague[]>()))
export const listBusinessLeaders = async () => numbered(listOf(await api.projectgetbusiness<Colleague[]>()))

/** Who works on a project, from other pages than the form. */
export interface Team {
  /** Leaders of the main contractor. */
  general: readonly ContactRow[]
  staff: readonly OtherStaffChoice[]
  /** Whether the company names leaders for the subcontractor. */
  hasSubcontractors: boolean
}

/** What both older forms send alike. */
export const commonFields = (form: OlderForm, { general, staff, hasSubcontractors }: Team) => ({
  title: form.title,
  contract_name: form.contract_name,
  inncode: form.inncode,
  ...Object.fromEntries(unitSlots.slice(0, -1).map(({ key }) => [key, form.firms[key]?.id || ''])),
  measurement_mechanism: form.firms.measurement_mechanism?.name ?? '',
  measurement_mechanism_id: form.firms.measurement_mechanism?.id || '',
  photographer: staff.filter(({ project_photographer_id: ids }) => ids.length),
  agent_name: general.map(({ name }) => name),
  agent_phone: general.map(({ phone }) => phone),
  ...(hasSubcontractors && { userids: form.leaders.map(({ id }) => id), business: form.business?.id }),
})

export async function startEdit(id: string | undefined) {
  const record = await readOlderProject(id)
  return {
    title: record.Name,
    contract_name: record.contract_name ?? '',
    inncode: record.InnCode ?? '',
    radius: String(record.ORange ?? ''),
    leaders: record.leaders,
    business: record.business[0],
    firms: record.firms,
    status: record.Status,
    starttime: record.StartTime,
    endtime: record.EndTime,
    /** What the form shows but doesn't change. */
    record,
    general: leadersOf(record),
    /** The other staff, by their jobs. */
    staff: Object.fromEntries((record.photographer ?? []).map(row => [row.project_person_category_id, row.project_photographer_id])),
  }
}

export function saveOlderProject(form: Awaited<ReturnType<typeof startEdit>>, team: Team) {
  const { record, status, starttime, endtime, radius } = form
  return api.v2AppProjectModifyPost({
    ...commonFields(form, team),
    id: record.ID,
    orange: Number(radius),
    status,
    starttime,
    endtime,
    part_category_value: record.part_category_value ?? [],
  })
}

const leadersOf = (record: Pick<OlderRecord, 'agent'>) => (record.agent ?? []).map(({ name, phone }): ContactRow => ({ name, phone }))
export const readLeaders = async (project: string) => leadersOf(await readOlderProject(project))
export const saveLeaders = (agents: ContactRow[], project: Id) => api.v2projectupdateAgent({ agents }, project)

export const leadersText = (leaders: readonly { name: string }[]) =>
  leaders.length > 1 ? `${leaders.length}人` : leaders[0]?.name ?? ''
