import type { MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import type { State } from '../../state'
import { isOperator, type Person } from '../account/people'
import { functionGroups, operatorMenu, type AppFunction } from './functions'
import { grantedTo } from './rights'

/** The home page's menu: what somebody has been granted, as far as it makes sense in their place. */
export function menuOf(state: State, person: Person) {
  if (isOperator(person)) return [{ child: operatorMenu }]
  const granted = grantedTo(state, person)
  const choose = (items: AppFunction[]): AppFunction[] => items
    .filter(({ ID, ImgName }) => granted.has(ID) && (person.projectId || ImgName !== 'gongrenqiandao'))
    .map(item => ({ ...item, childs: choose(item.childs) }))

  return Object.values(functionGroups)
    .map(group => ({ child: choose(group) }))
    .filter(({ child }) => child.length > 0)
}

/** Whoever has a function in the menu may use it. */
export const mayUse = (state: State, person: Person, code: string) =>
  menuOf(state, person).some(({ child }) => child.some(item => [item, ...item.childs].some(({ ImgName }) => ImgName === code)))

/** Refuses whoever has none of these functions. */
export function mustUse({ state, person }: MemberCall, ...codes: string[]) {
  if (!codes.some(code => mayUse(state, person, code))) throw new Refusal('您没有使用该功能的权限')
}
