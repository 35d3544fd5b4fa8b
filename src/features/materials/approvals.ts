import { listOf, rowsOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { addOnce } from '@/common/saving'
import { isOwn } from '@/features/account/userRecord'
import { openPage } from '@/kit/pages'
import { readApplication } from './applications'
import { leftOf, toCent } from './price'
import { isMaterialManager, type MaterialLine, type MaterialRequest, type TrailNode } from './requests'
import { voucherFields, type VoucherForm } from './vouchers'

interface LineToDecide extends MaterialLine {
  materialtype?: Id
  /** How much of it is in store. */
  repertory?: Id
}

interface RequestToDecide extends MaterialRequest<LineToDecide> {
  type?: Id
}

/** What is asked for is delivered or bought for the site; all else is bought by the site itself. */
export const isApplication = (type: unknown) => Number(type) === 0
export const nameOfKind = (type: unknown) => (isApplication(type) ? '材料申请' : '现场采购')

export const listApprovals = async ({ tab: status }: { tab: number }) =>
  rowsOf(await api.applyexaminelist<RequestToDecide[]>({ status }))

export const checkApplication = api.applycheck
export const changeNum = (id: Id, num: string) => api.applysavenum({ id, num })

type Trail = readonly TrailNode[] | null

/** Whoever looks after materials decides at any time about what others have asked for, and everybody once it is their turn. */
export function mayDecide({ status, detail }: { status?: Id; detail?: Trail }) {
  const [applicant, ...approvers] = detail ?? []
  const isAsked = !applicant || !isOwn(applicant)
  return Number(isMaterialManager() && isAsked ? status : approvers.find(isOwn)?.status) === 0
}

export const hasAgreed = (detail?: Trail) => (detail ?? []).slice(1).some(node => isOwn(node) && Number(node.status) === 1)

interface Supplied {
  status?: Id
  num?: Id
  use?: readonly { num?: Id }[] | null
  buyapply?: readonly { num?: Id }[] | null
}

/** How much of it is neither delivered nor being bought. */
const missingOf = ({ num, use, buyapply }: Supplied) => leftOf(num, [...use ?? [], ...buyapply ?? []])

/** Agreed to, but not all of it is delivered or being bought: the store held less, or the delivery failed after the agreement. */
export const isUnsupplied = (line: Supplied) => isMaterialManager() && Number(line.status) === 1 && missingOf(line) > 0

/** Agreed to, but nothing has come of it yet. */
export const isUntouched = ({ status, use, buyapply }: Supplied) => Number(status) === 1 && !use?.length && !buyapply?.length

/** "20", and once some of it has gone out "20，还缺17". */
export function wantedText(line: Supplied) {
  const missing = missingOf(line)
  return missing < Number(line.num) ? `${line.num}，还缺${Math.max(missing, 0)}` : line.num
}

/** What the pages are told that provide for a material as they agree to it. */
type Wanted = Pick<LineToDecide, 'id' | 'typename' | 'materialtype'> & Supplied

export const openDelivery = ({ id, typename, status, use }: Wanted, proname?: string) =>
  openPage('/pages/material/arv/agreeArv', { id, proname, typename, deliveries: Number(status) === 1 ? use?.length ?? 0 : undefined })
export const openPurchase = (line: Wanted, proname?: string) => {
  const { id, typename: materialtypename, materialtype } = line
  return openPage('/pages/material/arv/arvPurchase', { id, proname, materialtypename, materialtype, num: wantedText(line) })
}

/** What came in together and costs the same, with how much of it is taken. */
export interface Lot {
  id: Id
  surplus: Id
  price: Id
  checked?: boolean
}

export const listLots = async (id?: Id) => listOf(await api.applyrepertorylist<Lot[]>({ id }))

/** What was ticked before an interruption stays so, as far as that is still in store. */
export const keepTaken = (before: readonly Lot[], lots: readonly Lot[]) => lots.map(lot => {
  const taken = before.find(({ id, checked }) => checked && Number(id) === Number(lot.id))
  return taken ? { ...lot, checked: true, surplus: numOf(taken) > numOf(lot) ? lot.surplus : taken.surplus } : lot
})

/** A number that isn't typed yet is 0. */
const numOf = ({ surplus }: Lot) => Number(surplus) || 0
const exactCostOf = (lot: Lot) => numOf(lot) * Number(lot.price)
export const costOf = (lot: Lot) => toCent(exactCostOf(lot))

/** How much is taken of all lots together, and what that costs. */
export function sumUp(lots: readonly Lot[]) {
  const taken = lots.filter(({ checked }) => checked)
  return {
    num: toCent(taken.reduce((sum, lot) => sum + numOf(lot), 0)),
    total: toCent(taken.reduce((sum, lot) => sum + exactCostOf(lot), 0)),
  }
}

export interface StockForm {
  lots: Lot[]
  /** In yuan, as it was reckoned or typed. */
  total: Id
  receiver: Id
  voucher: VoucherForm
}

/** Agrees to a material, unless somebody has, and hands it out. Where only the first succeeds, both are sent again. */
export const deliverFromStock = addOnce(async (
  { id, deliveries }: { id?: Id; deliveries?: Id }, { lots, total, receiver, voucher }: StockForm,
) => {
  const taken = lots.filter(({ checked }) => checked)
  if (deliveries === undefined) await api.applycheck({ id, status: 1, remark: voucher.remark })
  return api.applyaddgoods({
    id,
    receive_userid: receiver,
    num_total: sumUp(lots).num,
    total,
    ...voucherFields(voucher),
    wid: taken.map(lot => lot.id),
    num: taken.map(({ surplus }) => surplus),
  })
}, async ({ id, deliveries = 0 }) => ((await readApplication(id)).use?.length ?? 0) > Number(deliveries))
