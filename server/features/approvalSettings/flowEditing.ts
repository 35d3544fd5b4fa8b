import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one } from '../../state'
import { companyOf } from '../account/people'
import { Area, comparisons, newBranch, newNode, type Branch, type Choice, type FlowNode } from '../approvalFlow/approvalFlows'
import { may } from '../organisation/rights'
import { processOf } from './flowSettings'

/** Changes of approval flows. Requests follow them once they are published. */
export const flowEditing: Feature = {
  operations: [
    post('v5/org-try-flow/submit', call => {
      const ids = call.params.numbers('try_flowid')
      const process = processWith(call, ids[0]!)
      if (process.branches.some(({ id }) => !ids.includes(id))) throw new Refusal('审批流程已变更，请刷新后重试')
      process.published = process.branches
    }),

    post('v5/org-try-flow/destroy', call => {
      change(call, call.params.number('try_flowid'), (branch, branches) => {
        if (branches.length === 1) throw new Refusal('至少保留一个条件分支')
        branches.splice(branches.indexOf(branch), 1)
      })
    }),

    post('v5/org-try-node/define', call => {
      const { state, params } = call
      const symbol = params.text('symbol')
      if (!comparisons[symbol]) throw new Refusal('条件不存在')
      const values = [params.number('value1'), ...symbol === '&' ? [params.number('value2')] : []]
      if (params.has('id')) return changeNode(call, params.number('id'), node => { node.condition = { symbol, values } })

      const process = processOf(call)
      if (!process?.branches[0]?.nodes[0]?.condition) throw new Refusal('该流程不能添加条件分支')
      const branches = [...process.branches]
      branches.splice(params.number('priority') - 1, 0, newBranch(state, [2], { symbol, values }))
      process.branches = branches
    }),

    post('v5/org-try-node/insert', call => {
      const { state, params } = call
      const staffType = params.number('staff_type') as FlowNode['staffType']
      const added = newNode(state, Area.approver, {
        name: params.text('name'), staffType, approvers: staffType ? { by: 1, ids: [] } : undefined,
      })
      change(call, params.number('try_flowid'), ({ nodes }) => {
        const before = one(nodes, params.number('pid'))
        if (before.area === Area.end) throw new Refusal('流程结束后不能再添加节点')
        nodes.splice(nodes.indexOf(before) + 1, 0, added)
      })
    }),

    post('v5/org-try-node/edit', call =>
      changeNode(call, call.params.number('id'), node => { node.name = call.params.text('name') })),

    post('v5/org-try-node/up-down', call => {
      const { params } = call
      changeNode(call, params.number('id'), (node, { nodes }) => {
        const from = nodes.indexOf(node)
        const to = from + (params.number('type') === 1 ? -1 : 1)
        if (nodes[to]?.area !== Area.approver) throw new Refusal('该节点不能再移动')
        nodes.splice(from, 1)
        nodes.splice(to, 0, node)
      })
    }),

    post('v5/org-try-node/destroy', call => {
      changeNode(call, call.params.number('id'), (node, { nodes }) => {
        if (node.area !== Area.approver) throw new Refusal('该节点不能删除')
        nodes.splice(nodes.indexOf(node), 1)
      })
    }),

    post('v5/org-try-staff/save', call => setPeople(call, 'approvers', readChoice(call))),
    post('v5/org-try-send/save', call => setPeople(call, 'copies', readChoice(call))),
    post('v5/org-try-send/destroy', call => setPeople(call, 'copies')),
  ],
}

/** The flows that the caller may set and one of whose branches has this id. */
function processWith({ state, person }: MemberCall, branchId: number) {
  const { id: companyId } = companyOf(state, person)
  const process = state.processes.find(process => process.companyId === companyId && process.branches.some(({ id }) => id === branchId))
  if (!process || !may(state, person, 'setApprovals')) throw new Refusal('审批流程不存在')
  return process
}

/** Changes a copy: requests keep to what is published. */
function change(call: MemberCall, branchId: number, edit: (branch: Branch, branches: Branch[]) => void) {
  const process = processWith(call, branchId)
  const branches = structuredClone([...process.branches])
  edit(one(branches, branchId), branches)
  process.branches = branches
}

function changeNode(call: MemberCall, id: number, edit: (node: FlowNode, branch: Branch) => void) {
  const branches = call.state.processes.flatMap(({ branches }) => branches)
  const branchId = branches.find(({ nodes }) => nodes.some(node => node.id === id))?.id ?? 0
  change(call, branchId, branch => edit(one(branch.nodes, id), branch))
}

/** Sets who approves at a node, or who gets a copy there. The list that a node has already is named, so that it gets no second one. */
function setPeople(call: MemberCall, field: 'approvers' | 'copies', people?: Choice) {
  const { params } = call
  change(call, params.number('try_flowid'), ({ nodes }) => {
    const node = one(nodes, params.number('try_nodeid'))
    if (people && params.number('id', 0) !== (node[field] ? node.id : 0)) throw new Refusal('该节点的人员已变更，请刷新后重试')
    node[field] = people
  })
}

function readChoice({ state, params, person }: MemberCall): Choice {
  const by = params.number('approver_type')
  if (by === 1) return { by, ids: [] }
  if (by === 3) return { by, ids: [one(state.nodes, params.number('org_sys_pos_id')).id] }
  if (by !== 2) throw new Refusal('请选择类型')
  const colleagues = state.persons.filter(other => companyOf(state, other) === companyOf(state, person))
  // Whoever stands at several places of the tree comes several times.
  const ids = new Set(params.text('user_id').split(',').map(Number))
  return { by, ids: [...ids].map(id => one(colleagues, id).id) }
}
