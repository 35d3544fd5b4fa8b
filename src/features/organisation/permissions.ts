import { listOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { walk } from '@/common/tree'
import type { TreeKey } from '@/components/tree/treeNode'
import type { OrgType } from './orgNode'

/** A function of the app, as it is granted to a department or person. */
export interface PermissionMenuNode {
  ID: number
  Name: string
  /** Holds for entries without others below: the rest follows from these. */
  is_checked?: number
  children?: PermissionMenuNode[] | null
}

/** Whose permissions are set: a department's, or a person's. */
interface PermissionSubject {
  identities_id: Id
  node_id?: Id
  org_self_person_id?: Id
  org_type: OrgType
}

/** The keys of two entries that depend on each other: nobody configures approvals without the whole organisation. */
interface ApprovalLink {
  organisation: number
  approvalSetting: number
}

export async function readPermissions(subject: PermissionSubject) {
  const menu = listOf(await api.appButtonTypeMenu<PermissionMenuNode[]>(subject))
  for (const { node } of walk(menu)) node.ID = Number(node.ID)
  const link = promoteApprovalSettingNode(menu)
  return { menu, link, checkedIds: getCheckedIds(menu, link) }
}

/** Puts the configuration of approvals beside the organisation instead of into it, where one would tick the other. */
export function promoteApprovalSettingNode(menu: PermissionMenuNode[]): ApprovalLink | undefined {
  for (const { node: { ID, Name, children }, siblings, index } of walk(menu)) {
    if (Name !== '组织架构') continue
    const place = children?.findIndex(child => child.Name === '审批流程配置') ?? -1
    if (place < 0) return undefined
    const [approvalSetting] = children!.splice(place, 1)
    siblings.splice(index + 1, 0, approvalSetting!)
    return { organisation: Number(ID), approvalSetting: Number(approvalSetting!.ID) }
  }
}

const isChecked = ({ is_checked, children }: PermissionMenuNode): boolean =>
  children?.length ? children.every(isChecked) : Number(is_checked) === 1

/** What is ticked at first; the tree ticks all that follows from it. */
export function getCheckedIds(menu: PermissionMenuNode[], link?: ApprovalLink) {
  const nodes = [...walk(menu)].map(({ node }) => node)
  const leaves = nodes.filter(node => !node.children?.length && isChecked(node)).map(({ ID }) => ID)
  const needsOrganisation = nodes.some(node => Number(node.ID) === link?.approvalSetting && isChecked(node))
  return needsOrganisation ? [...leaves, link!.organisation] : leaves
}

/** The ticks from which all others follow. */
export const leavesAmong = (menu: PermissionMenuNode[], keys: readonly TreeKey[]) =>
  [...walk(menu)].flatMap(({ node: { ID, children } }) => (!children?.length && keys.some(key => Number(key) === ID) ? ID : []))

/** What else changes when the user has ticked or unticked an entry. */
export function handleApprovalSettingLinkage(link: ApprovalLink | undefined, key: TreeKey, isTicked: boolean) {
  if (isTicked && Number(key) === link?.approvalSetting) return { key: link.organisation, isTicked }
  if (!isTicked && Number(key) === link?.organisation) return { key: link.approvalSetting, isTicked }
}

/** Entries below 0 only group others, and are granted with all of these at most. */
export const savePermissions = (subject: PermissionSubject, checked: TreeKey[], halfChecked: TreeKey[]) =>
  api.orgSelfPermissionAdd({ ...subject, data: JSON.stringify([...checked, ...halfChecked.filter(key => Number(key) >= 0)]) })
