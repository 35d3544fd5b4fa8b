import { isGiven, listOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { ownPost } from '@/features/account/userRecord'
import { TryNodeMark, type Applicant, type FlowPerson, type TryFlowNode } from './tryFlow'

/** What the form knows of its request; whatever it leaves open comes from the current identity. */
interface FormFacts {
  tryFlowid?: Id
  projectId?: Id
  personInfo?: Applicant
}

const firstGiven = <T>(...values: (T | null | undefined)[]) => values.find(isGiven)

/** What the server must know to name the people of a node; nothing when the node can't be named itself. */
export function candidateQuery(node: TryFlowNode, { tryFlowid, projectId, personInfo = {} }: FormFacts) {
  const own = ownPost()
  // No flow and no node has the number 0.
  const try_flowid = node.try_flowid || tryFlowid
  const try_nodeid = node.try_nodeid || node.id
  const category = firstGiven(personInfo.category, own.category)
  if (!try_flowid || !try_nodeid) return undefined
  return {
    try_flowid,
    try_nodeid,
    category,
    identities_id: firstGiven(personInfo.identities_id, own.identities_id),
    project_id: Number(category) === 2 ? firstGiven<Id>(personInfo.project_id, projectId) ?? 0 : 0,
    person_id: firstGiven(personInfo.person_id, own.person_id),
  }
}

export const listCandidates = async ({ mark }: TryFlowNode, query: object) =>
  listOf(await (mark === TryNodeMark.copies ? api.orgTryRecordSendPeople : api.orgTryRecordNodePeople)<FlowPerson[]>(query))
