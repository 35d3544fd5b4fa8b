import { listOf, recordOf, rowsOf, type Id, type Numeric } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { toNumber } from '@/common/format'
import { addedAt } from '@/features/approvalFlow/addedAt'
import type { ArvKind } from '@/features/approvalFlow/requestKind'
import type { Tickable } from '@/features/approvalFlow/ticks'
import { askModal } from '@/kit/feedback'
import { openPage } from '@/kit/pages'
import { answerOf, hasAllowances, salaryTypeName, statusOfTab } from './codes'
import { dateOf, isStanding, type Colleague, type WageRequest } from './request'

export interface Pay {
  SalaryType?: Numeric | null
  Salary?: Numeric | null
  AllowanceDay?: Numeric | null
  AllowanceMonth?: Numeric | null
}

/** Who is paid, and what can be done about it: 0 to fix it, 1 to adjust it; anything else waits for an approval. */
interface PaidMember extends Colleague {
  status: Numeric
}

const askMembers = async () => listOf(await api.salaryGetuserlist<PaidMember[]>())
/** The server gives all of them at once, and those who were deleted since without a name. */
const named = <Person extends Colleague>(people: Person[], search: string) =>
  people.map(person => ({ ...person, username: person.username || '无名字' })).filter(({ username }) => username.includes(search))

export const listMembers = async ({ search }: { search: string }) => ({ rows: named(await askMembers(), search).reverse() })

interface PayFile extends Colleague {
  salary?: Pay | null
}

/** The user's own comes first. */
export async function listPayFiles({ own, search }: { own?: Id; search: string }) {
  const all = listOf(await api.salarygetsalaryuserlist<(PayFile | null)[]>()).filter(file => file !== null)
  const files = named(all, search)
  const isOwn = ({ ID }: PayFile) => String(ID) === String(own)
  const mine = files.filter(isOwn).slice(0, 1).map(file => ({ ...file, username: '我的' }))
  return { rows: [...mine, ...files.filter(file => !isOwn(file))] }
}

export const payText = (pay?: Pay | null) =>
  ((pay?.SalaryType ?? '') === '' ? '' : `${salaryTypeName(pay!.SalaryType)}：${pay!.Salary ?? ''}`)

/** A pay that somebody has had. */
interface PastPay extends Pay {
  DateApply?: string
  /** In the server's words. */
  AdjustTypeName?: string
  SalaryTypeName?: string
}

export const readPayFile = async (userid?: Id) => listOf(await api.salaryuserone<PastPay[]>({ userid }))
export const allowance = ({ SalaryType }: Pay, amount?: Numeric | null) => (hasAllowances(SalaryType) ? amount : '-')

export const readPay = async (userid?: Id) => recordOf(await api.salaryone<Pay>({ userid }))

/** What somebody is to earn from a day on. */
export interface PayForm {
  time: string
  type: number | ''
  salary: string
  allowanceday: string
  allowancemonth: string
  approver?: Colleague
}

export const beginPay = (): PayForm => ({ time: '', type: '', salary: '', allowanceday: '', allowancemonth: '', approver: undefined })

const fieldsOf = (userid: Id | undefined, { approver, ...form }: PayForm) => ({
  ...form,
  userid,
  salary: Number(form.salary),
  allowanceday: form.allowanceday && Number(form.allowanceday),
  allowancemonth: form.allowancemonth && Number(form.allowancemonth),
  approveruserid: approver?.ID,
})

export const fixPay = addOnce('定薪申请', {
  toSend: fieldsOf,
  send: api.salaryaddpost,
  // Nothing lists a first pay that waits; but until it is asked for, its member's status is 0.
  list: async ({ userid }) =>
    (await askMembers()).flatMap(({ ID, status }) => (String(ID) === String(userid) && Number(status) ? [{ status }] : [])),
  doubt: '已经有人为他申请了定薪',
  // No page shows it to whoever has asked for it.
  open: (_, { type: SalaryType, salary: Salary, time }) =>
    askModal({ title: '待审批的定薪', text: `${payText({ SalaryType, Salary })}\n${time}起`, cancelText: null, outlivesPages: true }),
})

export interface AdjustForm extends PayForm {
  /** 1 a raise, 2 a cut. */
  adjusttype: number
}

export const adjustPay = addOnce('调薪申请', {
  toSend: (userid: Id | undefined, { adjusttype, ...form }: AdjustForm) => ({ ...fieldsOf(userid, form), adjusttype }),
  send: api.salaryaddadjust,
  list: ({ userid }) => listAdjustments({ userid }),
  counts: isStanding,
  asSent: request => ({ time: dateOf(request), type: Number(request.SalaryType), salary: Number(request.Salary) }),
  showsEnough: true,
  open: ({ ID: id }, { userid }) => openPage('/pages/wages/wagesBdetail', { id, userid: userid! }),
})

/** A pay that was asked for, and what has become of it. */
interface PayRequest extends WageRequest, Pay {
  ID: Id
  /** 0 the first pay of somebody, 1 a raise, 2 a cut. */
  AdjustType?: Numeric
  /** The pay until then. */
  salary?: Pay | null
  ap_username?: string
  sa_username?: string
  s_username?: string
  sa_remark?: string
}

const isFirst = ({ AdjustType }: PayRequest) => Number(AdjustType) === 0
export const payTitle = (request: PayRequest) => (isFirst(request) ? '定薪' : '调薪')

/** What was, and what comes in its place. */
const change = (before: string | undefined, now: string) => (before === undefined ? now : `${before} → ${now}`)

/** Nothing where neither pay has one, or the request doesn't tell. */
function allowanceChange(name: 'AllowanceDay' | 'AllowanceMonth', request: Pay, before?: Pay) {
  const [was, now] = [before, request].map(pay => (hasAllowances(pay?.SalaryType) ? toNumber(pay![name]) : 0))
  return request[name] !== undefined && (was || now) ? change(before && String(was), String(now)) : undefined
}

export function payFacts(request: PayRequest) {
  const before = isFirst(request) ? undefined : request.salary ?? undefined
  return {
    调薪类型: isFirst(request) ? undefined : Number(request.AdjustType) === 1 ? '涨薪' : '降薪',
    工资类型: change(before && salaryTypeName(before.SalaryType), salaryTypeName(request.SalaryType)),
    基本工资: change(before && String(before.Salary ?? ''), String(request.Salary ?? '')),
    日补: allowanceChange('AllowanceDay', request, before),
    月补: allowanceChange('AllowanceMonth', request, before),
  }
}

/** A pay with all that its own page tells, as `WageRecord` takes it. */
export const payRecord = (request: PayRequest) => ({
  request,
  facts: { 调薪日期: dateOf(request), ...payFacts(request), 审批意见: request.sa_remark },
  main: '基本工资',
  people: { applicant: request.ap_username, approver: request.sa_username },
})

export const listAdjustments = async ({ userid }: { userid?: Id }) => rowsOf(await api.salaryadjustlist<PayRequest[]>({ userid }))
export const readPayRequest = async (names: { id?: Id; userid?: Id }) => recordOf(await api.salaryadjustone<PayRequest>(names))

interface WaitingPay extends PayRequest, Tickable {
  ID: Id
  UserID: Id
  /** Names it in a decision. */
  saID: Id
  username: string
  Remark?: string
}

export const decidePay = (said: Id | undefined, isAgreed: boolean, remark: string) =>
  api.salaryexaminecheck({ said, ...answerOf({ isAgreed, remark }) })

export const payApproval: ArvKind<WaitingPay> = {
  name: '工资',
  tabs: ['待审批', '已同意', '已拒绝'],
  ask: async ({ tab, search }) => rowsOf(await api.salaryexamine<WaitingPay[]>({ status: statusOfTab(tab), search })),
  headOf: row => ({ title: `${row.username}的${payTitle(row)}`, time: addedAt(row.DateSubmit) }),
  facts: (row, tab) => ({ 调薪时间: dateOf(row), ...payFacts(row), 审批意见: tab && row.Remark ? row.Remark : undefined }),
  main: '基本工资',
  open: ({ ID: id, UserID: userid, saID: said }) => openPage('/pages/wages/arvWdetail', { id, userid, said }),
  subjectOf: row => `${row.username}的${payTitle(row)}`,
  needsRemark: rows => rows.length > 1,

  async decide(rows, decision) {
    if (rows.length > 1) await api.batchsalary({ said: rows.map(({ saID }) => saID), ...answerOf(decision) })
    else await decidePay(rows[0]!.saID, decision.isAgreed, decision.remark)
    return '操作成功'
  },
}
