import { get, post } from './operation'

export const approvals = {
  approvalCount: post('v5/approval/count'), // how many wait for the user, by kind
  examinelist: get('v5/examine/list'), // the same counts for the approval centre, by identity
  serviceOrderUserHistory: get('v5/service-order/userHistory'), // people approvals that are done
  v2AppServiceOrderUserList: get('v5/service-order/userList'), // people approvals that wait

  // Approval processes of a department
  orgTempFirmDestroy: post('v5/org-temp-firm/destroy'),
  orgTempFirmEmpPos: get('v5/org-temp-firm/emp-pos'), // people and posts to pick approvers from
  orgTempFirmInitial: post('v5/org-temp-firm/initial'), // starts from the company's defaults
  orgTempFirmMenu: get('v5/org-temp-firm/menu'), // kinds of requests that have a process
  orgTempFirmProcess: get('v5/org-temp-firm/process'),
  orgTempFirmProcessStatus: get('v5/org-temp-firm/process-status'), // whether the process is published

  // Configurable flows
  orgTryFlowApprover: post('v5/org-try-flow/approver'), // the flow that a request would follow
  orgTryFlowBase: get('v5/org-try-flow/base'), // comparison signs for conditions
  orgTryFlowDestroy: post('v5/org-try-flow/destroy'), // a branch with its process
  orgTryFlowSubmit: post('v5/org-try-flow/submit'), // publishes the edited processes
  orgTryNodeDefine: post('v5/org-try-node/define'), // a branch condition
  orgTryNodeDestroy: post('v5/org-try-node/destroy'),
  orgTryNodeEdit: post('v5/org-try-node/edit'),
  orgTryNodeInsert: post('v5/org-try-node/insert'),
  orgTryNodeUpDown: post('v5/org-try-node/up-down'),
  orgTrySendDestroy: post('v5/org-try-send/destroy'),
  orgTrySendSave: post('v5/org-try-send/save'),
  orgTryStaffSave: post('v5/org-try-staff/save'),

  // Requests that follow a configurable flow
  orgTryRecordApproval: post('v5/org-try-record/approval'), // the trail
  orgTryRecordMeltStatus: post('v5/org-try-record/melt-status'), // decides leave cancellations
  orgTryRecordNodePeople: post('v5/org-try-record/node-people'), // who may approve
  orgTryRecordRemind: post('v5/org-try-record/remind'),
  orgTryRecordSendPeople: post('v5/org-try-record/send-people'), // who may get a copy
  orgTryRecordStatus: post('v5/org-try-record/status'), // decides leave and people
  orgTryRecordWorkStatus: post('v5/org-try-record/work-status'), // decides overtime and sign-in corrections
}
