import { isSet, listOf, numbered, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { joinContacts, splitContacts, type ContactRow, type JoinedContacts } from './contacts'
import type { Firm, UnitType } from './firms'

/** A job that a unit names people for. */
export interface PersonCategory {
  id: number
  name: string
  isRequired: boolean
  person: ContactRow[]
}

/** A part that some firm takes in a project. */
export interface UnitKind {
  id: number
  name: string
  input_name: UnitType
  /** The chosen firm; empty for none. */
  value: number | ''
  person_category: PersonCategory[]
  /** What the user's own company must say when it takes this part. */
  specialties: 'none' | 'chosen' | 'all'
}

/** The firm that a project has for a unit, with its people by their jobs. */
export interface UnitAssignment {
  id: Id
  name?: string
  person: (JoinedContacts & { id: number })[]
}

export type AssignedUnits = Partial<Record<UnitType, UnitAssignment>>
/** The server writes an empty list for a unit without a firm. */
export type StoredUnits = Partial<Record<UnitType, UnitAssignment | []>>

const unitTypes: UnitType[] = ['firm_a', 'firm_b', 'firm_supervision', 'firm_build']

export const assignedUnits = (stored: StoredUnits): AssignedUnits =>
  Object.fromEntries(unitTypes.filter(key => stored[key] && !Array.isArray(stored[key])).map(key => [key, stored[key]]))

interface Region {
  id: number
  name: string
  acceptance_specification?: { id: number; name: string }[]
}

interface CommonParam {
  unit?: (Pick<UnitKind, 'id' | 'name' | 'input_name'> & {
    person_category?: { id: number; name: string; is_require: Numeric }[]
    is_engineer_specialty?: Numeric
    is_all_engineer_specialty?: Numeric
  })[]
  province?: Region[]
}

/** What a category of projects offers, with the firms and people that a project has already. */
export async function readCommonParam(cate_id: Id, assigned: AssignedUnits) {
  const { unit, province } = recordOf(await api.v3AppProjectCommonParam<CommonParam>({ cate_id }))
  const units = numbered(unit).map(({ id, name, input_name, person_category, ...kind }): UnitKind => ({
    id,
    name,
    input_name,
    value: '',
    person_category: numbered(person_category).map(({ id, name, is_require }) => ({ id, name, isRequired: isSet(is_require), person: [] })),
    specialties: isSet(kind.is_all_engineer_specialty) ? 'all' : isSet(kind.is_engineer_specialty) ? 'chosen' : 'none',
  }))
  const regions = numbered(province).map(({ acceptance_specification, ...region }) =>
    ({ ...region, specifications: numbered(acceptance_specification) }))
  return { units: withFirms(units, assigned), regions }
}

/** The parts with the firms and people that a project has for them. */
export const withFirms = (units: readonly UnitKind[], assigned: AssignedUnits) => units.map((unit): UnitKind => {
  const firm = assigned[unit.input_name]
  const people = numbered(firm?.person)
  return {
    ...unit,
    value: firm ? Number(firm.id) : '',
    person_category: unit.person_category.map(job => ({ ...job, person: splitContacts(people.find(({ id }) => id === job.id) ?? {}) })),
  }
})

/** The user's own company must say who works for it as one of these. */
export const isRequired = ({ id, input_name }: UnitKind, ownCompanyId: Id) =>
  (input_name === 'firm_b' || input_name === 'firm_build') && id === Number(ownCompanyId)

/** Units without a firm aren't sent. */
export const getUnitData = (units: readonly UnitKind[], firms: Partial<Record<UnitType, Firm[]>>): AssignedUnits =>
  Object.fromEntries(units.filter(({ value }) => value).map(({ input_name, value, person_category }): [UnitType, UnitAssignment] => [
    input_name,
    {
      id: value,
      name: firms[input_name]?.find(({ id }) => id === value)?.name,
      person: person_category.map(({ id, person }) => ({ id, ...joinContacts(person) })),
    },
  ]))

/** The firms of units that the category doesn't show: the older form offers them for every project. */
export const getHiddenUnits = (assigned: AssignedUnits, units: readonly UnitKind[]): AssignedUnits =>
  Object.fromEntries(Object.entries(assigned).filter(([key]) => !units.some(({ input_name }) => input_name === key)))

/** What the user's own unit still lacks; nothing when it is complete. */
export function missingLeader(units: readonly UnitKind[], ownCompanyId: Id) {
  const own = units.find(unit => isRequired(unit, ownCompanyId))
  if (!own) return undefined
  if (!own.value) return `请选择${own.name}`
  const empty = own.person_category.find(({ isRequired, person }) => isRequired && !person.some(({ name, phone }) => name || phone))
  return empty && `请添加${own.name}的${empty.name}`
}

export const listSpecialities = async (place: { cate_id: Id; province_id: Id; acceptance_specification_id: Id }) =>
  listOf(await api.v3AppProjectCommonSpeciality<{ id: number; label: string }[]>(place))
