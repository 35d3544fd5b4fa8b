import { get, post } from './operation'

export const members = {
  getCompanyInfo: get('user/getcompany'), // companies to pick from
  usergetcompany: get('user/getcompany'),
  usergetdepartment: get('user/getdepartment'),
  usergetusertype: get('user/getusertype'), // posts of a department
  getpersionlist: get('user/list'), // members, on the job or gone
  postmodifyauth: post('user/modifyauth'), // an extra right, on or off
  usermodifydepartment: post('user/modifydepartment'),
  postDismissal: post('user/modifyleave'), // marks a member as gone
  postJobmodification: post('user/modifyusertype'), // by the job's name
  usermodifyusertype: post('user/modifyusertype'), // by the post's id
  getstaffDetail: get('user/one'),
  usersavestatus: post('user/savestatus'), // takes a member back on
  postuserproject: post('userproject/addproject'), // the projects that a member may see
  getuserproject: get('userproject/getuserproject'),
  v2AppUserDimissionStatus: post('v2/app/user/dimissionStatus'), // decides resignations

  // Blacklist
  blacklistAdd: post('blacklist/add'), // somebody from outside
  blacklistadduser: post('blacklist/adduser'), // a member
  blacklistDel: post('blacklist/del'),
  blacklistlist: get('blacklist/list'),
  blacklistone: get('blacklist/one'),
}
