import type { Id, Numeric } from '@/common/answers'
import { calledAs, get, post, postById } from './operation'

const showLeave = postById('v2/app/dayoff/show')

export const leave = {
  dayoffdetail: get('dayoff/detail'), // a person's leave over a period
  getdayofftypelist: get('getdayofftypelist'),
  workovertimedetail: get('workovertime/detail'), // a person's overtime over a period
  overtimeArvList: get('workovertime/examinelist'), // those that the user decides
  v2PrevDayOffLog: post('v2/app/operateHistoryRecord/prevDayOffLog'), // fills the next form in advance
  v2PrevWorkOverTimeLog: post('v2/app/operateHistoryRecord/prevWorkOverTimeLog'),
  dayoffLeavesAdd: post('v5/dayoff-leaves/add'), // cancels leave
  dayoffLeavesHistory: post('v5/dayoff-leaves/history'),
  dayoffAddPostV2: post('v5/dayoff/add'),
  dayoffDestroySupport: post('v5/dayoff/destroy-support'), // whether the identity can cancel leave
  dayoffHistory: post('v5/dayoff/history'),
  dayoffRevoke: post('v5/dayoff/revoke'),
  workovertimeAdd: post('v5/workovertime/add'),
  workovertimeApproval: post('v5/workovertime/approval'),
  workovertimeHistory: post('v5/workovertime/history'),
  workovertimeRevoke: post('v5/workovertime/revoke'),

  // The older approval flow
  v2dayoffexaminelist: post('v2/dayoff/examinelist'),
  v2dayoffshow: postById('v2/dayoff/show'),
  v2AppDayoffAbsenceInfo: post('v2/app/dayoff/absenceInfo'), // blocked days and approvers of a cancellation
  v2AppDayoffAbsenceStore: post('v2/app/dayoff/absenceStore'), // cancels leave
  dayoffBatch: post('v2/app/dayoff/batch'), // decides several
  dayoffBatchApprovalUser: post('v2/app/dayoff/batchApprovalUser'), // who comes next in the flow
  v2AppDayoffBatchLeaveRecordSave: post('v2/app/dayoff/batchLeaveRecordSave'), // decides cancellations
  v2AppDayoffLeaveRecord: post('v2/app/dayoff/leaveRecord'), // the trail
  v2AppDayoffLeaveRecordList: post('v2/app/dayoff/leaveRecordList'), // cancellations to decide
  dayoffModifyExamine: post('v2/app/dayoff/modifyExamine'),
  dayoffOne: post('v2/app/dayoff/one'), // for the approver
  dayoffShow: calledAs(showLeave, <T = unknown>(params: { id: Id; type?: Numeric }) => showLeave<T>(params.id, params)),
  v2WorkOverTimeBatchSave: post('v2/app/workOverTime/batch'), // decides several
  v2WorkOverTimeBatchApprovalUser: post('v2/app/workOverTime/batchApprovalUser'), // who comes next in the flow
  workOverTimeModifyExamine: post('v2/app/workOverTime/modifyExamine'),
  v2OvertimeDetail: post('v2/app/workOverTime/one'), // for the applicant
  workOverTimeOne: post('v2/app/workOverTime/one'), // for the approver
}
