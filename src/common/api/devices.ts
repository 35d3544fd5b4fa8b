import { get, post, postById } from './operation'

export const devices = {
  deviceaddpost: post('device/addpost'),
  devicecompany: get('device/company'),
  getEquipList: get('device/concrete'), // by state
  devicedevicelist: get('device/devicelist'),
  devicegroupone: get('device/groupone'),
  getstaffEquipList: get('device/myconcrete'), // those that the user may see
  getprojectone: get('device/projectone'), // projects that a device serves
  getreceiveDetail: get('device/rundeviceinfo'), // material that a device received for a project

  // Work and output in projects
  getEquipDetail: get('project/deviceinfolist'), // one device in one project
  projectgetprojectone: get('project/getprojectone'), // receipts or output in a joined project
  getprojectDetail: get('project/infolist'), // devices of a project
  getStaffOrderList: get('project/mylist'), // projects that the user takes part in
  getprojectnewDetail: get('project/newinfolist'), // devices of a joined project
  getdevicetime: get('devicerun/devicetime', { hidesRefusals: true }), // runs of a day
  getYieldList: get('devicerun/projectlist'),
  getYieldDetail: get('devicerun/yieldlist'),
  getyieldone: get('devicerun/yieldone'),

  // Machine costs
  addDevice: post('deviceproject/add'),
  setCost: post('deviceproject/cost'), // the amount of a row
  delDevice: post('deviceproject/del'),
  deviceprojectdevice: get('deviceproject/device'),
  getDevice: get('deviceproject/getdevice'),
  seeCost: get('deviceproject/getdevicelist'), // for viewing
  getDeviceMoney: get('deviceproject/getdevicemoney'),
  deviceprojectgetlist: get('deviceproject/getlist'),
  deviceprojectGetuser: get('deviceproject/getuser'), // who can approve
  deviceprojectinfo: get('deviceproject/info'),
  setRemark: post('deviceproject/remark'),

  // Bought and leased by the operator
  v2deviceaddPost: post('v2/device/addPost'), // decides an application
  v2deviceleaseList: post('v2/device/leaseList'),
  v2devicemodel: post('v2/device/model'), // options of the forms
  v2devicepurchaseList: post('v2/device/purchaseList'),
  v2devicerecord: post('v2/device/record'), // applications
  v2devicerecordInfo: postById('v2/device/recordInfo'),
  v2devicestoreLease: post('v2/device/storeLease', { asks: 1004 }), // asks when the device is let already
  v2devicestorePurchase: post('v2/device/storePurchase'),
  v2groupsearch: post('v2/group/search'),
}
