import { get, post, url } from './operation'

export const siteEntry = {
  bankcardRecognize: url('v5/bankcard/recognize'),
  idcardRecognize: url('v5/idcard/recognize'),
  laborEntryApprove: post('v5/labor-entry/approve'),
  laborEntryCreate: post('v5/labor-entry/create', { needToken: false }),
  laborEntryDetail: get('v5/labor-entry/detail'), // for the approver
  laborEntryPublicDetail: post('v5/labor-entry/detail', { needToken: false }), // for the registrant
  laborEntryEdit: post('v5/labor-entry/edit', { needToken: false }),
  laborEntryExamPaper: post('v5/labor-entry/exam-paper', { needToken: false }),
  laborEntryExamSubmit: post('v5/labor-entry/exam-submit', { needToken: false }),
  laborEntryPreviewContract: post('v5/labor-entry/preview-contract', { needToken: false }),
  laborEntryUploadVideo: url('v5/labor-entry/upload-video'), // for codes that name no address of their own

  // Labour templates, client profiles and work types
  laborCompanyInfoAdd: post('v5/labor-company-info/add'),
  laborCompanyInfoDel: post('v5/labor-company-info/del'),
  laborCompanyInfoEdit: post('v5/labor-company-info/edit'),
  laborCompanyInfoList: get('v5/labor-company-info/list'),
  laborSpecialtyApplyFromProject: post('v5/labor-specialty/apply-from-project'),
  laborSpecialtyApplyGeneric: post('v5/labor-specialty/apply-generic'),
  laborSpecialtyApprovalFlow: get('v5/labor-specialty/approval-flow'),
  laborSpecialtyApprovalFlowSave: post('v5/labor-specialty/approval-flow-save'),
  laborSpecialtyCompanyProjectList: get('v5/labor-specialty/company-project-list'),
  laborSpecialtyDel: post('v5/labor-specialty/del'),
  laborSpecialtyGenericList: get('v5/labor-specialty/generic-list'),
  laborSpecialtyIndex: get('v5/labor-specialty/index'),
  laborSpecialtySaveWorkTypes: post('v5/labor-specialty/save-work-types'),
  laborWorkTypeAdd: post('v5/labor-work-type/add'),
  laborWorkTypeDel: post('v5/labor-work-type/del'),
  laborWorkTypeEdit: post('v5/labor-work-type/edit'),
  laborWorkTypeIndex: get('v5/labor-work-type/index'),

  // Safety exams
  examEntryExamGate: post('v5/exam/entry-exam-gate'), // whether the user has an exam to pass first
  examEntryPlanList: post('v5/exam/entry-plan-list'),
  examEntryPlanPaperDelete: post('v5/exam/entry-plan-paper-delete'),
  examEntryPlanSave: post('v5/exam/entry-plan-save'),
  examEntryPlanSourceList: post('v5/exam/entry-plan-source-list'), // papers that a plan can use
  examPaperGet: post('v5/exam/paper-get'),
  examPaperUpload: url('v5/exam/paper-upload'),
  examSubmit: post('v5/exam/submit'),
  examWorkerExamStatus: post('v5/exam/worker-exam-status'),

  // QR codes and quick entry
  qrBusinessGenerate: post('v5/qr-business/generate'),
  qrBusinessResolve: post('v5/qr-business/resolve'), // what a scanned code stands for
  quickEntryContext: get('v5/quick-entry/context'),
  quickEntryExamCheck: get('v5/quick-entry/exam-check'),
  quickEntryOrgPreview: get('v5/quick-entry/org-preview'), // where a new worker will stand in the organisation
}
