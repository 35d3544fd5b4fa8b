import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf, isEmployed, nameOf, userOf } from '../account/people'
import {
  Area, beginFlows, comparisons, processesAt, type Branch, type Choice, type FlowNode, type FlowPlace, type Process,
} from '../approvalFlow/approvalFlows'
import type { Right } from '../organisation/functions'
import { inOrder, projectsOf, type OrgNode } from '../organisation/organisation'
import { namedCompany } from '../organisation/orgTree'
import { may } from '../organisation/rights'

/** Type names in the groups of the settings. */
const menu = {
  fake: { 1: '请假', 2: '加班', 3: '签到补卡', 4: '销假' },
  person: { 5: '入职', 6: '公告', 7: '离职', 8: '转正' },
  finance: { 9: '费用报销', 10: '付款', 11: '合同', 12: '采购' },
}
const staffTypes = { 1: '普通员工', 2: '管理人员' }

/** What those who set the approval flows of a company see of them, and how a place gets flows of its own. */
export const flowSettings: Feature = {
  operations: [
    get('v5/org-temp-firm/menu', call => {
      companyToSet(call)
      const list = Object.entries(staffTypes).map(([staffType, type_name]) => ({ type_name, staff_type: Number(staffType) }))
      return Object.fromEntries(Object.entries(menu).map(([group, types]) => [
        group, Object.entries(types).map(([type, type_name]) => ({ type: Number(type), type_name, list })),
      ]))
    }),

    post('v5/org-temp-firm/initial', call => {
      const { state } = call
      const place = placeOf(call)
      const company = { ...place, projectId: 0, departmentId: 0 }
      if (!processesAt(state, company).length) beginFlows(state, company)
      if (!processesAt(state, place).length) copyFlows(state, place)
    }),

    post('v5/org-temp-firm/destroy', call => {
      const { state } = call
      const place = placeOf(call)
      if (!place.departmentId) throw new Refusal('只能删除部门的自定义流程')
      const processes = processesAt(state, place)
      state.processes = state.processes.filter(process => !processes.includes(process))
    }),

    get('v5/org-temp-firm/process', call => {
      const process = processOf(call)
      return process?.branches.map((branch, index) => describeBranch(call.state, process, branch, index + 1)) ?? []
    }),

    get('v5/org-temp-firm/process-status', call => {
      const process = processOf(call)
      return { status: !process ? 0 : process.branches === process.published ? 1 : 2 }
    }),

    get('v5/org-try-flow/base', () => ({
      symbol: Object.entries(comparisons).map(([type, { name }]) => ({ type, type_name: name })),
    })),

    // Whoever may see the company chooses from it also elsewhere, such as for the entries of workers.
    get('v5/org-temp-firm/emp-pos', call => treeToChooseFrom(call.state, placeOf(call, 'viewCompany'), call.params.number('type') === 0)),
  ],
}

/** The settings name a company by the number of its organisation, their first page by the caller's identity there. */
function companyToSet({ state, params, person }: MemberCall, right: Right = 'setApprovals') {
  const company = companyOf(state, person)
  if (!may(state, person, 'setApprovals') && !may(state, person, right)) throw new Refusal('您没有配置审批流程的权限')
  if (![company.organisationId, person.identityId].includes(params.number('identities_id'))) throw new Refusal('组织不存在')
  return company
}

function placeOf(call: MemberCall, right: Right = 'setApprovals'): FlowPlace {
  const { state, params } = call
  const company = companyToSet(call, right)
  const projectId = params.number('category') === 2 ? one(projectsOf(state, company), params.number('project_id')).id : 0
  return { companyId: company.id, projectId, departmentId: params.number('division_id', 0) }
}

/** Only the first page names the caller's identity. */
export function processOf(call: MemberCall) {
  namedCompany(call)
  return processesAt(call.state, placeOf(call)).find(({ type, staffType }) =>
    type === call.params.number('type') && staffType === call.params.number('staff_type'))
}

/** A part of a company starts from the flows above it, and keeps to those until its own are published. */
function copyFlows(state: State, place: FlowPlace) {
  const ofProject = processesAt(state, { ...place, departmentId: 0 })
  const above = ofProject.length ? ofProject : processesAt(state, { ...place, projectId: 0, departmentId: 0 })
  for (const { type, staffType, branches } of above) {
    const own = branches.map(({ nodes }) => ({ id: state.newId(), nodes: nodes.map(node => ({ ...node, id: state.newId() })) }))
    state.add(state.processes, { ...place, type, staffType, branches: own, published: [] })
  }
}

/** A branch as the editor reads it: every node holds the next one, and the first names the branch for all. */
function describeBranch(state: State, process: Process, { id: try_flowid, nodes }: Branch, priority: number) {
  const [root] = nodes.reduceRight<object[]>((children, node) => [{
    id: node.id,
    area: node.area,
    name: node.name,
    staff_type: node.staffType,
    ...describeArea(state, process, node),
    send_list: node.copies && describeChoice(state, node.id, node.copies),
    is_close: 0,
    children,
    ...(node.condition && { priority }),
  }], [])
  return { try_flowid, ...root }
}

function describeArea(state: State, { type, staffType }: Process, { id, area, name, approvers, condition }: FlowNode) {
  if (area === Area.applicant) return { share_name: staffTypes[staffType as keyof typeof staffTypes] }
  if (area === Area.approver) {
    return { share_name: name, approver_type: approvers?.by ?? 0, staff_list: approvers && describeChoice(state, id, approvers) }
  }
  if (!condition) return {}
  const { symbol, values } = condition
  const [measure, unit, field] = type === 1 ? ['请假天数', '天', 'leave_days'] : ['金额', '元', 'sum_type']
  return { symbol, [field!]: values.join('-'), share_name: `${measure}${comparisons[symbol]!.name}${values.join('-')}${unit}` }
}

const describeChoice = (state: State, id: number, { by, ids }: Choice) => ({
  id,
  approver_type: by,
  u_list: ids.map(id => ({ id, name: by === 3 ? postName(one(state.nodes, id)) : nameOf(state, id) })),
})

const postName = ({ name, nodeType }: OrgNode) => nodeType === 1 ? `${name}负责人` : name

/** The people of a company or project in their departments, or its posts and whoever leads a department. */
function treeToChooseFrom(state: State, { companyId, projectId }: FlowPlace, isOfPeople: boolean) {
  const nodes = inOrder(state.nodes.filter(node => node.companyId === companyId && node.projectId === projectId))
  const membersOf = ({ id }: OrgNode) => inOrder(state.seats).filter(({ nodeId }) => nodeId === id).flatMap(seat => {
    const person = one(state.persons, seat.personId)
    const { name } = userOf(state, person)
    return isEmployed(state, person) ? [{ id: seat.id, name, position: seat.position, isUser: 1, org_self_person_id: person.id }] : []
  })
  const grow = (parentId: number): object[] => nodes.filter(node => node.parentId === parentId).map(node => ({
    id: node.id,
    name: isOfPeople ? node.name : postName(node),
    is_disable: isOfPeople ? 1 : 0,
    children: [...isOfPeople ? membersOf(node) : [], ...grow(node.id)],
  }))
  return grow(0)
}
