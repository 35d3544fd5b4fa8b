import { addOnce } from '@/common/addOnce'
import { recordOf, rowsOf, type Id, type Named, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { toNumber } from '@/common/format'
import { openPage } from '@/kit/pages'
import { beginPrice, leftOf, priceFields, type PriceForm } from './price'
import { typeNamed } from './requests'
import { noSupplier, supplierFields } from './suppliers'
import { beginVoucher, captionedFields, voucherFields, type Voucher, type VoucherForm } from './vouchers'

/** What somebody has bought: where, from whom, how much of it and for how much. */
export interface PurchaseForm {
  source: string
  supplier: Named
  price: PriceForm
  voucher: VoucherForm
}

export const beginPurchase = (num?: Numeric): PurchaseForm =>
  ({ source: '', supplier: noSupplier(), price: beginPrice(num), voucher: beginVoucher() })

export const boughtFields = ({ source, supplier, price }: PurchaseForm) => ({ source, ...supplierFields(supplier), ...priceFields(price) })

export interface Purchase extends Voucher {
  source?: string
  support_name?: string
  num?: Numeric
  price?: Numeric
  total?: Numeric
  addtime?: string
}

/** "￥12.5"; nothing where there is no amount. */
export const yuan = (amount?: Numeric | null) => (amount || amount === 0 ? `￥${amount}` : '')

/** What a buyer is to buy, and what may be paid for it where. */
export interface PurchaseTask {
  id: Id
  typename?: string
  time?: string
  materialtypename?: string
  num?: Numeric
  company?: string
  price?: Numeric
  total?: Numeric
  remark?: string
  status?: Numeric
}

/** What somebody has recommended to pay. A price of 0 is none. */
export const hintOf = (price?: Numeric) => (toNumber(price) ? yuan(price) : '')

export const listTasks = async ({ tab: status }: { tab: number }) => rowsOf(await api.buyapplybuylist<PurchaseTask[]>({ status }))
interface TaskRecord extends PurchaseTask {
  buy?: Purchase[] | null
}

export const readTask = async (id?: Id) => recordOf(await api.buyapplybuy<TaskRecord>({ id }))
export const closeTask = (id: Id) => api.buyapplyover({ id })

export const isClosed = ({ status }: PurchaseTask) => Number(status) === 3

/** Whoever says that all is bought may mean that he has bought some of it. */
export function closingQuestion(task?: Pick<TaskRecord, 'num' | 'buy'>) {
  if (!task) return { text: '没有查到还缺多少，完成后不能再记录采购。确认采购完成吗？', isGrave: true }
  const missing = leftOf(task.num, task.buy)
  return missing > 0
    ? { text: `还缺${missing}，完成后不能再记录采购。确认采购完成吗？`, isGrave: true }
    : { text: '确认采购完成吗？' }
}

/** What the form of a purchase is told of its task. */
export type TaskToBuy = Pick<PurchaseTask, 'id' | 'materialtypename' | 'num'>

/** The form begins with what is still missing. */
export const openPurchaseForm = (id: Id, { materialtypename, num, buy }: TaskRecord) =>
  openPage('/pages/material/purchase/purchaseAdd', { item: { id, materialtypename, num: Math.max(leftOf(num, buy), 0) || '' } })

export const buyForTask = addOnce('采购记录', {
  toSend: ({ id: aid, materialtypename: typename }: TaskToBuy, form: PurchaseForm) =>
    ({ typename, aid, ...boughtFields(form), ...voucherFields(form.voucher) }),
  send: api.buyapplyaddbuy,
  list: async ({ aid }) => (await readTask(aid)).buy ?? [],
  showsEnough: true,
  open: (_, { aid: id }) => openPage('/pages/material/purchase/purchaseDetail', { id }),
})

interface StoredPurchase extends Purchase {
  typename?: string
  materialtypename?: string
}

/** What was bought without anybody having asked for it. */
export const putIntoStore = addOnce('材料入库', {
  toSend: (typeid: Id, form: PurchaseForm) => ({ typeid, ...boughtFields(form), ...captionedFields(form.voucher) }),
  send: api.buyapplyaddrepertory,
  list: () => listPutIntoStore(),
  asSent: async ({ materialtypename }) => ({ typeid: await typeNamed(materialtypename) }),
  showsEnough: true,
  open: () => openPage('/pages/material/putinStore/putinStore', { status: 1 }),
})
export const listPutIntoStore = async () => rowsOf(await api.buyapplylistrepertory<StoredPurchase[]>())
