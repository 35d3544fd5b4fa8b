import { rowWith, type Id } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import type { OrgNode } from '@/features/organisation/orgNode'
import { nodeOf } from './cards'
import { readCopies } from './staffList'
import { TryApproverType, TryTemplateArea, type TemplateKind, type TemplatePlace, type TryStaffList } from './template'
import { readTemplate } from './useTemplate'
import { addTreeOriginId, type TemplateEntry } from './util'

type Template = TemplatePlace & TemplateKind

/** Who approves at a node, or who gets copies there: told to the page that sets them. */
export interface NodePeople {
  /** In which the node stands. */
  template: Template
  area: number
  staff_type?: number
  try_flowid?: Id
  try_nodeid: Id
}

const peopleAt = ({ id, try_flowid, staff_type }: TemplateEntry, area: number, template: Template): NodePeople =>
  ({ template, area, staff_type, try_flowid, try_nodeid: id })

export const newCopies = (node: TemplateEntry, template: Template) => peopleAt(node, TryTemplateArea.copies, template)

export const peopleOf = (entry: TemplateEntry, template: Template) => peopleAt(nodeOf(entry), entry.area, template)

/** The people who are set in a node; their list has no id while there is none. */
export async function readPeople({ template, area, try_nodeid }: NodePeople): Promise<TryStaffList> {
  const { columns } = await readTemplate(template)
  const { send_list, staff_list, approver_type } = rowWith(try_nodeid, columns.flat().filter(({ p_data }) => !p_data))
  if (area === TryTemplateArea.copies) return send_list ? readCopies(send_list) : {}
  return { ...staff_list, approver_type }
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

const fieldsOf = ({ try_flowid, try_nodeid }: NodePeople, { type, members, position }: PeopleChoice) => ({
  try_flowid,
  try_nodeid,
  approver_type: type,
  ...(type === TryApproverType.members && { user_id: members.map(({ originId }) => originId).join() }),
  ...(type === TryApproverType.position && { org_sys_pos_id: position!.id }),
})

const operationAt = (area: number) => (area === TryTemplateArea.copies ? api.orgTrySendSave : api.orgTryStaffSave)

const addPeople = addOnce('节点人员', {
  toSend: (node: NodePeople, choice: PeopleChoice) => ({ template: node.template, area: node.area, people: fieldsOf(node, choice) }),
  send: ({ area, people }) => operationAt(area)(people),
  async list({ template, area, people }) {
    const { id } = await readPeople({ template, area, try_nodeid: people.try_nodeid })
    return id ? [{ id }] : []
  },
  isOnly: true,
  change: ({ id }, { area, people }) => operationAt(area)({ ...people, id }),
})

/** A node has one list, so a second one is never begun. */
export const savePeople = (node: NodePeople, choice: PeopleChoice, list?: Id) => (list
  ? operationAt(node.area)({ ...fieldsOf(node, choice), id: list })
  : addPeople(node, choice))
