import { listOf, rowsOf } from '@/common/answers'
import { api } from '@/common/api'
import { addOnce } from '@/common/saving'
import { storedUser } from '@/features/account/userRecord'
import { openPage } from '@/kit/pages'
import { readApplication } from './applications'
import { toCent } from './price'
import { isMaterialManager, type Id, type MaterialLine, type MaterialRequest, type TrailNode } from './requests'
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

/** Whoever looks after materials decides at any time, others once it is their turn. */
export function mayDecide({ status, detail }: { status?: Id; detail?: readonly TrailNode[] | null }) {
  const own = detail?.find(({ userid }) => Number(userid) === Number(storedUser()?.ID))
  return Number(isMaterialManager() ? status : own?.status) === 0
}

/** What the pages are told that provide for a material as they agree to it. */
type Wanted = Pick<LineToDecide, 'id' | 'typename' | 'materialtype'>

export const openDelivery = ({ id, typename }: Wanted, proname?: string) =>
  openPage('/pages/material/arv/agreeArv', { id, proname, typename })
export const openPurchase = ({ id, typename: materialtypename, materialtype }: Wanted, proname?: string) =>
  openPage('/pages/material/arv/arvPurchase', { id, proname, materialtypename, materialtype })

/** What came in together and costs the same, with how much of it is taken. */
export interface Lot {
  id: Id
  surplus: Id
  price: Id
  checked?: boolean
}

export const listLots = async (id?: Id) => listOf(await api.applyrepertorylist<Lot[]>({ id }))

export const costOf = ({ surplus, price }: Lot) => toCent(Number(surplus) * Number(price))

/** How much is taken of all lots together, and what that costs. */
export function sumUp(lots: readonly Lot[]) {
  const taken = lots.filter(({ checked }) => checked)
  return {
    num: toCent(taken.reduce((sum, { surplus }) => sum + Number(surplus), 0)),
    total: toCent(taken.reduce((sum, { surplus, price }) => sum + Number(surplus) * Number(price), 0)),
  }
}

export interface StockForm {
  lots: Lot[]
  /** In yuan, as it was reckoned or typed. */
  total: Id
  receiver: Id
  voucher: VoucherForm
}

/** Agrees to a material and hands it out. Where only the first succeeds, both are sent again. */
export const deliverFromStock = addOnce(async (id: Id | undefined, { lots, total, receiver, voucher }: StockForm) => {
  const taken = lots.filter(({ checked }) => checked)
  await api.applycheck({ id, status: 1, remark: voucher.remark })
  return api.applyaddgoods({
    id,
    receive_userid: receiver,
    num_total: sumUp(lots).num,
    total,
    ...voucherFields(voucher),
    wid: taken.map(lot => lot.id),
    num: taken.map(({ surplus }) => surplus),
  })
}, async id => {
  const { use } = await readApplication(id)
  return use?.length ? use : undefined
})
