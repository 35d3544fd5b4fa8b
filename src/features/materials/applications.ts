import { shallowReactive } from 'vue'
import { addOnce } from '@/common/addOnce'
import { listOf, recordOf, rowsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { glance } from '@/common/request'
import { storedUser } from '@/features/account/userRecord'
import { openPage } from '@/kit/pages'
import { leftOf } from './price'
import { confirmAmount, requestOnce, type LineRecord, type LineRequestKind, type MaterialRequest, type RequestHistory } from './requests'
import { captionedFields, voucherFields, type Voucher, type VoucherForm } from './vouchers'

const history: RequestHistory = {
  name: '材料申请',
  ask: async ({ status }) => rowsOf(await api.applymylist<MaterialRequest[]>({ status })),
  open: ({ id }) => openPage('/pages/material/apply/applyDetail', { id }),
}
export const application: LineRequestKind = { ...history, draft: 'material_application', send: requestOnce(history, api.applyadd) }

/** 1 from the store, 0 from the factory. */
export type DeliveryKind = 0 | 1

interface DeliveryRow extends Voucher {
  sid: Id
  num?: Numeric
  addtime?: string
  over?: Numeric
}

export interface Delivery extends DeliveryRow {
  kind: DeliveryKind
}

/** What went out of the store, with what it has cost. */
export interface StockDelivery extends Voucher {
  detail?: { num?: Numeric; price?: Numeric; total?: Numeric }[] | null
  num?: Numeric
  total?: Numeric
  username?: string
  addtime?: string
}

/** Who was told to buy it. */
interface DesignatedPurchase {
  num?: Numeric
  buyname?: string
  receivename?: string
  addtime?: string
}

interface ApplicationRecord extends LineRecord {
  materialtype?: Id
  repertory?: Numeric
  uses?: DeliveryRow[] | null
  apply?: DeliveryRow[] | null
  /** The deliveries from the store once more, for those who decide. */
  use?: StockDelivery[] | null
  buyapply?: DesignatedPurchase[] | null
}

export async function readApplication(id?: Id) {
  const record = recordOf(await api.applyinfo<ApplicationRecord>({ id }))
  const { uses, apply } = record
  const of = (kind: DeliveryKind, rows: DeliveryRow[] | null = []) => (rows ?? []).map((row): Delivery => ({ ...row, kind }))
  return shallowReactive({ ...record, deliveries: [...of(1, uses), ...of(0, apply)] })
}

/** What comes to the site for the user. */
export const listToReceive = async () => listOf(await api.applyreceiving<MaterialRequest[]>())

/** A delivery by its number and that of what was asked for. */
export interface DeliveryAddress {
  id: Id
  sid: Id
  type: DeliveryKind
}

export const closeReceiving = (address: DeliveryAddress) => api.applyreceivingover(address)

/** How much was received, or is left, with what proves it. */
interface AmountForm {
  num: string
  voucher: VoucherForm
}

export const signFor = addOnce('签收', {
  toSend: ({ id, sid, type }: DeliveryAddress, form: AmountForm, delivered?: Numeric) =>
    ({ id, sid, type, delivered, num: form.num, ...captionedFields(form.voucher) }),
  // Somebody may have signed for it already.
  send: async ({ delivered, ...sent }) => {
    const { id, sid, type, num } = sent
    const receipts = await glance(() => listReceipts({ id, sid, type }))
    const left = receipts && Math.max(leftOf(delivered, receipts), 0)
    const known = receipts ? `发货数量${delivered}，还有${left}未签收` : '没有查到签收记录，同事可能已经签收'
    if (left === undefined || Number(num) > left) await confirmAmount(known, '签收', num)
    return api.applyreceivingadd(sent)
  },
  list: ({ id, sid, type }) => listReceipts({ id, sid, type }),
  counts: ({ username }) => username === storedUser()?.Name,
  showsEnough: true,
  open: (_, { id, sid, type }) => openPage('/pages/material/apply/signList', { id, sid, type }),
})

export interface Receipt extends Voucher {
  id: Id
  username?: string
  num?: Numeric
  addtime?: string
}

export const listReceipts = async (address: object) => listOf(await api.applyharvest<Receipt[]>(address))

interface Surplus extends Voucher {
  status?: Numeric
  proname?: string
  materialtypename?: string
  num?: Numeric
  addtime?: string
}

/** What is left of what somebody has signed for. */
export const returnSurplus = addOnce('余料入库', {
  toSend: (id: Id, form: AmountForm) => ({ id, num: form.num, ...voucherFields(form.voucher) }),
  send: api.applyaddsurplus,
  list: sent => listSurplus(sent),
  open: (_, { id }) => openPage('/pages/material/apply/putStore', { id, status: 1 }),
})
export const listSurplus = async ({ id }: { id?: Id }) => rowsOf(await api.applydetailist<Surplus[]>({ id }))
