import type { Params } from '../../params'
import { Refusal } from '../../refusal'

const needed = [
  'name', 'mobile', 'gender', 'id_number', 'id_card_front_url', 'id_card_back_url', 'bank_card_no', 'bank_name',
  'bank_account_name', 'superior_name', 'superior_mobile', 'work_type', 'wage', 'residence',
] as const
const optional = [
  'nationality', 'registered_address', 'bank_card_url', 'emergency_contact', 'emergency_phone', 'position_name',
] as const
const numbers = [
  'company_id', 'project_id', 'specialty_id', 'superior_org_sys_pos_id',
  'target_org_node_id', 'target_team_node_id', 'target_group_new',
] as const

/** What workers tell of themselves and of their job, under the names that the app sends and reads. */
export type EntryFacts = Record<(typeof needed | typeof optional)[number], string> & Record<(typeof numbers)[number], number> & {
  targets: EntryTarget[]
}

/** A team for one trade; `group_new` names one that is still to be set up, below a class or a team. */
export interface EntryTarget {
  team_node_id: number
  org_node_id: number
  group_new: number
  class_id: number
  group_name: string
}

export function readFacts(params: Params) {
  const read = <Name extends string, Value>(names: readonly Name[], value: (name: Name) => Value) =>
    Object.fromEntries(names.map(name => [name, value(name)])) as Record<Name, Value>
  const facts: EntryFacts = {
    ...read(needed, name => params.text(name)),
    ...read(optional, name => params.text(name, '')),
    ...read(numbers, name => params.number(name, 0)),
    targets: params.list('targets', []),
  }
  if (!/^1[3-9]\d{9}$/.test(facts.mobile)) throw new Refusal('手机号格式不正确')
  if (!facts.id_card_front_url.startsWith('/')) throw new Refusal('身份证照片不存在')
  return facts
}
