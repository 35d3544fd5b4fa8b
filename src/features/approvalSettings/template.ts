import type { Id } from '@/common/answers'
import type { OrgType } from '@/features/organisation/orgNode'

/** What a card of a template stands for. */
export const TryTemplateArea = { condition: 1, applicant: 2, approver: 3, copies: 4, end: 5 } as const

/** Whose approval a node asks for. */
export const TryNodeStaffType = { leader: 2, manager: 3, anybody: 0 } as const

/** How the people of a node were set. */
export const TryApproverType = { none: 0, standard: 1, members: 2, position: 3 } as const

/** The people of a node, or those who get copies there. */
export interface TryStaffList {
  /** Absent, 0 or empty while nobody has made the list. */
  id?: Id
  approver_type?: number
  /** Named members, or the one position. */
  u_list?: { id: number; name: string }[]
}

/** A list of copies can also say in these ways how it was set, and for whom. */
export interface TrySendList extends TryStaffList {
  staff_list?: TryStaffList
  /** 1: a position. */
  type?: number
  /** 1: named members. */
  is_point?: number
}

/** A node of a template as the server keeps it: the first of a branch, with all that follow below it. */
export interface TryFlowTemplateNode {
  id: number
  /** The branch, where it isn't that of the node above. */
  try_flowid?: number
  area: number
  name?: string
  share_name?: string
  staff_type?: number
  approver_type?: number
  staff_list?: TryStaffList | null
  send_list?: TrySendList | null
  /** 1: hidden here. */
  is_close?: number
  children?: TryFlowTemplateNode[] | null

  // Of conditions.
  priority?: number
  symbol?: string
  leave_days?: string
  sum_type?: string
}

/** Where a template belongs: to a whole company or project, or with a `division_id` to a department. */
export interface TemplatePlace {
  category: OrgType
  /** Of the organisation, not of the user's place in it. */
  identities_id: Id
  /** 0 for a company. */
  project_id: Id
  /** 0 for all departments. */
  division_id: Id
}

/** Which of the templates there. */
export interface TemplateKind {
  type: number
  staff_type?: number
}
