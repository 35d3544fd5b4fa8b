import type { Id } from '@/common/answers'

export const OrgType = { company: 1, project: 2 } as const
export type OrgType = (typeof OrgType)[keyof typeof OrgType]

export const OrgNodeType = { department: 1, post: 2 } as const
export type OrgNodeType = (typeof OrgNodeType)[keyof typeof OrgNodeType]

/** What the people of a project's department do there; empty for nothing in particular. */
export type TeamKind = '' | 'team' | 'class' | 'group'

type Flag = 0 | 1

/** A department, a post or, with `isUser`, a person in the tree of a company or project. */
export interface OrgNode {
  /** Unique in its tree; a text only where the app itself has added somebody. */
  id: Id
  /** By which the server knows the node or person: somebody can stand at several places of a tree. */
  originId?: number
  pid: Id
  name: string
  children?: OrgNode[]
  sort?: number
  is_enable?: Flag
  template_id?: number
  /** The project organisation that it belongs to. */
  org_pm_project_id?: number | null
  disabled?: boolean

  node_type?: OrgNodeType
  /** The department counts as a division of its own. */
  is_division?: Flag
  team_kind?: TeamKind
  /** A name, a list of names, or the list as JSON text. */
  work_type?: string | string[] | null
  holder_id?: number | null
  holder_name?: string
  holder_position?: string
  holder_mobile?: string
  holder_role?: string
  holder_is_me?: Flag
  person_num?: number
  show_person_num?: Flag
  /** More nodes, which come before the children. */
  send_list?: OrgNode[]

  isUser?: 1
  org_self_person_id?: number
  position?: string
  mobile?: string
  /** The address of the avatar. */
  header?: string
  isLeader?: Flag
  isAdmin?: Flag
  isMe?: Flag
}

export const isPost = ({ node_type }: OrgNode) => Number(node_type) === OrgNodeType.post

/** The tree as the server answers it. */
export interface OrgTree {
  org_type: OrgType
  list: OrgNode[]
  org_identities_id?: number
}
