import { addOnce } from '@/common/addOnce'
import { listIn, listOf, recordOf, rowWith, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { toCents, today } from '@/common/format'
import { getImg } from '@/common/pictures'
import type { MediaItem } from '@/components/upload/mediaItem'
import { isOwn } from '@/features/account/userRecord'

/** Parts of a cent are a slip, and no list shows them. */
const toTheCent = <Entry extends { money: Numeric }>(entry: Entry) => ({ ...entry, money: toCents(Number(entry.money)) / 100 })

type Read = Record<string, string | undefined>

/** A bill for what has been settled. */
export interface Invoice {
  id: Id
  /** The settlement. */
  sid: Id
  code: string
  time: string
  money: Numeric
  remark: string
  xfileid?: Id
  /** Path of its photo. */
  img?: string
  userid?: Id
  username?: string
}

interface StoredInvoice extends Omit<Invoice, 'sid' | 'img'> {
  save_url?: string
}

export const listInvoices = async ({ sid }: { sid: Id }) => ({
  rows: listOf(await api.projectsettlementinvoicelist<StoredInvoice[]>({ sid }))
    .map(({ id, code, time, money, remark, xfileid, save_url: img, userid, username }) =>
      ({ id, sid, code: code ?? '', time: time?.slice(0, 10) ?? '', money, remark: remark ?? '', xfileid, img, userid, username })),
})
export const readInvoice = async (sid: Id, id: Id) => rowWith(id, (await listInvoices({ sid })).rows)
export const deleteInvoice = ({ id }: Invoice) => api.projectsettlementdelinvoice({ id })

export const photoAddress = api.workprocesslistUpload
/** What a photo tells of an invoice, where its amount may be printed as "￥1,280.50". */
export const readingOf = (content?: Read | null) =>
  content && { content, code: content.发票号码 ?? '', money: String(content.发票金额 ?? '').replace(/[^\d.-]/g, '') }
/** Read by the server, with the date. */
export async function readInvoicePhoto(id: Id) {
  const { date, data } = recordOf(await api.projectsettlementgetinvoiceimg<{ date?: string; data?: Read | null }>({ id }))
  return { time: date ?? '', ...readingOf(data) }
}

export interface InvoiceForm extends Pick<Invoice, 'sid' | 'code' | 'time' | 'money' | 'remark' | 'img'> {
  /** Of a stored one. */
  id?: Id
  photos: MediaItem[]
  /** All that the server has read from its photo. */
  content?: Read
}

export const beginInvoice = (sid: Id): InvoiceForm => ({ sid, code: '', time: today(), money: '', remark: '', content: {}, photos: [] })
export async function readInvoiceForm(settlement: Id, invoice: Id): Promise<InvoiceForm> {
  const { id, sid, code, time, money, remark, img, xfileid } = await readInvoice(settlement, invoice)
  return { id, sid, code, time, money, remark, img, photos: xfileid ? [{ id: xfileid, url: getImg(img ?? '') }] : [] }
}

const fieldsOf = ({ photos, ...invoice }: InvoiceForm) => toTheCent({ ...invoice, xfileid: photos[0]?.id ?? '' })
export const changeInvoice = (form: InvoiceForm) => api.projectsettlementmodifyinvoice(fieldsOf(form))
export const addInvoice = addOnce('发票', {
  toSend: fieldsOf,
  send: api.projectsettlementaddinvoice,
  list: listInvoices,
  counts: isOwn,
  change: ({ id }, sent) => api.projectsettlementmodifyinvoice({ ...sent, id }),
})

/** What has been received for what was settled. */
export interface Payment {
  id: Id
  money: Numeric
  remark: string
  payment_type: string
  time: string
  /** When it was due. */
  expire_time: string
  addtime?: string
  userid?: Id
  username?: string
}

/** With the types that the company has used so far. */
export async function readPayments(sid: Id) {
  const { items, payment_type } = recordOf(
    await api.v2projectsettlementreceivableList<{ items?: Payment[] | null; payment_type?: string[] | null }>({ sid }),
  )
  return { payments: items ?? [], types: listIn(payment_type) }
}
export async function readPaymentForm(sid: Id, payment: Id): Promise<PaymentForm> {
  const { id, money, remark, payment_type, time, expire_time } = rowWith(payment, (await readPayments(sid)).payments)
  return {
    id,
    money,
    remark: remark ?? '',
    payment_type: payment_type ?? '',
    time: time?.slice(0, 10) ?? today(),
    expire_time: expire_time?.slice(0, 10) ?? '',
  }
}
export const deletePayment = ({ id }: Payment) => api.projectsettlementdelreceivable({ id })

export type PaymentForm = Pick<Payment, 'id' | 'money' | 'remark' | 'payment_type' | 'time' | 'expire_time'>

/** Its `id` is that of the settlement. */
export const beginPayment = (id: Id): PaymentForm => ({ id, money: '', remark: '', payment_type: '', time: today(), expire_time: '' })

export const changePayment = (payment: PaymentForm) => api.v2projectsettlementsaveReceivable(toTheCent(payment))
export const addPayment = addOnce('回款', {
  toSend: (payment: PaymentForm) => toTheCent(payment),
  send: api.v2projectsettlementaddReceivable,
  list: async ({ id }) => (await readPayments(id)).payments,
  counts: isOwn,
  change: ({ id }, sent) => changePayment({ ...sent, id }),
})
