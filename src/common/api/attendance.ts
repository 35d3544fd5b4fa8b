import { get, post, url } from './operation'

export const attendance = {
  getProjects: get('signed/getall'), // with their place and sign-in range
  getusertype: get('signed/getusertype'), // members with their sign-in state
  getDefaultProjects: get('signed/maxsigned'), // the project to sign in at unless another is chosen
  signOut: post('signed/modifypost'),
  getSignedtype: get('signed/signedtype'), // kinds of work
  signedtimedata: get('signed/timedata'), // a member's times
  mysignedTip: get('signed/workcontent'), // an explanation of the kinds of work
  v2SignedAddUserWorkType: post('v2/signed/addUserWorkType'),
  signedCurrentDayCheckSigned: post('v2/signed/currentDayCheckSigned'), // whether the user has signed in elsewhere today
  v2SignedDestroyUserWorkType: post('v2/signed/destroyUserWorkType'),
  v2SignedUpUserWorkType: post('v2/signed/upUserWorkType'),
  addSignIn: post('v5/signed/addpost'),
  isSigned: get('v5/signed/checksigned'), // today's state
  getProjectsV5: post('v5/signed/getall'), // where the user can sign in
  mysigned: get('v5/signed/mysigned'), // a month of the user's sign-ins

  // Corrections
  batchsignedMend: post('batch/signedMend'),
  patchArv: post('signedmend/check'), // decides one
  patchDetail: get('signedmend/one'),
  signedmendAdd: post('v5/signedmend/add'),
  signedmendApproval: post('v5/signedmend/approval'),
  signedmendExamine: get('v5/signedmend/examine'), // those that the user decides
  signedmendMyList: get('v5/signedmend/mylist'),
  signedmendRevoke: post('v5/signedmend/revoke'),

  // Approval of sign-ins
  signInArvOneReject: post('signed/disagree'), // a day
  signInArvList: get('signed/getusersigned'), // members by month
  signInArvAllAgree: post('signed/modifyuserpost'), // whole months
  signInArvOneList: get('signed/mysigned'), // a member's days
  signedsavetimesigned: post('signed/savetimesigned'), // corrects a time while deciding
  v2signedlabourerrecordbatchExamine: post('v5/signed-labourer-record/batchExamine'), // decides workers' days
  v5signedlabourerrecordedit: post('v5/signed-labourer-record/edit'), // corrects a worker's hours
  v2signedlabourerrecordgetList: post('v5/signed-labourer-record/getList'), // workers' days to decide
  signInArvOneAgree: post('v5/signed/check'), // chosen days

  // Team sign-in
  teamSignAddpost: post('v5/team-signed/addpost'),
  teamSignAttendance: post('v5/team-signed/attendance'), // the sheet of a day or month
  teamSignBatchEnd: post('v5/team-signed/batch-end'),
  teamSignCorrect: post('v5/team-signed/correct'),
  teamSignDetail: post('v5/team-signed/detail'),
  teamSignEnd: post('v5/team-signed/end'),
  teamSignExport: url('v5/team-signed/export'),
  teamSignList: post('v5/team-signed/list'),
  teamSignMyList: post('v5/team-signed/my-list'),
  teamSignQrAutoSign: post('v5/team-signed/qr-auto-sign'), // whether the code signs workers in by itself
  teamSignQrGenerate: post('v5/team-signed/qr-generate'),
  teamSignQrPresence: post('v5/team-signed/qr-presence'), // tells whether the leader's code is showing
  teamSignQrSignature: post('v5/team-signed/qr-signature'), // whether workers sign by hand
  teamSignReport: post('v5/team-signed/report'),
  teamSignReportDetail: post('v5/team-signed/report-detail'),
  teamSignReportList: post('v5/team-signed/report-list'),
  teamSignReportUnread: post('v5/team-signed/report-unread'),
  teamSignStatus: post('v5/team-signed/status'), // what a scanned code means for the worker

  // Schemes, holidays and statistics
  attendanceHolidayList: get('v5/attendance/holiday-list'),
  attendanceNodeDelete: post('v5/attendance/node-delete'),
  attendanceNodeInfo: post('v5/attendance/node-info'),
  attendanceNodeSave: post('v5/attendance/node-save'),
  teamAttendanceLeave: get('v5/team-attendance/leave'),
  teamAttendanceNodes: get('v5/team-attendance/nodes'), // departments and projects to choose from
  teamAttendanceOvertime: get('v5/team-attendance/overtime'),
  teamAttendanceTable: get('v5/team-attendance/table'),

  // Office locations and sign-in coordinates
  projectaddoffice: post('project/addoffice'),
  projectofficelist: get('project/officelist'),
  projectoneoffice: get('project/oneoffice'),
  projectsaveoffice: post('project/saveoffice'),
  projectlocationlist: get('v5/project/locationlist'),
  projectlocationproject: post('v5/project/locationproject'), // places that can get a coordinate
  projectsavelocation: post('v5/project/savelocation'),
}
