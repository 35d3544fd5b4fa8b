import type { Id } from '@/common/answers'
import { calledAs, get, post, postById } from './operation'

const updateAgent = postById('v2/project/updateAgent')

export const projects = {
  projectgetbusiness: get('project/getbusiness'),
  projectgetinncode: get('project/getinncode'), // the next internal number
  projectgetlocation: get('project/getlocation'),
  getManager: get('project/getmanager'),
  projectgetproname: get('project/getproname'),
  projectgetrepairproject: get('project/getrepairproject'), // projects of the construction situation list
  getprojectList: get('project/list'),
  editprojectData: get('project/modify'), // a project with its people on site
  projectmodifylist: get('project/modifylist'),
  v2projectupdateAgent: calledAs(updateAgent, <T = unknown>(params: object, id: Id) => updateAgent<T>(id, params)),
  v2AppProjectAddPost: post('v2/app/project/addPost'),
  v2AppProjectGetRepairProject: post('v2/app/project/getRepairProject'), // projects open to acceptance and progress
  v2AppProjectInfo: post('v2/app/project/info'),
  v2AppProjectMajorsubtype: post('v2/app/project/majorsubtype'), // what is accepted in a project type
  v2ProjectMaterialProject: post('v2/app/project/materialProject'), // projects that use material cards
  v2AppProjectModifyPost: post('v2/app/project/modifyPost'),
  v2AppProjectProjectCategory: post('v2/app/project/projectCategory'),
  v2AppOperateHistoryRecordPervCreateProjectLog: post('v2/app/operateHistoryRecord/pervCreateProjectLog'), // the last one
  projectEnterprise: get('v5/project/enterprise'), // the user's current project
  getprojectListV5: get('v5/project/list'),
  projectProject: get('v5/project/project'),

  // The current project form
  v2AppOperateHistoryRecordPrevCreateProjectLog: post('v3/app/operateHistoryRecord/pervCreateProjectLog'), // the last one
  v3AppProjectAddPost: post('v3/app/project/addPost'),
  v3AppProjectAjaxProjectCategory: post('v3/app/project/ajaxProjectCategory'), // levels of the building tree
  v3AppProjectCommonParam: post('v3/app/project/commonParam'),
  v3AppProjectCommonSpeciality: post('v3/app/project/commonSpeciality'),
  v3AppProjectInfo: post('v3/app/project/info'),
  v3AppProjectPartCategory: post('v3/app/project/partCategory'),
  v3AppProjectUpdate: post('v3/app/project/update'),
  v4AppProjectAjaxProjectBodyData: post('v4/app/project/ajaxProjectBodyData'), // checks a row of the building tree
  v4AppProjectAjaxProjectCategory: post('v4/app/project/ajaxProjectCategory'),

  // Project types
  workmajortypeadd: post('workmajortype/add'),
  workmajortypedel: post('workmajortype/del'),
  parjectType: get('workmajortype/getlist'), // built-in types and the company's own
  v2workmajortypeadd: post('v2/workmajortype/add'),
  v2workmajortypegetCommonAttr: post('v2/workmajortype/getCommonAttr'), // what a new type can start from
  v2workmajortypegetList: post('v2/workmajortype/getList'),

  // Measurement bodies and personnel
  v2AppProjectMeasurementMechanism: post('v2/app/projectMeasurementMechanism'),
  v2AppProjectMeasurementMechanismDestroy: post('v2/app/projectMeasurementMechanism/destroy'),
  v2AppProjectMeasurementMechanismStore: post('v2/app/projectMeasurementMechanism/store'),
  projectPersonJobDestroy: post('v2/app/projectPersonJob/destroy'),
  projectPersonJobStore: post('v2/app/projectPersonJob/store'),
  v2AppProjectPhotographer: post('v2/app/projectPhotographer'),
  v2AppProjectPhotographerDestroy: post('v2/app/projectPhotographer/destroy'),
  v2AppProjectPhotographerStore: post('v2/app/projectPhotographer/store'),
}
