import { calledAs, get, post } from './operation'

const addNode = post('v5/org-self-node/node-add')

export const organisation = {
  appButtonTypeMenu: get('v5/app-button-type/menu'), // permissions of a node or person
  orgSelfNodeDel: post('v5/org-self-node/del'),
  orgSelfNodeEditItems: post('v5/org-self-node/edit-items'), // several nodes at once
  orgSelfNodeNodeAdd: calledAs(addNode, <T = unknown>(params: object) => addNode<T>({ node_type: 1, ...params })),
  orgSelfNodeResolveMemberParent: post('v5/org-self-node/resolve-member-parent'), // the node where a new member belongs
  orgSelfNodeUpDown: post('v5/org-self-node/up-down'), // among its siblings
  orgSelfNodeUpDownGrade: post('v5/org-self-node/up-down-grade'), // to another level
  orgSelfPermissionAdd: post('v5/org-self-permission/add'),
  orgSelfPersonAdd: post('v5/org-self-person/add', { errData: true }),
  orgSelfPersonBatchDimission: post('v5/org-self-person/batch-dismiss'),
  orgSelfPersonDestroy: post('v5/org-self-person/destroy'),
  orgSelfPersonDimission: post('v5/org-self-person/dismiss'),
  orgSelfPersonGroupEmployee: get('v5/org-self-person/group-employee'),
  orgSelfPersonIndex: post('v5/org-self-person/index'),
  orgSelfPersonInfo: post('v5/org-self-person/info'),
  orgSelfPersonJoinBlacklist: post('v5/org-self-person/join-black'),
  orgSelfPersonMove: post('v5/org-self-person/move'),
  orgSelfPersonParam: post('v5/org-self-person/param'),
  orgSelfPersonRemoveFromNode: post('v5/org-self-person/remove-from-node'),
  orgSelfPersonUserProjectInfo: post('v5/org-self-person/user-project-info'), // the user's own place in the organisation
  orgSelfPositionAdd: post('v5/org-self-position/add'),
  orgSelfPositionDel: post('v5/org-self-position/del'),

  // Project organisations and templates
  orgProjectNodeArchitect: post('v5/org-project-node/archit'), // sets up a new project's organisation
  orgProjectNodeIsShowAddProject: get('v5/org-project-node/is-show-add-project'), // the user's rights there
  v5ProjectManagers: post('v5/org-project-node/managers'),
  orgProjectNodeProject: post('v5/org-project-node/project'), // projects that have an organisation
  orgTemplateNodeTree: get('v5/org-template-node/tree'),
  v5OrgTemplatePreview: post('v5/org-template/preview'),

  // Legal representatives
  companyLegalAdd: post('v5/company-legal/add'),
  companyLegalAssignProjects: post('v5/company-legal/assign-projects'),
  companyLegalDelete: post('v5/company-legal/delete'),
  companyLegalList: get('v5/company-legal/list'),
  companyLegalSetDefault: post('v5/company-legal/set-default'),
}
