import { api } from '@/common/api'
import type { Confirmation } from '@/common/questions'
import type { Answer } from '@/common/request'
import { openPage } from '@/kit/pages'
import { isPost, OrgType, type OrgNode } from './orgNode'
import { canDemote, canMoveNodeDown, canMoveNodeUp, canUpgrade, isOrgNode } from './OrgTreeOps'
import { ownOrganisation } from './structure'

/** A node with what the operations need to know of its tree. */
export interface Spot {
  node: OrgNode
  /** The department or post in which it stands. */
  parent?: OrgNode | null
  org_type: OrgType
  /** Of a project's tree, else 0. */
  project_id: number
}

/** The questions and forms that the structure page itself shows. */
export type NodeDialog = 'addDepartment' | 'addPost' | 'rename' | 'edit' | 'move' | 'delete'

/** Sends something, after a question where there is one; opens a page; or shows a dialog. */
export type Deed =
  | { question?: string; send: (spot: Spot, is_confirm: 0 | 1) => Promise<Answer<Confirmation>> }
  | { open: (spot: Spot) => Promise<void> }
  | { dialog: NodeDialog }

/** What is asked about takes somebody away; the question names them. */
export const questionOf = ({ question }: { question?: string }, { node }: Spot) =>
  question ? { title: node.holder_name || node.name, text: question, isGrave: true } : ''

const personId = ({ node }: Spot) => (isOrgNode(node) ? node.holder_id! : node.originId!)
/** The department or post that a form is about: the node itself, or where the person stands. */
const nodeId = ({ node }: Spot) => (isOrgNode(node) ? node.originId! : node.pid)

const dismiss = (question: string): Deed => ({
  question,
  send: (spot, is_confirm) => api.orgSelfPersonDimission({ id: personId(spot), is_confirm }),
})

const removeHolder = (kind: string): Deed => ({
  question: `确定要将该成员移出此${kind}吗？移出后该成员仍保留在公司其他项目及组织架构`,
  send: spot => api.orgSelfPersonRemoveFromNode({ id: personId(spot), org_type: spot.org_type }),
})

const deletePerson: Deed = {
  question: '是否确认删除此用户？删除后将清除用户此身份所有数据以及权限（权限清除，请假/审批/打卡等数据不删除，仅软删用户身份）',
  send: (spot, is_confirm) => api.orgSelfPersonDestroy({ id: personId(spot), node_id: spot.node.pid, is_confirm }),
}

/** Whoever stands in several departments is moved where they were tapped. */
export const placeIn = ({ originId, pid }: OrgNode) => ({ id: originId, pid })

type Step = typeof api.orgSelfNodeUpDown

const move = (send: Step, type: 1 | 2): Deed => ({
  send: ({ node, org_type }) => send({ ...placeIn(node), is_user: isOrgNode(node) ? 0 : 1, type, org_type }),
})

export const editMember: Deed = {
  open: spot => openPage('/pages/person/structurev2/addUser', {
    query: { identities_id: ownOrganisation().identities_id, node_id: nodeId(spot), id: personId(spot), org_type: spot.org_type },
  }),
}

const addMember: Deed = {
  open: ({ node, org_type }) => openPage('/pages/person/structurev2/addUser', {
    query: {
      identities_id: ownOrganisation().identities_id,
      node_id: node.originId!,
      dep_name: node.name,
      org_type,
      has_holder: node.holder_id ? 1 : 0,
    },
  }),
}

const addBelowPerson: Deed = {
  open: ({ node, parent }) => openPage('/pages/person/structurev2/addUser', {
    query: {
      ...ownOrganisation(),
      person_id: node.originId!,
      node_id: node.pid,
      dep_name: parent?.name || node.name,
      org_type: OrgType.project,
      has_holder: 1,
    },
  }),
}

const setPersonRights: Deed = {
  open: spot => openPage('/pages/person/structurev2/permission', {
    query: { identities_id: ownOrganisation().identities_id, org_self_person_id: personId(spot), org_type: spot.org_type },
    name: spot.node.holder_name || spot.node.name,
  }),
}

const setNodeRights: Deed = {
  open: ({ node, org_type }) => openPage('/pages/person/structurev2/permission', {
    query: { identities_id: ownOrganisation().identities_id, node_id: node.originId!, org_type },
    name: node.name,
  }),
}

const setAttendance: Deed = {
  open: ({ node, org_type, project_id }) => openPage('/pages/person/structurev2/attendance', {
    query: { identities_id: ownOrganisation().identities_id, node_id: node.originId!, dep_name: node.name, org_type, project_id },
  }),
}

const dismissHolder = (kind: string) => dismiss(`确定要解雇该任职者吗？解雇后${kind}恢复为纯${kind}`)

const addDepartment: Deed = { dialog: 'addDepartment' }
const addPost: Deed = { dialog: 'addPost' }
const rename: Deed = { dialog: 'rename' }
const edit: Deed = { dialog: 'edit' }
const remove: Deed = { dialog: 'delete' }

/** What can be done to a node, by the text of its entry. */
type Deeds = Record<string, Deed>

/** The action sheet of each kind of node; somebody holds a "held" one. */
const sheets = {
  person: { 权限设置: setPersonRights, 添加子部门: addDepartment, 编辑成员: editMember, 解雇成员: dismiss('确定要解雇该成员吗？') },
  personOnSite: {
    权限设置: setPersonRights,
    添加子部门: addDepartment,
    添加成员: addBelowPerson,
    编辑成员: editMember,
    解雇成员: dismiss('确定要解雇该成员吗？'),
  },
  post: { 考勤设置: setAttendance, 添加成员: addMember, 添加子部门: addDepartment, 重命名: rename, 编辑节点: edit, 删除岗位: remove },
  heldPost: {
    权限设置: setPersonRights,
    考勤设置: setAttendance,
    编辑成员: editMember,
    解雇成员: dismissHolder('岗位'),
    移除成员: removeHolder('岗位'),
    添加成员: addMember,
    添加子部门: addDepartment,
    重命名节点: rename,
    编辑节点: edit,
    删除岗位: remove,
  },
  department: {
    权限设置: setNodeRights,
    考勤设置: setAttendance,
    重命名: rename,
    编辑节点: edit,
    删除部门: remove,
    添加子岗位: addPost,
    添加成员: addMember,
  },
  heldDepartment: {
    权限设置: setPersonRights,
    考勤设置: setAttendance,
    编辑成员: editMember,
    解雇成员: dismissHolder('部门'),
    移除成员: removeHolder('部门'),
    添加成员: addMember,
    添加子岗位: addPost,
    重命名部门: rename,
    编辑节点: edit,
    删除部门: remove,
  },
} satisfies Record<string, Deeds>

const moveUp = move(api.orgSelfNodeUpDown, 1)
const moveDown = move(api.orgSelfNodeUpDown, 2)

/** The bar below the tree, for the selected node. */
const bars = {
  node: {
    上移: moveUp,
    下移: moveDown,
    升级: move(api.orgSelfNodeUpDownGrade, 1),
    降级: move(api.orgSelfNodeUpDownGrade, 2),
    添加子部门: addDepartment,
    添加成员: addMember,
  },
  person: { 上移: moveUp, 下移: moveDown, 移动到: { dialog: 'move' }, 添加子部门: addDepartment, 编辑: editMember, 删除: deletePerson },
  personOnSite: { 上移: moveUp, 下移: moveDown, 移动到: { dialog: 'move' }, 添加子部门: addDepartment, 添加成员: addBelowPerson, 删除: deletePerson },
} satisfies Record<string, Deeds>

const personKind = ({ org_type }: Spot) => (org_type === OrgType.project ? 'personOnSite' : 'person')

function nodeKind(node: OrgNode) {
  if (isPost(node)) return node.holder_id ? 'heldPost' : 'post'
  return node.holder_id ? 'heldDepartment' : 'department'
}

export const sheetOf = (spot: Spot): Deeds => sheets[isOrgNode(spot.node) ? nodeKind(spot.node) : personKind(spot)]

export const barOf = (spot: Spot): Deeds => bars[isOrgNode(spot.node) ? 'node' : personKind(spot)]

/** Whether an entry of the bar would change anything. */
export function isPossible(text: string, tree: OrgNode[], { node: { id }, org_type, project_id }: Spot) {
  const rules: Record<string, () => boolean> = {
    上移: () => canMoveNodeUp(tree, id),
    下移: () => canMoveNodeDown(tree, id),
    升级: () => canUpgrade(tree, id),
    降级: () => canDemote(tree, id),
    添加成员: () => org_type !== OrgType.project || project_id > 0,
  }
  return rules[text]?.() ?? true
}
