import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf, isManager, mainSeat, ownPerson, userOf, type Person } from '../account/people'
import { upwards } from '../organisation/organisation'
import {
  approversAt, Area, comparisons, copiedAt, processesAt, type Branch, type Condition, type FlowNode, type PeopleAt,
} from './approvalFlows'
import type { Step } from './requests'

/** What request forms show of the approval flows, and send back. */
export const flowForms: Feature = {
  operations: [
    post('v5/org-try-flow/approver', call => {
      const { state, params } = call
      const applicant = applicantOf(call)
      const type = params.number('type')
      const branch = branchFor(state, applicant, type, params.number(type === 1 ? 'day' : 'sum_type', 0))
      return {
        try_flowid: branch?.id ?? 0,
        current_identity_desc: `${companyOf(state, applicant).name} ${mainSeat(state, applicant).position}`,
        list: branch ? shownNodes(branch).map(node => previewOf(state, applicant, node)) : [],
      }
    }),

    post('v5/org-try-record/node-people', call => candidates(call, approversAt)),
    post('v5/org-try-record/send-people', call => candidates(call, copiedAt)),
  ],
}

/** Forms name their applicant in full, and what they say must fit together. */
function applicantOf({ state, user, params }: MemberCall) {
  const applicant = ownPerson(state, user, params.number('person_id'))
  const projectId = params.number('category') === 2 ? params.number('project_id') : 0
  if (applicant.identityId !== params.number('identities_id') || applicant.projectId !== projectId) {
    throw new Refusal('身份与所选公司或项目不符')
  }
  return applicant
}

/**
 * The way of a request, by its days or its amount: the nearest department with flows of its own decides, else the project,
 * else the company.
 */
function branchFor(state: State, applicant: Person, type: number, measure: number) {
  const staffType = isManager(applicant) ? 2 : 1
  const { id: companyId } = companyOf(state, applicant)
  const { projectId } = applicant

  const process = [
    ...[...upwards(state, mainSeat(state, applicant).nodeId)].map(({ id }) => ({ companyId, projectId, departmentId: id })),
    { companyId, projectId, departmentId: 0 },
    { companyId, projectId: 0, departmentId: 0 },
  ]
    .flatMap(place => processesAt(state, place))
    .find(process => process.type === type && process.staffType === staffType && process.published.length)
  return process?.published.find(({ nodes }) => nodes.every(({ condition }) => !condition || isMet(condition, measure)))
}

const isMet = ({ symbol, values: [value = 0, other = 0] }: Condition, measure: number) =>
  comparisons[symbol]!.holds(measure, value, other)

const shownNodes = ({ nodes }: Branch) => nodes.filter(({ area }) => area !== Area.condition)

function previewOf(state: State, applicant: Person, node: FlowNode) {
  const { id, area, name } = node
  if (area === Area.applicant) return { id, mark: 1, u_list: personOf(state, applicant) }
  if (area === Area.end) return { id, mark: 3 }
  // Where there is nobody to choose between, the choice is made.
  const proposed = (people: Person[]) => people.length === 1 ? people.map(person => personOf(state, person)) : []
  return {
    id,
    mark: 2,
    share_name: name,
    is_required: 1,
    u_list: proposed(approversAt(state, applicant, node)),
    is_send: node.copies ? 1 : 0,
    send_list: proposed(copiedAt(state, applicant, node)),
  }
}

const personOf = (state: State, person: Person) =>
  ({ id: person.id, name: userOf(state, person).name, position: mainSeat(state, person).position })

function publishedBranch(state: State, id: number) {
  const branch = state.processes.flatMap(({ published }) => published).find(branch => branch.id === id)
  if (!branch) throw new Refusal('审批流程已变更，请重新申请')
  return branch
}

function candidates(call: MemberCall, peopleAt: PeopleAt) {
  const { state, params } = call
  const { nodes } = publishedBranch(state, params.number('try_flowid'))
  const people = peopleAt(state, applicantOf(call), one(nodes, params.number('try_nodeid')))
  return people.map(person => personOf(state, person))
}

interface SentNode {
  id: number
  u_list?: { id: number }[]
  send_list?: { id: number }[]
}

/** Reads who was chosen along the way that the request must take. Its nodes must come back as the form was given them. */
export function chosenSteps({ state, params }: MemberCall, applicant: Person, type: number, measure = 0): Step[] {
  const branch = branchFor(state, applicant, type, measure)
  const nodes = branch ? shownNodes(branch) : []
  const sent = params.list<SentNode>('approval')
  if (branch?.id !== params.number('try_flowid') || sent.map(({ id }) => id).join() !== nodes.map(({ id }) => id).join()) {
    throw new Refusal('审批流程已变更，请重新申请')
  }
  return nodes.flatMap((node, index) => {
    if (node.area !== Area.approver) return []
    const { u_list, send_list } = sent[index]!
    const [approverId, ...others] = idsAmong(approversAt(state, applicant, node), u_list)
    if (!approverId || others.length) throw new Refusal(`请为${node.name}选择一位审批人`)
    return [{ name: node.name, approverId, copyIds: idsAmong(copiedAt(state, applicant, node), send_list) }]
  })
}

const idsAmong = (people: Person[], chosen: { id: number }[] = []) => chosen.map(({ id }) => one(people, Number(id)).id)
