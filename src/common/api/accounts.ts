import { get, post, postById } from './operation'

export const accounts = {
  userapplyResumeWork: post('user/applyResumeWork'), // asks to be taken back on after leaving the company
  userdeluser: post('user/deluser'), // deletes the user's own account
  getdimissioncount: get('user/dimissioncount'), // whether a resignation is already pending
  forgetCode: post('user/forgetcode', { needToken: false }), // SMS code for a password reset
  forgetpasspost: post('user/forgetpasspost', { needToken: false }),
  userGetCode: post('user/getcode'), // SMS code for a registration
  getuserInfo: get('user/getinfo'),
  login: post('user/loginpost', { needToken: false, passthrough: true }),
  usermodifypost: post('user/modifypost'), // the user's own profile
  updateHeader: post('user/userfacemodifypost'), // a new profile photo
  postapplyquitV2: post('v2/app/user/dimissionPost'), // a resignation
  v2AppUserUpUserIdentitiesDefaultId: post('v2/app/user/upUserIdentitiesDefaultId'), // answers the new menu
  userEngineerSpecialty: post('v2/app/user/userEngineerSpecialty'),
  userEngineerSpecialtyStore: post('v2/app/user/userEngineerSpecialtyStore'),
  v2AppUserRegister: post('v5/app/user/register'),
  v2AppUserGetUserIdentities: post('v5/user/identities'),
  userInfo: get('v5/user/info'),
  isPopSetOrg: get('v5/user/isPopSetOrg'), // whether to suggest setting up the organisation

  // What a registrant can choose
  cityProvince: post('v2/app/city/province'),
  v2AppSignedEnterpriseNature: post('v2/app/signed/enterpriseNature'), // options of a company's registration
  v2AppUserAsyncPosition: post('v2/app/user/asyncPosition'),
  groupDepartment: get('v5/group/department'),
  groupIndex: get('v5/group/index'), // companies and projects that can be joined
  groupPosition: get('v5/group/position'),
  projectPosition: get('v5/project/position'),
  projectStructure: get('v5/project/structure'),

  // Feedback
  v2AppServiceOrderFeedback: post('v2/app/serviceOrder/feedback'),
  v2AppServiceOrderFeedbackInfo: post('v2/app/serviceOrder/feedbackInfo'),
  v2AppServiceOrderManagerFeedback: post('v2/app/serviceOrder/managerFeedback'),
  v2AppServiceOrderStoreFeedback: post('v2/app/serviceOrder/storeFeedback'),
  v2AppServiceOrderUpFeedback: post('v2/app/serviceOrder/upFeedback'),

  // The app itself
  agreementshow: postById('agreement/show'),
  messageAppInfo: get('message/appInfo'), // whether companies may register themselves
  getVersion: get('version/getinfo'),
  v2marketcarousel: post('v2/market/carousel'), // adverts of the home page
}
