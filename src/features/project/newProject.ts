import { addOnce } from '@/common/addOnce'
import { listOf, recordOf, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { storedUser } from '@/features/account/userRecord'
import { openPage } from '@/kit/pages'
import type { BodyInput, BodyLevel } from './buildings'
import type { ContactRow } from './contacts'
import type { CategorySettings } from './professionalCategory'
import { listNamed, type NamedProject } from './projects'
import { commonFields, firmsOf, readOlderProject, type Colleague, type FirmFields, type OlderForm, type Team } from './olderProject'

/** Into what the buildings of a project can be divided. */
export interface BodyCategory {
  id: number
  name: string
  /** 1: the project may have several groups of buildings. */
  is_dynamics_append?: Numeric
  nav?: BodyLevel[]
}

/** What was typed of one group of buildings. */
type InputGroup = (BodyInput & { value: string })[]

export interface NewProject extends OlderForm {
  category?: { id: Id; name: string }
  body?: BodyCategory
  groups: InputGroup[]
}

/** What the user's last new project was given. */
interface LastCreation extends CategorySettings {
  title?: string
  contract_name?: string
  userids?: number[]
  userids_name?: string[]
  business?: Id
  business_name?: string
  measurement_mechanism_id?: Id
  measurement_mechanism?: string | null
  category_id?: Id
  category_name?: string
  body_category_id?: Id
  floor?: Record<string, string>[] | null
  agent_name?: string[]
  agent_phone?: string[]
}

const listBodies = async (category: Id) =>
  recordOf(await api.v3AppProjectAjaxProjectCategory<{ floor: BodyCategory[] | null }>({ id: category })).floor ?? []

const listInputs = async (body: Id) =>
  recordOf(await api.v3AppProjectAjaxProjectCategory<{ floor: BodyInput[] | null }>({ id: body })).floor ?? []

export const groupOf = (inputs: readonly BodyInput[], typed: Record<string, string> = {}): InputGroup =>
  inputs.map(input => ({ ...input, value: typed[input.ename] ?? '' }))

/** The inputs of a way to divide buildings, in as many groups as were typed. */
export async function startGroups(body: BodyCategory | undefined, typed?: Record<string, string>[] | null) {
  const inputs = body ? await listInputs(body.id) : []
  return inputs.length ? (typed?.length ? typed : [{}]).map(values => groupOf(inputs, values)) : []
}

/** How the buildings of a category can be divided, with the inputs of the way that was taken last, or of the first. */
export async function readCategory(category: Id, { body_category_id, floor }: LastCreation = {}) {
  const bodies = await listBodies(category)
  const body = bodies.find(({ id }) => Number(id) === Number(body_category_id)) ?? bodies[0]
  return { bodies, body, groups: await startGroups(body, floor) }
}

/** Begins with what the last new project was given. */
export async function startNewProject() {
  const [number, log] = await Promise.all([
    api.projectgetinncode<string>(), api.v2AppOperateHistoryRecordPervCreateProjectLog<LastCreation & FirmFields>(),
  ])
  const last = settingsOf(log)
  const names = last.userids_name ?? []
  const phones = last.agent_phone ?? []
  const { bodies, body, groups } = last.category_id
    ? await readCategory(last.category_id, last)
    : { bodies: [], body: undefined, groups: [] }
  const form: NewProject = {
    title: last.title ?? '',
    contract_name: last.contract_name ?? '',
    inncode: String(number.data ?? ''),
    radius: '500',
    leaders: (last.userids ?? []).map((id, index): Colleague => ({ id, username: names[index] ?? '' })),
    business: Number(last.business) ? { id: Number(last.business), username: last.business_name ?? '' } : undefined,
    firms: firmsOf(last, { id: last.measurement_mechanism_id, name: last.measurement_mechanism }),
    category: last.category_id ? { id: last.category_id, name: last.category_name ?? '' } : undefined,
    body,
    groups,
  }
  return {
    form,
    bodies,
    general: (last.agent_name ?? []).map((name, index): ContactRow => ({ name, phone: phones[index] ?? '' })),
    settings: last as CategorySettings,
  }
}

/** The people who may lead for the subcontractor. */
export async function listProjectManagers() {
  const { identities_id, org_identities_id } = storedUser() ?? {}
  return listOf(await api.v5ProjectManagers<Colleague[]>({ identities_id: identities_id || org_identities_id || 0 }))
}

/** Projects with a name like this one. */
export const findNames = async (search: string) =>
  listOf(await api.projectgetproname<NamedProject[]>({ search }, { isSilent: true })).map(({ proname }) => proname)

export const createProject = addOnce('项目', {
  toSend(form: NewProject, team: Team) {
    const { category, body, groups, radius } = form
    return {
      ...commonFields(form, team),
      orange: Math.trunc(Number(radius)),
      category_id: category?.id,
      selectTypeObj: category,
      body_category_id: body?.id,
      nav: body?.nav ?? [],
      floor: groups.map(group => Object.fromEntries(group.map(({ ename, value }) => [ename, value]))),
    }
  },
  send: async sent => recordOf(await api.v2AppProjectAddPost<{ proid: number; title: string }>(sent)),
  list: async ({ title }) => (await listNamed(title)).map(({ id }) => ({ id, proid: id, title })),
  asSent: async ({ id }) => ({ inncode: String((await readOlderProject(String(id))).InnCode) }),
  isUnique: true,
  open: ({ id }) => openPage('/pages/project/edit/edit', { id }),
})
