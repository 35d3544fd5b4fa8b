import { shallowReactive } from 'vue'
import { listOf, recordOf, rowsOf, type Id, type Numeric } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { toCents } from '@/common/format'
import { p } from '@/common/p'
import { askThen } from '@/common/questions'
import { save } from '@/common/saving'
import { addedAt } from '@/features/approvalFlow/addedAt'
import type { ArvKind } from '@/features/approvalFlow/requestKind'
import type { Tickable } from '@/features/approvalFlow/ticks'
import { TransportError } from '@/kit/http'
import { openPage } from '@/kit/pages'
import { answerOf, requestStatusOf, statusOfTab } from './codes'
import { dateOf, isStanding, type Colleague, type WageRequest } from './request'

interface BonusForm {
  time: string
  grade: number | ''
  remark: string
  payee?: Colleague
  approver?: Colleague
}

export const grades = Array.from({ length: 8 }, (_, index) => ({ id: index + 1, name: String(index + 1) }))
export const beginBonus = (): BonusForm => ({ time: '', grade: '', remark: '', payee: undefined, approver: undefined })
export const listPayees = async () => listOf(await api.awardpaygetuserlist<Colleague[]>())

/** As lists tell it. */
interface BonusRow extends WageRequest {
  ID: Id
  AwardGrade?: Numeric
  AwardCount?: Numeric | null
  /** Who gets it. */
  username: string
  /** The approver's. */
  Remark?: string
  /** 1 to be paid, 2 paid, -1 refused. */
  a_status?: Numeric
}

export const listOwnBonuses = async ({ search }: { search: string }) => rowsOf(await api.awardpayawardlist<BonusRow[]>({ search }))

export const askForBonus = addOnce('奖金申请', {
  toSend: ({ payee, approver, ...form }: BonusForm) => ({ ...form, userid: payee?.ID, approveruserid: approver?.ID }),
  send: api.awardpayaddpost,
  list: () => listOwnBonuses({ search: '' }),
  counts: isStanding,
  asSent: async bonus => ({
    time: dateOf(bonus),
    grade: Number(bonus.AwardGrade),
    userid: (await listPayees()).find(({ username }) => username === bonus.username)?.ID,
    // There it is the approver's.
    remark: undefined,
  }),
  showsEnough: true,
  open: ({ ID: id }) => openPage('/pages/wages/wagesBgrantDetail', { id }),
})

/** As it is told by itself. */
interface Bonus extends Omit<BonusRow, 'username'> {
  /** The applicant's, and the approver's. */
  Remark?: string
  aw_Remark?: string
  ua_username?: string
  s_username?: string
  up_username?: string
}

export const readBonus = async (id?: Id) => shallowReactive(recordOf(await api.awardpayone<Bonus>({ id })))
export const involvedIn = ({ ua_username: applicant, s_username: payee, up_username: approver }: Bonus) => ({ applicant, payee, approver })

/** The report calls a refusal 2 where others say -1. */
export async function listReport() {
  const rows = listOf(await api.awardpaytable<BonusRow[]>())
  return rows.map(row => ({ ...row, Status: Number(row.Status) === 2 ? -1 : row.Status }))
}

export const decisionText = ({ Status }: BonusRow) => ['待审批', '已同意', '已拒绝'][requestStatusOf(Status)]
export const payoutText = ({ Status, a_status }: BonusRow) =>
  (requestStatusOf(Status) === 1 ? { '2': '已发放', '-1': '已拒绝' }[String(a_status)] ?? '待发放' : '-')

/** The bonuses that the user has got. */
export const listGotten = async () => listOf(await api.awardpayawarduserlist<BonusRow[]>())

interface WaitingBonus extends BonusRow, Tickable {
  ID: Id
  a_Remark?: string
}

/** A bonus of nothing is one whose amount nobody has set. */
export const amountOf = ({ AwardCount }: Pick<BonusRow, 'AwardCount'>) => Number(AwardCount) || undefined

const MISSING_AMOUNT = '请先设置奖金金额'
export const missingIn = (bonus: Bonus) => (amountOf(bonus) ? undefined : MISSING_AMOUNT)

/** To the cent; nothing for what is no amount. */
export const amountIn = (text: string) => (Number(text) > 0 && toCents(Number(text)) / 100) || undefined

export async function setAmount(bonus: Pick<BonusRow, 'ID' | 'AwardCount'>, money: number) {
  await api.awardpaysavemoney({ id: bonus.ID, money }).catch(failure => {
    // Nobody agrees to an amount that may have changed: the server will tell which one holds.
    if (failure instanceof TransportError) bonus.AwardCount = null
    throw failure
  })
  bonus.AwardCount = money
}
export const decideBonus = (id: Id, isAgreed: boolean, remark: string) =>
  api.awardpayexaminecheck({ id, ...answerOf({ isAgreed, remark }) })

export const bonusApproval: ArvKind<WaitingBonus> = {
  name: '奖金',
  tabs: ['待审批', '已同意', '已拒绝'],

  async ask({ tab, search }) {
    const { rows } = rowsOf(await api.awardpayexamine<WaitingBonus[]>({ status: statusOfTab(tab), search }))
    return { rows: rows.map(row => ({ ...row, get isFixed() { return !amountOf(this) } })) }
  },

  headOf: ({ DateSubmit }) => ({ title: '奖金申请', time: addedAt(DateSubmit) }),
  facts: (row, tab) => ({
    发放日期: dateOf(row),
    奖金级别: String(row.AwardGrade ?? ''),
    收款人: row.username,
    备注: row.a_Remark || undefined,
    奖金金额: tab === 2 ? undefined : String(amountOf(row) ?? ''),
    审批意见: tab && row.Remark ? row.Remark : undefined,
  }),
  main: '奖金金额',
  open: ({ ID: id }) => openPage('/pages/wages/arvBdetail', { id }),
  subjectOf: ({ username }) => `${username}的奖金`,
  needsRemark: rows => rows.length > 1,

  decideElsewhere(row, isAgreed) {
    if (!isAgreed || amountOf(row)) return false
    p.t(MISSING_AMOUNT)
    return true
  },

  async decide(rows, decision) {
    // What began as a refusal may have become an agreement.
    if (decision.isAgreed && !rows.every(amountOf)) {
      p.t(MISSING_AMOUNT)
      throw new Error('A bonus has no amount yet')
    }
    if (rows.length > 1) await api.batchawardPay({ id: rows.map(({ ID }) => ID), ...answerOf(decision) })
    else await decideBonus(rows[0]!.ID, decision.isAgreed, decision.remark)
    return '操作成功'
  },
}

/** Agreed ones for whoever pays them; their `Status` tells whether that is done. */
const toPayouts = (rows: readonly BonusRow[]) => rows.map(({ Status, ...row }) => ({ ...row, a_status: Status }))
export const listPayouts = async ({ search }: { search: string }) =>
  ({ rows: toPayouts(listOf(await api.awardpayaffirmlist<BonusRow[]>({ search }))) })
export const listPayoutReport = async () => toPayouts(listOf(await api.awardpayaffirmtable<BonusRow[]>()))

type Payout = Pick<BonusRow, 'ID' | 'AwardCount' | 'a_status'>
export const isToPay = ({ a_status }: Pick<Payout, 'a_status'>) => Number(a_status) === 1
export const payoutOf = (bonus: Pick<Payout, 'a_status'>) => (isToPay(bonus) ? '待发放' : '已发放')
/** Confirms that somebody has got the money. */
export const askPayout = (bonus: Payout, name = '') => askThen(
  { title: `奖金 ${bonus.AwardCount ?? '--'}元`, text: `确认要发放奖金给${name}吗？` },
  () => save(async () => {
    await api.awardpayaffirm({ id: bonus.ID })
    bonus.a_status = 2
  }),
)
