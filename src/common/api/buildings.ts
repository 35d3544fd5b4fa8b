/*
 * Binds project-structure requests (buildings, floors, sections, axis positions, regions) to
 * server paths. Loading the module sends nothing: get and post return functions, and a request
 * goes out when one of them is called. Each call passes its parameters to request, which gives
 * back a promise of the answer. The group is spread into api, so its keys share one namespace with
 * the other groups there. Entries keep no state between calls, and any order of calls is up to the
 * caller.
 */
import { get, post } from './operation'

/**
 * No entry here sets options of its own, so only those given as a call's second argument apply.
 * For example, manageRegion() with no arguments becomes request('project/getprovince', 'GET', {},
 * {}). The method doesn't tell reads from writes: v2AppProjectGetconst is a POST. Key and path can
 * use different words, as manageDelUnit posts to project/dellayernumber and manageDelLayer to
 * project/delunitnumber, so check the path and its note before choosing one.
 */
export const buildings = {
  addBuilding: post('project/addbulidingfloormajortype'), // buildings under project types and a region
  manageAdd: post('project/addmajoryypelayernumber'), // floors and sections of a building
  manageDelBuilding: post('project/delbuildingnumber'),
  manageDelUnit: post('project/dellayernumber'), // a floor
  manageDelLayer: post('project/delunitnumber'), // a section
  getFloorData: get('project/floornumber'), // buildings
  manageBuilding: get('project/getbulidingfloormajortype'),
  projectgetconstlist: get('project/getconstlist'), // axis positions
  manageRegion: get('project/getprovince'), // provinces
  v2AppProjectAddBuildingNumber: post('v2/app/project/addBuildingNumber'),
  v2AppProjectAddFloorNumber: post('v2/app/project/addFloorNumber'),
  v2AppProjectAddProjectBody: post('v2/app/project/addProjectBody'),
  v2AppProjectAddUnitNumber: post('v2/app/project/addUnitNumber'),
  v2AppProjectAddconst: post('v2/app/project/addconst'), // axis positions
  v2AppProjectAjaxBuildingAndFloorAndConstructParam: post('v2/app/project/ajaxBuildingAndFloorAndConstructParam'),
  v2AppProjectAjaxProjectBodyNav: post('v2/app/project/ajaxProjectBodyNav'), // another set of levels
  v2AppProjectBuildUnitFloorNumberList: post('v2/app/project/buildUnitFloorNumberList'),
  v2AppProjectBuildingAndFloorAndConstructParam: post('v2/app/project/buildingAndFloorAndConstructParam'),
  v2AppProjectBuildingBodySort: post('v2/app/project/buildingBodySort'), // fields of a new building at a level
  v2AppProjectBuildingMajorType: post('v2/app/project/buildingMajorType'),
  v2AppProjectDelProjectBody: post('v2/app/project/delProjectBody'),
  v2AppProjectDestroyBuildingMajorType: post('v2/app/project/destroyBuildingMajorType'),
  v2AppProjectDestroyNav: post('v2/app/project/destroyNav'), // removes the lowest level
  v2AppProjectGetconst: post('v2/app/project/getconst'), // axis positions
  v2AppProjectGetposition: post('v2/app/project/getposition'), // units below a node
  v2AppProjectModifyProjectBody: post('v2/app/project/modifyProjectBody'),
  v2AppProjectTypeArchive: post('v2/app/project/typeArchive'), // archive settings
  v2AppProjectUpdateBuildingMajorType: post('v2/app/project/updateBuildingMajorType'),
  v2AppProjectBuildingFloorTypeStore: post('v2/app/projectBuildingFloorType/store'),

  // Archived by region and specification
  v3AppProjectAcceptancePartProvince: post('v3/app/project/acceptancePartProvince'),
  v3AppProjectAddBuildingMajorTypeAndProvince: post('v3/app/project/addBuildingMajorTypeAndProvince'),
  v3AppProjectAjaxBuildingMajorType: post('v3/app/project/ajaxBuildingMajorType'), // floors and units below a node
  v3AppProjectBuildingMajorType: post('v3/app/project/buildingMajorType'),
  v3AppProjectBuildingNumberMajorType: post('v3/app/project/buildingNumberMajorType'),
  v3AppProjectBuildingNumberMajorTypeInfo: post('v3/app/project/buildingNumberMajorTypeInfo'),
  v3AppProjectDestroyBuildingMajorType: post('v3/app/project/destroyBuildingMajorType'),
  projectProcessBuilding: post('v3/app/project/processBuilding'),
  v3AppProjectUpdateBuildingMajorTypeAndProvince: post('v3/app/project/updateBuildingMajorTypeAndProvince'),
}
