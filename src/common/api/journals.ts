import { get, post, url } from './operation'

export const journals = {
  worklogcountperson: get('worklog/countperson'), // counts the people on a photo
  workloggetcurrentmonth: get('worklog/getcurrentmonth'),
  workloggetcurrentyear: get('worklog/getcurrentyear'),
  workloggetmonthlist: get('worklog/getmonthlist'),
  workloggetpreviouyear: get('worklog/getpreviouyear'),
  workloggetprojectuserlist: get('worklog/getprojectuserlist'),
  workloggetweather: get('worklog/getweather', { passthrough: true }),
  workloggetweatherlist: get('worklog/getweatherlist'),
  workloggetwind: get('worklog/getwind'),
  workloggetyearmonth: get('worklog/getyearmonth'),
  uploadworklog: url('worklog/imgaddpost'), // signatures, stamps and attachments
  workloglist: get('worklog/list'), // staff whose reports the user may see
  workloglogaddpost: post('worklog/logaddpost'),
  worklogmodify: get('worklog/modify'),
  worklogmodifypost: post('worklog/modifypost'),
  worklogone: get('worklog/one'),
  uploadworklogpicture: url('worklog/pictureaddpost'), // photos, videos and voice notes
  worklogproject: get('worklog/project'), // projects to write about
  worklogspeechtotext: post('worklog/speechtotext', { errData: true, timeout: 120000 }),
  worklogViewDailyReportDetail: get('v5/worklog-view/daily-report-detail'),
  worklogViewDailyReports: get('v5/worklog-view/daily-reports'),
  worklogViewDetail: get('v5/worklog-view/detail'),
  worklogViewList: get('v5/worklog-view/list'),
  worklogViewProjects: get('v5/worklog-view/projects'),
  worklogAreaAdd: post('v5/worklog/construction-area/add'),
  worklogAreaDelete: post('v5/worklog/construction-area/del'),
  worklogAreaEdit: post('v5/worklog/construction-area/edit'),
  worklogAreaList: get('v5/worklog/construction-area/index'),
  worklogprojectoptions: get('v5/worklog/project-options'),
  worklogteamoptions: get('v5/worklog/team-options'),

  // Work reports
  getDefaultmanager: get('signed/getmanager'), // who gets the report unless somebody else is chosen
  signedgetuserdata: get('signed/getuserdata'), // who can get a report or its copy
  addworkreport: post('workreport/add'),
  reportgetcurrentmonth: get('workreport/getcurrentmonth'),
  reportgetcurrentyear: get('workreport/getcurrentyear'),
  reportgetmonthlist: get('workreport/getmonthlist'),
  reportgetpreviouyear: get('workreport/getpreviouyear'),
  getyearmonet: get('workreport/getyearmonet'), // weeks or months that a report can cover
  reportgetyearmonth: get('workreport/getyearmonth'),
  workreportsave: post('workreport/save'),
  workreporttype: get('workreport/type'),
  getworklogimg: get('workreport/worklogimg'), // journal photos to attach
  workreportone: post('v2/workreport/one'),
}
