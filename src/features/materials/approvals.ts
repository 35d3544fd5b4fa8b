import { shallowReactive } from 'vue'
import { addOnce } from '@/common/addOnce'
import { listOf, rowsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { glance, quietly } from '@/common/request'
import { isOwn } from '@/features/account/userRecord'
import { isAgreed, isPending } from '@/features/approvalFlow/requestStatus'
import { openPage } from '@/kit/pages'
import { readApplication } from './applications'
import { leftOf, toTwoDecimals } from './price'
import {
  checkAsked, confirmAmount, isMaterialManager, personNamed, type MaterialLine, type MaterialRequest, type TrailNode,
} from './requests'
import { voucherFields, type VoucherForm } from './vouchers'

interface LineToDecide extends MaterialLine {
  materialtype?: Id
  /** How much of it is in store. */
  repertory?: Numeric
}

interface RequestToDecide extends MaterialRequest<LineToDecide> {
  type?: Numeric
}

/** What is asked for is delivered or bought for the site; all else is bought by the site itself. */
export const isApplication = (type: unknown) => Number(type) === 0
export const nameOfKind = (type: unknown) => (isApplication(type) ? '材料申请' : '现场采购')

export async function listApprovals({ tab: status }: { tab: number }) {
  const { rows, count } = rowsOf(await api.applyexaminelist<RequestToDecide[]>({ status }))
  return { rows: rows.map(request => ({ ...request, detail: request.detail?.map(line => shallowReactive(line)) })), count }
}

export const checkApplication = api.applycheck
/** It shows at once: whoever agrees before the list has come again agrees to what was changed. */
export async function changeNum(line: Pick<MaterialLine, 'id' | 'num'>, num: string) {
  await checkAsked(() => readApplication(line.id), line.num, '改为', num)
  await api.applysavenum({ id: line.id, num })
  line.num = num
}

type Trail = readonly TrailNode[] | null

/** Whoever looks after materials decides at any time about what others have asked for, and everybody once it is their turn. */
export function mayDecide({ status, detail }: { status?: Numeric; detail?: Trail }) {
  const [applicant, ...approvers] = detail ?? []
  const isAsked = !applicant || !isOwn(applicant)
  return isPending(isMaterialManager() && isAsked ? { status } : approvers.find(isOwn) ?? {})
}

export const hasAgreed = (detail?: Trail) => (detail ?? []).slice(1).some(node => isOwn(node) && isAgreed(node))

interface Supplied {
  status?: Numeric
  num?: Numeric
  use?: readonly { num?: Numeric }[] | null
  buyapply?: readonly { num?: Numeric }[] | null
}

/** How much of it is neither delivered nor being bought. Each delivery tells its amount to the hundredth. */
function missingOf({ num, use, buyapply }: Supplied) {
  const missing = leftOf(num, [...use ?? [], ...buyapply ?? []])
  return Math.abs(missing) > 0.005 * (use?.length ?? 0) ? missing : 0
}

/** Agreed to, but not all of it is delivered or being bought: the store held less, or the delivery failed after the agreement. */
export const isUnsupplied = (line: Supplied) => isMaterialManager() && isAgreed(line) && missingOf(line) > 0

/** Agreed to, but nothing has come of it yet. */
export const isUntouched = ({ use, buyapply, ...line }: Supplied) => isAgreed(line) && !use?.length && !buyapply?.length

/** "20", and once some of it has gone out "20，还缺17". */
export function wantedText(line: Supplied) {
  const missing = missingOf(line)
  return missing < Number(line.num) ? `${line.num}，还缺${Math.max(missing, 0)}` : line.num
}

/** A colleague may have supplied it meanwhile, and a whole lot is quickly ticked. */
export async function checkMissing(id: Id, num: Numeric, action: '发货' | '采购') {
  const line = await glance(() => readApplication(id))
  const missing = line && Math.max(missingOf(line), 0)
  const known = line ? `申请数量${line.num}，还缺${missing}` : '没有查到现在还缺多少，同事可能已经处理'
  if (missing === undefined || Number(num) > missing) await confirmAmount(known, action, num)
  return line
}

/** What the pages are told that provide for a material as they agree to it. */
type Wanted = Pick<LineToDecide, 'id' | 'typename' | 'materialtype'> & Supplied

export const openDelivery = ({ id, typename }: Wanted, proname?: string) =>
  openPage('/pages/material/arv/agreeArv', { id, proname, typename })
export const openPurchase = (line: Wanted, proname?: string) => {
  const { id, typename: materialtypename, materialtype } = line
  return openPage('/pages/material/arv/arvPurchase', { id, proname, materialtypename, materialtype, num: wantedText(line) })
}

/** What came in together and costs the same. */
export interface Lot {
  id: Id
  surplus: Numeric
  price: Numeric
}

export const listLots = async (id?: Id) => listOf(await api.applyrepertorylist<Lot[]>({ id }))

/** By lot, how much of it is typed, and whether that is taken. */
export type Taken = Record<Id, { num: Numeric; checked: boolean }>

const chosenOf = (taken: Taken, lots: readonly Lot[]) =>
  lots.flatMap(lot => (taken[lot.id]?.checked ? [{ ...lot, num: taken[lot.id]!.num }] : []))

/** What is left of it where somebody else has taken from the same lots. */
export const keepTaken = (taken: Taken, lots: readonly Lot[]): Taken => Object.fromEntries(chosenOf(taken, lots)
  .map(({ id, num, surplus }) => [id, { num: Number(num) > Number(surplus) ? surplus : num, checked: true }]))

/** A number that isn't typed yet is 0. */
const exactCostOf = (num: Numeric, price: Numeric) => (Number(num) || 0) * Number(price)
export const costOf = ({ id, surplus, price }: Lot, taken: Taken) => toTwoDecimals(exactCostOf(taken[id]?.num ?? surplus, price))

/** How much is taken of all lots together, and what that costs. */
export function sumUp(taken: Taken, lots: readonly Lot[]) {
  const chosen = chosenOf(taken, lots)
  return {
    num: toTwoDecimals(chosen.reduce((sum, { num }) => sum + (Number(num) || 0), 0)),
    total: toTwoDecimals(chosen.reduce((sum, { num, price }) => sum + exactCostOf(num, price), 0)),
  }
}

export interface StockForm {
  taken: Taken
  /** What somebody has typed in place of a reckoned total, in yuan. It counts no longer than that one does. */
  typed?: { total: Numeric; inPlaceOf: number }
  receiver: Id
  voucher: VoucherForm
}

export function totalOf({ taken, typed }: StockForm, lots: readonly Lot[]) {
  const { num, total } = sumUp(taken, lots)
  return typed?.inPlaceOf === total ? typed.total : num ? total : ''
}

/** Agrees to a material, unless somebody has, and hands it out. Where only the first succeeds, both are sent again. */
export const deliverFromStock = addOnce('库存发货', {
  toSend: (id: Id, form: StockForm, lots: readonly Lot[]) => {
    const chosen = chosenOf(form.taken, lots)
    return {
      id,
      receive_userid: form.receiver,
      num_total: sumUp(form.taken, lots).num,
      total: totalOf(form, lots),
      ...voucherFields(form.voucher),
      wid: chosen.map(lot => lot.id),
      num: chosen.map(({ num }) => num),
    }
  },
  send: async sent => {
    const { id, remark, num_total } = sent
    const application = await checkMissing(id, num_total, '发货')
    const agree = () => api.applycheck({ id, status: 1, remark })
    if (!application) await quietly(agree).catch(() => {})
    else if (isPending(application)) await agree()
    return api.applyaddgoods(sent)
  },
  list: async ({ id }) => (await readApplication(id)).use ?? [],
  asSent: async ({ num, username }) => ({ num_total: Number(num), receive_userid: await personNamed(username) }),
  open: (_, { id }) => openPage('/pages/material/arv/arvDetail', { id, type: 0 }),
})
