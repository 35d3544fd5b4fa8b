import type { Id, Numeric } from '@/common/answers'
import { withoutCommas } from '@/common/format/numbers'

/** The trades come from the maker of the code and from templates, which name them differently. */
export type LabourWorkType = string | {
  id?: Id
  name?: string
  label?: string
  work_type_name?: string
}

/** The team that the worker joins. */
export interface EntryTarget {
  team_node_id?: Id
  org_node_id?: Id
  group_new?: Numeric
  class_id?: Id
  group_name?: string
}

/** Which company, project and team a worker enters; a record of the server says the same. */
export interface EntryPlace {
  company_id?: Id
  project_id?: Id
  specialty_id?: Id
  contract_template_id?: Id
  target_org_node_id?: Id
  target_team_node_id?: Id
  target_group_new?: Numeric
  /** A list, or the JSON text of one. */
  targets?: EntryTarget[] | string
}

export interface ScanParams extends EntryPlace {
  leader_mobile?: string
  org_sys_pos_id?: Id
  position_name?: string
}

/** The value of a site-entry code: the job that a worker registers for. */
export interface RcdjPayload extends ScanParams {
  leader_name?: string
  leader_position?: string
  /** The daily wage, or the most that the worker may enter. */
  wage?: Numeric
  wage_editable?: Numeric
  /** A list, or the JSON text of one. */
  wage_config?: LabourWorkType[] | string
  valid_minutes?: number
  /** Of a code that takes people into the company itself. */
  entry_org_type?: 'company'
  target_direct_node_id?: number
  target_new_subordinate?: number
}

/** The code's value comes whole, or field by field. */
export const payloadOf = (data: RcdjPayload | undefined, fields: object): RcdjPayload =>
  typeof data === 'object' && data !== null ? data : fields

export const numberOf = (value: unknown) => Number(value) || 0
export const textOf = (value: unknown) => String(value ?? '').trim()

/** A list may come as such or as JSON text; whatever is neither is empty. */
export function readList<Item>(value: Item[] | string | undefined): Item[] {
  try {
    const list: unknown = typeof value === 'string' ? JSON.parse(value) : value
    return Array.isArray(list) ? list : []
  } catch {
    return []
  }
}

const nameOfTrade = (type: LabourWorkType) =>
  textOf(typeof type === 'object' ? type?.name || type?.label || type?.work_type_name : type)

/** A daily wage as it is typed or pasted: digits with one point. A comma that parts no thousands stays, for the user to correct. */
export function wageText(text: string) {
  const [whole = '', ...rest] = withoutCommas(text).replace(/[^\d.,]/g, '').split('.')
  return rest.length ? `${whole}.${rest.join('')}` : whole
}

export const isWage = (text: string) => Number(text) > 0

/** "300/天" is 300. */
export const parseWage = (wage: unknown) => textOf(wage).replace(/\/天$/, '').trim()

/** What the form shows of the job, apart from what is only passed on. */
export function readCode({ leader_name, leader_position, wage, wage_editable, wage_config, ...scanParams }: RcdjPayload) {
  return {
    leaderName: textOf(leader_name),
    leaderPosition: textOf(leader_position),
    wageEditable: Number(wage_editable) === 1,
    maxSalary: parseWage(wage),
    /** Names, which are all that is sent: trades that no dictionary holds share the id 0. */
    workTypes: [...new Set(readList(wage_config).map(nameOfTrade))].filter(Boolean),
    scanParams: scanParams as ScanParams,
  }
}

export type SiteCode = ReturnType<typeof readCode>

export const isSalaryOverMax = ({ wageEditable, maxSalary }: Pick<SiteCode, 'wageEditable' | 'maxSalary'>, salary: string) =>
  wageEditable && maxSalary !== '' && salary !== '' && Number(salary) > Number(maxSalary)
