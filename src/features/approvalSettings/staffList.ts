import { TryApproverType, type TryFlowTemplateNode, type TrySendList } from './template'

type People = { name: string }[]

const someOf = (people: People) => (people.length > 1 ? `已指定${people.length}人` : people[0]?.name ?? '')

function typeOfCopies({ approver_type, type, is_point }: TrySendList) {
  const own = Number(approver_type)
  if (own === TryApproverType.standard) return own
  if (own === TryApproverType.position || Number(type) === 1) return TryApproverType.position
  return own === TryApproverType.members || Number(is_point) === 1 ? TryApproverType.members : TryApproverType.none
}

const copiesText = (type: number, people: People) => ({
  [TryApproverType.standard]: '系统默认',
  [TryApproverType.position]: people[0] ? `指定职位(${people[0].name})` : '已指定职位',
  [TryApproverType.members]: someOf(people),
}[type] ?? '')

/** The server writes lists of copies in several ways. */
export function readCopies({ id, u_list, staff_list, ...rest }: TrySendList) {
  const people = u_list ?? staff_list?.u_list ?? []
  const approver_type = typeOfCopies(rest)
  return { id: Number(id), approver_type, u_list: people, share_name: copiesText(approver_type, people) }
}

/** No request gets past such a step. */
export function lacksApprovers({ approver_type, staff_list }: TryFlowTemplateNode) {
  const { none, members, position } = TryApproverType
  const type = Number(approver_type)
  return type === none || ([members, position].some(own => own === type) && !staff_list?.u_list?.length)
}

/** Stands behind the name of an approver node. */
export function approversText(node: TryFlowTemplateNode) {
  if (lacksApprovers(node)) return '(未设置)'
  const type = Number(node.approver_type)
  if (type === TryApproverType.position) return '(已指定职位)'
  return type === TryApproverType.members ? `(${someOf(node.staff_list!.u_list!)})` : ''
}
