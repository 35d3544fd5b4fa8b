import { isSet, settingsOf, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { p } from '@/common/p'
import { companyId, storedUser, type UserRecord } from '@/features/account/userRecord'
import { isNew } from '@/features/approvalFlow/ticks'
import { keepExamResult } from '@/features/siteEntry/examStore'
import { openPage, thisPage } from '@/kit/pages'
import type { Message } from './messages'

interface ExamStatus {
  has_exam: Numeric
  passed?: Numeric
  exam_status?: string
  score?: Numeric
  answer_file_url?: string
}

type Opens = (message: Message) => unknown

const ownProject = () => ({ project_id: storedUser()?.project_id })
const openPeople: Opens = () => openPage('/pages/user/approval/peopleArv')
const openBuilders: Opens = () => openPage('/pages/user/approval/builders', ownProject())
const openProject: Opens = ({ send_id: id }) => openPage('/pages/project/edit/seeProject', { id })
const openCapital: Opens = ({ send_id: id }) => openPage('/pages/project/capital/newCap', { id })
const openEntry: Opens = ({ send_id: id }) => openPage('/pages/user/approval/laborEntryArv', { entry: { id } })
const openNotice: Opens = ({ send_id: id }) => openPage('/pages/notice/detail/detail', { id })
const openNoticeToDecide: Opens = ({ send_id: id }) => openPage('/pages/notice/detail/detail', { id, examine: 1 })
const openExpense = (dType?: 1): Opens => ({ send_id: id, remark }) =>
  openPage('/pages/user/approval/costArvDetail', { id, costType: 1, dType: dType ?? remark })
const openDeviceCost = (dType?: 1): Opens => ({ send_id: id, remark }) =>
  openPage('/pages/user/approval/costArvDetailDevice', { id, costType: 2, dType: dType ?? remark })
const openOwnCost = (costType: 1 | 2): Opens => ({ send_id: id }) => openPage('/pages/cost/costHisDetail', { id, costType })

/** The page of what a message is about, by its type. */
const pages: Partial<Record<number, Opens>> = {
  0: message => (Number(message.status) === 2 ? openNotice(message) : openNoticeToDecide(message)),
  1: openNotice,
  48: ({ send_id }) => openPage('/pages/notice/add/add', { copyId: send_id }),
  53: openNoticeToDecide,
  54: openNotice,

  2: openProject,
  7: openProject,
  23: ({ send_id: id, remark }) => openPage('/pages/project/file/file', { id, title: remark, history: 1 }),
  24: () => openPage('/pages/production/accept'),
  ...Object.fromEntries([8, 9, 10, 11, 12, 13, 14].map(type => [type, openCapital])),

  6: () => openPage('/pages/search/searchOne'),
  22: openBuilders,
  36: openBuilders,
  35: ({ signed_supplement_time: time }) => openPage('/pages/user/patch/patch', { time }),

  4: ({ send_id: id }) => openPage('/pages/user/approval/leaveArvDetail', { id }),
  5: ({ send_id: id }) => openPage('/pages/user/leave/leaveDetail', { id }),
  41: ({ send_id: id }) => openPage('/pages/user/cancelLeave/cancelLeave', { id }),
  44: ({ send_id: id }) => openPage('/pages/user/leave/leaveDetail', { id, type: 44 }),
  16: ({ send_id: id }) => openPage('/pages/user/approval/overtimeArvDetail', { id }),
  17: ({ send_id: id }) => openPage('/pages/user/overtime/overtimeDetail', { id }),
  45: ({ send_id: id }) => openPage('/pages/user/overtime/overtimeDetail', { id, type: 45 }),
  18: ({ send_id: id }) => openPage('/pages/user/approval/patchArvDetail', { id }),
  19: ({ send_id: id }) => openPage('/pages/user/patch/patchDetail', { id }),

  25: openExpense(1),
  26: openExpense(),
  27: openDeviceCost(1),
  28: openDeviceCost(),
  29: openOwnCost(1),
  30: openOwnCost(2),
  31: openExpense(1),
  32: ({ send_id: id }) => openPage('/pages/user/approval/costArvDetail', { id, costType: 2, dType: 1 }),
  46: openOwnCost(1),
  20: ({ send_id: id }) => openPage('/pages/wages/arvB', { id }),
  21: ({ send_id: id }) => openPage('/pages/wages/wagesBgrantDetail', { id }),

  37: ({ send_id: id }) => openPage('/pages/agreement/approvalDetail', { id }),
  38: ({ send_id: id }) => openPage('/pages/agreement/details', { id, costType: 1 }),
  39: ({ send_id: id }) => openPage('/pages/agreement/details', { id, permissions: 1 }),
  40: ({ send_id: id }) => openPage('/pages/agreement/approvalDetail', { id, stamp: 1 }),

  15: ({ send_id: id }) => openPage('/pages/production/reportDetail', { id }),
  34: ({ send_id: id }) => openPage('/pages/report/detail/detail', { id }),
  68: () => openPage('/pages/journal/points'),

  33: openPeople,
  49: openPeople,
  51: ({ send_id: service_id }) => openPage('/pages/user/approval/peopleArv', { service_id }),
  61: openEntry,
  62: openEntry,
  63: openExam,
}

/** How a request that takes a flow of the company is named, to whoever asked for it or to those who decide. */
const flowNames = ({ id, service_id = '', try_recordid }: Message, isApplyUser: boolean) =>
  ({ ID: service_id, isApplyUser, try_recordid, message_id: id })
const expenseNames = ({ id, service_id = '', try_recordid }: Message, isApplyUser: boolean) =>
  ({ id: service_id, isApplyUser, try_recordid, message_id: id })

/** In place of the same type's page above. */
const flowPages: Partial<Record<number, Opens>> = {
  4: message => openPage('/pages/user/approval/leaveArvDetailv2', { params: flowNames(message, false) }),
  5: message => openPage('/pages/user/approval/leaveArvDetailv2', { params: flowNames(message, true) }),
  16: message => openPage('/pages/user/approval/overtimeArvDetailv2', { params: flowNames(message, false) }),
  17: message => openPage('/pages/user/approval/overtimeArvDetailv2', { params: flowNames(message, true) }),
  18: message => openPage('/pages/user/approval/patchArvDetailv2', { params: flowNames(message, false) }),
  19: message => openPage('/pages/user/approval/patchArvDetailv2', { params: flowNames(message, true) }),
  26: message => openPage('/pages/user/approval/costArvDetailv2', { params: expenseNames(message, false) }),
  29: message => openPage('/pages/user/approval/costArvDetailv2', { params: expenseNames(message, true) }),
  41: ({ send_id: id }) => openPage('/pages/user/cancelLeave/cancelLeave', { id, ...ownProject() }),
  47: ({ dayoff_id = '' }) => openPage('/pages/user/leave/leaveCirculationv2', { id: dayoff_id }),
}

/** Opens what a message is about; nothing for one that says it all itself. */
export function pageOf({ type, ...message }: Message): Opens | undefined {
  const code = Number(type)
  return (isNew(message) ? flowPages[code] : undefined) ?? pages[code]
}

/** The exam that waits, or what has become of the last one. */
async function openExam() {
  const user: Partial<UserRecord> = storedUser() ?? {}
  const { project_id, ID: user_id } = user
  const company_id = companyId(user)
  if (!company_id || !project_id || !user_id) return p.t('缺少公司、项目或员工信息')
  const { isOnTop } = thisPage()
  const { has_exam, passed, exam_status, score, answer_file_url } =
    settingsOf(await busy(api.examWorkerExamStatus<ExamStatus>({ company_id, project_id, user_id })))
  if (!isOnTop()) return
  if (!isSet(has_exam)) return openPage('/pages/user/login/exam/exam')
  const hasPassed = isSet(passed) || exam_status === 'passed'
  keepExamResult({ passed: hasPassed, score, fileUrl: answer_file_url ?? '' })
  await openPage('/pages/user/login/exam/result', { passed: hasPassed ? 1 : 0 })
}
