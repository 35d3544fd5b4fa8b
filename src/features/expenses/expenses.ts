import { recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { arrGetTotal } from '@/common/format'
import { p } from '@/common/p'
import { addedAt } from '@/features/approvalFlow/addedAt'
import { statusOf, uploadSignature, type Decision, type TryDecision } from '@/features/approvalFlow/decision'
import type { FlowRow } from '@/features/approvalFlow/flowRow'
import { peopleFields, type FirstGenTrailItem } from '@/features/approvalFlow/olderFlow'
import { olderColor } from '@/features/approvalFlow/requestStatus'
import type { TrailStep } from '@/features/approvalFlow/tryTrail'

export interface ExpenseItem {
  time?: string | null
  name?: string
  unit?: string
  num?: Numeric
  price?: Numeric
  total?: Numeric
}

/** What all expenses tell. */
interface Expense {
  addtime?: string
  status?: Numeric
  statusname?: string
  proname?: string
  typename?: string
  user_loan_company?: string
  loan_expense_id?: Id | null
  invoice_name?: string
  /** The numbers of the category and the kind of voucher. */
  type?: Id
  invoice_id?: Id
  detail?: ExpenseItem[] | null
  remark?: string
  signature_thumb_url?: string
}

/** Whose money was borrowed; the server says "0" where none was. */
export const borrowerOf = ({ user_loan_company: name }: Partial<Expense>) => (name && name !== '0' ? name : undefined)

export const sumOf = (items: readonly ExpenseItem[]) => arrGetTotal(items, 'total').toFixed(2)

/** What somebody has spent, in a flow that the company has set up. */
export interface Claim extends Expense {
  id: Id
  try_recordid?: Id
  applicant_name?: string
  u_name?: string
  /** 1 for the company, else for a project. */
  category?: Numeric
  billing_entity_id?: Id
  billing_entity_name?: string
  reimburse_project_id?: Id
  reimburse_project_name?: string
  signature_xfileid?: Id
  total?: Numeric
  file?: { xfileid?: Id; id?: Id; thumb_url?: string; url?: string; save_url?: string }[] | null
  approval?: TrailStep[]
  /** 1: the viewer is in turn to decide. */
  is_now?: Numeric
}

export const readClaim = async (params: object) => recordOf(await api.expenseApprovalInfo<Claim>(params))

export async function decideClaim({ id, try_recordid }: Claim, { isAgreed, remark: reason, signature }: Decision) {
  const signed = isAgreed ? { xfileid: await uploadSignature(signature) } : {}
  return api.expenseStatus({ list: [{ id, try_recordid }], status: statusOf({ isAgreed }), reason, ...signed } satisfies TryDecision)
}

/** What somebody has spent or a device has cost, from before the company set up its flows. */
export interface OlderExpense extends Expense {
  username?: string
  file?: { save_url?: string }[] | null
  /** Of what a device has cost. */
  Cost?: Numeric
  approval_record?: FirstGenTrailItem[]
  /** 1: the viewer is in turn to decide. */
  is_show_submit?: Numeric
  examine?: OfficeStep[] | null
  /** 2: finance has sent it back. */
  finance_status?: Numeric
  manager_userid?: Id
  /** Why the offices of the first years have refused it. */
  department_remark?: string
  manager_remark?: string
  finance_remark?: string
}

/** What both kinds tell before their items. */
export const olderFacts = (expense: OlderExpense, isClaim: boolean) => ({
  项目名称: expense.proname ?? '',
  费用类别: expense.typename ?? '',
  借款单位: borrowerOf(expense),
  凭证类别: expense.invoice_name ?? '',
  费用: isClaim ? undefined : `${expense.Cost ?? '--'}元`,
})
export const picturesOf = ({ file }: OlderExpense) =>
  (file ?? []).flatMap(({ save_url }) => (save_url ? [{ thumb: save_url, url: save_url }] : []))

interface OfficeStep {
  username?: string
  status?: Numeric
  remark?: string
  addtime?: string
  signature_thumb_url?: string
}

export const readOlderClaim = async (id: Id, type?: Numeric) => recordOf(await api.v3ApprovalExpenseInfo<OlderExpense>({ id, type }))
/** For whoever has made it. */
export const readOwnOlderClaim = async (id: Id) => recordOf(await api.v3ApprovalExpenseInfo<OlderExpense>({ id, source: 'detail' }))
/** As the costs of a project list it. */
export const readListedClaim = async (id: Id) => recordOf(await api.expenseinfo<OlderExpense>({ id }))
/** A claim without who may come next. */
export const readClaimAlone = async (id: Id) => recordOf(await api.v2AppExpenseApprovalInfo<OlderExpense>({ id }))

export async function readDeviceCost(id: Id): Promise<OlderExpense> {
  const { Remark, Status, ...expense } = recordOf(await api.deviceprojectinfo<OlderExpense & { Remark?: string; Status?: Numeric }>({ id }))
  return { ...expense, remark: Remark, status: Status }
}

interface Decided {
  id: Id
  isClaim: boolean
  answer: Decision
}

async function bodyOf({ id, isClaim, answer: { isAgreed, remark, signature } }: Decided) {
  const xfileid = isAgreed ? await uploadSignature(signature) : ''
  return { status: statusOf({ isAgreed }), id, remark, type: isClaim ? 0 : 1, xfileid }
}

/** With the people who come next. */
export async function decideOlder(decided: Decided, { approval_record }: OlderExpense) {
  const people = decided.answer.isAgreed ? peopleFields(approval_record) : {}
  await api.v3ApprovalExpenseModifyExamine({ ...people, ...await bodyOf(decided) })
}

interface Office {
  /** 1 the department, 2 finance. */
  dType?: Numeric
  theOther?: Numeric
}

/** In the office through which the expense was opened. */
export async function decideInOffice(decided: Decided, { dType, theOther }: Office) {
  const check = Number(theOther) === 1
    ? api.expensesavecheck
    : Number(dType) === 1 ? api.expensedepartmentmanagercheck : api.expensefinancemanagercheck
  await check(await bodyOf(decided)).catch((failure: unknown) => {
    p.t('操作失败，请重试')
    throw failure
  })
}

/** What the viewer can do about it at the stage that it has reached. */
export function actionFor({ statusname, finance_status, manager_userid }: OlderExpense, dType: unknown, userId: unknown) {
  const [isDepartment, isFinance] = [Number(dType) === 1, Number(dType) === 2]
  const isManager = Boolean(manager_userid) && String(userId) === String(manager_userid)
  if (statusname === '总经理处理中' && isDepartment && Number(finance_status) === 2) return '驳回'
  const mayDecide = {
    上级领导处理中: isDepartment,
    总经理处理中: (isDepartment || isFinance) && isManager,
    财务处理中: isFinance,
  }[statusname ?? '']
  return mayDecide ? '审批' : undefined
}

const outcomes = ['（审批处理中...）', '（已通过）', '（已拒绝）']

/** Who has asked, and the offices one after the other; what hasn't reached one yet has no status there. */
export function officeRows({ username, signature_thumb_url, examine }: OlderExpense): FlowRow[] {
  const steps = (examine ?? []).map(step => ({ ...step, status: Number(step.status) }))
  return [
    { title: '申请人', people: [{ name: username }], signature: signature_thumb_url || undefined },
    ...steps.map(({ username, status, remark, addtime, signature_thumb_url }, index) => {
      const before = steps[index - 1]?.status
      const isReached = before === undefined || (before !== 0 && before !== 2) || status !== 0
      return {
        title: '审核人',
        people: [{ name: username }],
        time: addedAt(addtime),
        status: isReached ? { text: outcomes[status] ?? '（已驳回）', color: olderColor(status) } : undefined,
        signature: signature_thumb_url || undefined,
        opinion: status > 0 && remark ? remark : undefined,
      }
    }),
  ]
}
