import type { Numeric } from '@/common/answers'

/** What the structure tree draws of a department, post or member, besides the fields that the page names. */
export interface OrgItem {
  isUser?: boolean | number
  /** The address of a member's picture. */
  header?: string
  name?: string
  holder_name?: string
  holder_role?: string
  position?: string
  person_num?: Numeric
  node_type?: Numeric
  show_person_num?: boolean | number
  isMe?: boolean | number
  isLeader?: boolean | number
  isAdmin?: boolean | number
}

const POST = 2

export function orgName({ name, holder_name, holder_role, isUser, position }: OrgItem, label: string) {
  if (holder_name) return `${name ?? ''}（${holder_role ? `${holder_role} ` : ''}${holder_name}）`
  return isUser && position ? `${position}（${label}）` : label
}

/** A post shows its head count only when it is told to. */
export function headCount({ person_num, node_type, show_person_num }: OrgItem) {
  const isShown = Number(person_num) && (Number(node_type) !== POST || show_person_num)
  return isShown ? `(${person_num}人)` : ''
}
