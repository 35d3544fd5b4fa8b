import type { Id } from '@/common/answers'
import { api } from '@/common/api'
import { addOnce } from '@/common/saving'
import type { OrgNode } from '@/features/organisation/orgNode'
import { nodeOf } from './cards'
import { TryApproverType, TryTemplateArea, type TemplatePlace, type TryStaffList } from './template'
import { addTreeOriginId, type TemplateEntry } from './util'

/** Who approves at a node, or who gets copies there: told to the page that sets them. */
export interface NodePeople extends TemplatePlace {
  area: number
  staff_type?: number
  try_flowid?: Id
  try_nodeid: Id
  /** Absent while there is none. */
  staff_list?: TryStaffList | null
  approver_type?: number
}

const peopleAt = ({ id, try_flowid, staff_type }: TemplateEntry, area: number, place: TemplatePlace): NodePeople =>
  ({ ...place, area, staff_type, try_flowid, try_nodeid: id })

export const newCopies = (node: TemplateEntry, place: TemplatePlace) => peopleAt(node, TryTemplateArea.copies, place)

export function peopleOf(entry: TemplateEntry, place: TemplatePlace): NodePeople {
  const { area, id, u_list, approver_type } = entry
  const staff_list = area === TryTemplateArea.copies ? { id, u_list } : entry.staff_list
  return { ...peopleAt(nodeOf(entry), area, place), staff_list, approver_type }
}

/** The members and the positions between which one can choose. */
export async function readTrees({ category, identities_id, project_id, division_id }: TemplatePlace) {
  const ask = async (type: 0 | 1) =>
    addTreeOriginId((await api.orgTempFirmEmpPos({ type, category, identities_id, project_id, division_id })).data)
  const [members, positions] = await Promise.all([ask(0), ask(1)])
  return { members, positions }
}

interface PeopleChoice {
  type: number
  members: OrgNode[]
  position: OrgNode | null
}

/** What is still missing. */
export function missingPeople({ type, members, position }: PeopleChoice) {
  if (type === TryApproverType.none) return '请选择类型'
  if (type === TryApproverType.members && !members.length) return '请选择成员'
  if (type === TryApproverType.position && !position) return '请选择职位'
}

const send = ({ area, staff_list, try_flowid, try_nodeid }: NodePeople, { type, members, position }: PeopleChoice) =>
  (area === TryTemplateArea.copies ? api.orgTrySendSave : api.orgTryStaffSave)({
    ...(staff_list?.id && { id: staff_list.id }),
    try_flowid,
    try_nodeid,
    approver_type: type,
    ...(type === TryApproverType.members && { user_id: members.map(({ originId }) => originId).join() }),
    ...(type === TryApproverType.position && { org_sys_pos_id: position!.id }),
  })
const sendNew = addOnce(send)

/** A node has one list, so a second one is never begun unasked. */
export const savePeople = (node: NodePeople, choice: PeopleChoice) => (node.staff_list?.id ? send : sendNew)(node, choice)
