/*
 * Shows and replaces the functions and rights held by one department or one person. Both
 * operations first find their subject through `subjectOf`, which refuses callers who may not
 * manage it. The menu ticks what `ownFunctions` gives for that subject, while a posted list is
 * checked against the ids of an unticked menu and then handed to `grant`, which overwrites the
 * earlier list as a whole.
 */
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { isAdministrator } from '../account/people'
import { functionGroups, rights, type AppFunction } from './functions'
import { grant, nodeToChange, ownFunctions, personToChange } from './rights'

interface MenuNode {
  /** Below 0 for what only groups others. */
  ID: number
  Name: string
  is_checked: 0 | 1
  children: MenuNode[]
}

/** What one department or one person may use. */
export const permissions: Feature = {
  operations: [
    get('v5/app-button-type/menu', call => permissionMenu(ownFunctions(call.state, subjectOf(call)))),

    post('v5/org-self-permission/add', call => {
      const { state, params } = call
      const subject = subjectOf(call)
      const isPerson = 'role' in subject
      if (isPerson && isAdministrator(subject)) throw new Refusal('超级管理员拥有全部权限，无需设置')
      const functionIds = JSON.parse(params.text('data')) as number[]
      // Built with nothing granted, just to collect ids; those of the groups count as known too.
      const known = new Set(flat(permissionMenu([])).map(({ ID }) => ID))
      if (!functionIds.every(id => known.has(id))) throw new Refusal('权限不存在')
      grant(state, isPerson ? { personId: subject.id } : { nodeId: subject.id }, functionIds)
    }),
  ],
}

const subjectOf = (call: MemberCall) => call.params.has('org_self_person_id')
  ? personToChange(call, call.params.number('org_self_person_id'))
  : nodeToChange(call, call.params.number('node_id'))

function permissionMenu(granted: number[]) {
  const node = (ID: number, Name: string, children: MenuNode[] = []): MenuNode =>
    ({ ID, Name, is_checked: granted.includes(ID) ? 1 : 0, children })
  // The 'organizate' function shows the rights as its children, in place of its own `childs`.
  const describe = ({ ID, Name, ImgName, childs }: AppFunction): MenuNode => node(ID, Name, ImgName === 'organizate'
    ? Object.values(rights).map(right => node(right.ID, right.Name))
    : childs.map(describe))
  // Groups are numbered by place: -1 for the first, -2 for the second.
  return Object.entries(functionGroups).map(([name, items], index) => node(-1 - index, name, items.map(describe)))
}

const flat = (nodes: MenuNode[]): MenuNode[] => nodes.flatMap(node => [node, ...flat(node.children)])
