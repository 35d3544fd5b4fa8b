import { get, post } from './operation'

export const acceptance = {
  projectgetimglist: get('project/getimglist'), // photos that a project already has
  v2AppOperateHistoryRecordPervProjectAcceptancePart: post('v2/app/operateHistoryRecord/pervProjectAcceptancePart'),
  v3AppProjectAcceptancePart: post('v3/app/project/acceptancePart'), // processes of the chosen parts
  v3AppProjectAcceptancePartDocument: post('v3/app/project/acceptancePartDocument'), // documents of a process
  v3AppProjectAcceptanceDataHistory: post('v3/app/projectAcceptanceData/history'),
  v3AppProjectAcceptanceDataList: post('v3/app/projectAcceptanceData/list'),
  v3AppProjectAcceptanceDataWitnessRecord: post('v3/app/projectAcceptanceData/witnessRecord'),

  // Archive documents
  projectacceptance: get('project/acceptance'), // firms, people on site and project types
  projectaddexaminedocuments: post('project/addexaminedocuments'),
  projectexaminedocuments: get('project/examinedocuments'),
  projectexaminedocumentslist: get('project/examinedocumentslist'), // files of one kind
  projectexaminedocumentsone: get('project/examinedocumentsone'),
  projectsaveexaminedocuments: post('project/saveexaminedocuments'), // hands a document in again

  // Production progress
  addReport: post('project/addreport'),
  getProcess: get('project/getcategory'), // processes of a kind of work
  getType: get('project/getmajortype'), // kinds of work
  reportHistory: get('project/getprocesslist'),
  reportDetail: get('project/oneprocess'),
  projectAcceptanceDataDestroyProcessRecord: post('v2/app/projectAcceptanceData/destroyProcessRecord'), // unlinks a record
  projectAcceptanceDataProcessRecord: post('v2/app/projectAcceptanceData/processRecord'), // linked records
  projectAcceptanceDataProjectChangeNegotiate: post('v2/app/projectAcceptanceData/projectChangeNegotiate'), // to be linked
  projectAcceptanceDataUpdateProcessRecord: post('v2/app/projectAcceptanceData/updateProcessRecord'), // links a record
  projectAcceptanceDataUserProjectChangeNegotiate: post('v2/app/projectAcceptanceData/userProjectChangeNegotiate'),
  v2AppProjectTaskReportConstructSituate: post('v2/app/projectTaskReport/constructSituate'), // its levels
  v2AppProjectTaskReportEmployPartTaskReport: post('v2/app/projectTaskReport/employPartTaskReport'),
  v2AppProjectTaskReportEmployStore: post('v2/app/projectTaskReport/employStore'),
  v2AppProjectTaskReportEmployUpReport: post('v2/app/projectTaskReport/employUpReport'),
  projectTaskReportNegotiateReport: post('v2/app/projectTaskReport/negotiateReport'),
  workLogEmployMonthWorkLog: post('v2/app/workLog/employMonthWorkLog'),
  workLogEmployWorkLog: post('v2/app/workLog/employWorkLog'), // journals that can be linked

  // Documents
  acceptanceCategorySupportTableContent: post('v2/app/acceptanceCategorySupportTable/content'), // measurement tables
  v2AppExcelExamineDocuments: post('v2/app/excel/examineDocuments'), // builds a spreadsheet and answers its address
  v2AppSymbol: post('v2/app/symbol'), // special signs for data entry
  v3AppAcceptanceDocumentGetCategory: post('v3/app/acceptanceDocument/getCategory'), // specifications of a province

  // Rebar counting
  annotatorModeType: post('v3/app/annotator/modeType'),
  annotatorRebarReport: post('v3/app/annotator/rebarReport'),
}
