/*
 * Changes the trees of departments and posts: nodes are added, edited, deleted, reordered and
 * moved a level up or down, and people change places within a department. The numbers of a request
 * are first turned into rows by `nodeToChange`, `personToChange` or `personToLetGo`, which throw
 * when the caller may not do that, and then the rows in `state` are altered in place. Order lives
 * in the `sort` of the rows, which `arrange` hands out anew. Deletion ends in `dissolve`, which
 * moves the people still there one department up, so whoever shall leave must be taken out before
 * it runs.
 */
import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { isEmployed, mainSeat, type Seat } from '../account/people'
import { addNode, arrange, inOrder, withBranches, type OrgNode } from './organisation'
import { dismiss, hang, leaveSeat, namedSeat, personToLetGo, secondQuestion } from './orgPeople'
import { namedCompany } from './orgTree'
import { nodeToChange, personToChange } from './rights'

/** Changes of departments and posts. */
export const orgNodes: Feature = {
  operations: [
    post('v5/org-self-node/node-add', call => {
      const { state, params } = call
      if (params.number('template_id') !== namedCompany(call).templateId) throw new Refusal('组织架构模板不存在')
      const name = params.text('name').trim()
      if (!name) throw new Refusal('请输入节点名称')

      // An `id` turns the call into an edit of that node; without one a new node is added below
      // `pid`.
      const renamed = params.has('id') ? nodeToChange(call, params.number('id')) : undefined
      const place = renamed ?? newParent(call)
      const nodeType = params.number('node_type') === 2 ? 2 : 1
      if (!renamed && nodeType === 2 && place.nodeType === 2) throw new Refusal('岗位下不能再添加岗位')
      // Only a project's tree has a `projectId` other than 0. The request names it by
      // `organisationId`, so the project's own `id` is refused here.
      if (place.projectId && params.number('org_pm_project_id') !== one(state.projects, place.projectId).organisationId) {
        throw new Refusal('项目组织架构不存在')
      }

      const facts = {
        name,
        nodeType,
        isDivision: params.number('is_division', 0) === 1,
        // What isn't sent stays as it is.
        ...(params.isSent('team_kind') && { teamKind: params.text('team_kind', '') as OrgNode['teamKind'] }),
        ...(params.isSent('work_types') && { workTypes: params.list<string>('work_types') }),
      } as const
      // An edited node keeps its id, parent and order, as `facts` holds none of them. For a new
      // one `addNode` fills in what `facts` leaves out.
      if (renamed) Object.assign(renamed, facts)
      else addNode(state, place, name, facts)
    }),

    post('v5/org-self-node/del', call => {
      const { state, params } = call
      const node = nodeToChange(call, params.number('id'))
      if (params.number('delete_members')) {
        const seats = seatsBelow(state, node)
        // Everybody is checked before the first one leaves: if one of them may not be let go, the
        // throw comes while all seats are still in place.
        for (const { personId } of seats) personToLetGo(call, personId)
        for (const seat of seats) leaveSeat(state, seat)
      }
      dissolve(state, node)
    }),

    post('v5/org-self-node/up-down', call => {
      const { state, params } = call
      const step = params.number('type') === 1 ? -1 : 1
      if (!params.number('is_user')) {
        const node = nodeToChange(call, params.number('id'))
        return swap(state, siblingsOf(state, node), node, step)
      }
      const seat = namedSeat(call, personToChange(call, params.number('id')))
      const members = inOrder(seatsAt(state, seat.nodeId))
      // The tree shows the leader on the node itself and not in the list below it, so the others
      // change places among themselves.
      const holder = members.find(({ isLeader }) => isLeader)
      swap(state, members.filter(member => member !== holder), seat, step)
    }),

    post('v5/org-self-node/up-down-grade', call => {
      const { state, params } = call
      if (params.number('is_user')) throw new Refusal('成员不能升级或降级')
      const node = nodeToChange(call, params.number('id'))
      if (params.number('type') === 1) {
        if (!node.parentId) throw new Refusal('已经是最高一级')
        const parent = one(state.nodes, node.parentId)
        // Once the parent is changed, `siblingsOf` already finds the node on its new level. It is
        // filtered out and put back right behind its former parent: with the parent at index 1 it
        // lands at index 2.
        node.parentId = parent.parentId
        const siblings = siblingsOf(state, parent).filter(other => other !== node)
        siblings.splice(siblings.indexOf(parent) + 1, 0, node)
        arrange(state, siblings)
      } else {
        const siblings = siblingsOf(state, node)
        // For the first of its siblings this reads index -1, which is undefined, and the move is
        // refused.
        const elder = siblings[siblings.indexOf(node) - 1]
        if (!elder) throw new Refusal('上面没有同级的部门或岗位，不能降级')
        // The fresh number puts the node behind the children its new parent already has.
        Object.assign(node, { parentId: elder.id, sort: state.newId() })
      }
    }),

    post('v5/org-self-node/edit-items', call => {
      const { state, params } = call
      namedCompany(call)
      const edited = nodeToChange(call, params.number('id'))
      const people = params.numbers('dismiss_person_ids').map(id => personToLetGo(call, id))
      // Nodes to delete are looked up only among the direct children of the edited node.
      const nodes = params.numbers('delete_node_ids').map(id => one(siblingsBelow(state, edited), id))
      // The question goes back before anything has changed, so the app can send the same request
      // again with `is_confirm` set.
      const question = secondQuestion(call, people)
      if (question) return question

      // This must be worked out before the dismissals, because `seatsBelow` counts only people who
      // are still employed. Afterwards these departments would look free of them and be dissolved.
      const left = nodes.filter(node => seatsBelow(state, node).some(({ personId }) => people.some(({ id }) => id === personId)))
      for (const person of people) dismiss(state, person)
      for (const node of nodes) if (!left.includes(node)) dissolve(state, node)
      return { is_confirm: 0, kept_dept_ids: left.map(({ id }) => id) }
    }),
  ],
}

/** Below a person nothing can stand: what is added there comes into the person's own department. */
function newParent(call: MemberCall) {
  const id = call.params.number('pid')
  return nodeToChange(call, call.params.number('is_user', 0) ? mainSeat(call.state, personToChange(call, id)).nodeId : id)
}

const siblingsBelow = (state: State, { id }: Pick<OrgNode, 'id'>) => inOrder(state.nodes.filter(({ parentId }) => parentId === id))

/**
 * Top nodes of all trees share the parent 0, so company and project must match as well.
 */
const siblingsOf = (state: State, { companyId, projectId, parentId }: OrgNode) =>
  siblingsBelow(state, { id: parentId }).filter(other => other.companyId === companyId && other.projectId === projectId)

const seatsAt = (state: State, nodeId: number) =>
  state.seats.filter(seat => seat.nodeId === nodeId && isEmployed(state, one(state.persons, seat.personId)))

const seatsBelow = (state: State, node: OrgNode) => withBranches(state, node).flatMap(({ id }) => seatsAt(state, id))

/**
 * Expects the siblings in the order in which they stand. With [A, B, C], moving B by -1 gives [B,
 * A, C]; moving A by -1 finds nobody at index -1 and is refused. All of them get new numbers,
 * since rows without a `sort` are ordered by their id.
 */
function swap<Row extends Seat | OrgNode>(state: State, siblings: Row[], row: Row, step: 1 | -1) {
  const index = siblings.indexOf(row)
  const other = siblings[index + step]
  if (!other) throw new Refusal(step === 1 ? '已经在最后面' : '已经在最前面')
  siblings[index] = other
  siblings[index + step] = row
  arrange(state, siblings)
}

/** A department goes with those below it; whoever is left there moves up to the one above. */
function dissolve(state: State, node: OrgNode) {
  if (!node.parentId && siblingsOf(state, node).length === 1) throw new Refusal('当前节点是唯一根节点，无法删除')
  // Beside other top nodes this one may go, but there is no department above to take its people.
  if (!node.parentId && seatsBelow(state, node).length) throw new Refusal('请先移走部门下的成员')
  const gone = withBranches(state, node).map(({ id }) => id)
  // Takes every seat in the branch, also of people who have left, so that none points to a node
  // that is gone. Those from deeper levels land in the same department above the deleted one.
  for (const seat of state.seats.filter(({ nodeId }) => gone.includes(nodeId))) hang(state, seat, node.parentId)
  state.nodes = state.nodes.filter(({ id }) => !gone.includes(id))
}
