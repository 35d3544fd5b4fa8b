import { listOf, recordOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { addOnce } from '@/common/saving'

type Read = Record<string, string | undefined>

/** A bill for what has been settled. */
export interface Invoice {
  id?: Id
  /** The settlement. */
  sid: Id
  code: string
  time: string
  money: Id
  remark: string
  xfileid?: Id
  /** Path of its photo. */
  img?: string
  /** All that the server has read from it. */
  content?: Read
  userid?: Id
  username?: string
}

interface StoredInvoice extends Omit<Invoice, 'sid' | 'img' | 'content'> {
  save_url?: string
}

export const listInvoices = async ({ sid }: { sid: Id }) => ({
  rows: listOf(await api.projectsettlementinvoicelist<StoredInvoice[]>({ sid }))
    .map(({ id, code, time, money, remark, xfileid, save_url: img, userid, username }): Invoice =>
      ({ id, sid, code: code ?? '', time: time?.slice(0, 10) ?? '', money, remark: remark ?? '', xfileid, img, userid, username })),
})
export const deleteInvoice = ({ id }: Invoice) => api.projectsettlementdelinvoice({ id })

export const photoAddress = api.workprocesslistUpload
/** What the server has read from a photo. */
export async function readInvoicePhoto(id: Id) {
  const { date, data } = recordOf(await api.projectsettlementgetinvoiceimg<{ date?: string; data?: Read | null }>({ id }))
  return { time: date ?? '', ...(data && { content: data, code: data.发票号码 ?? '', money: data.发票金额 ?? '' }) }
}

const addInvoice = addOnce(
  (invoice: Invoice) => api.projectsettlementaddinvoice(invoice),
  async ({ sid, ...invoice }) => (await listInvoices({ sid })).rows.some(({ code, time, money, remark }) =>
    code === invoice.code && time === invoice.time && Number(money) === Number(invoice.money) && remark === invoice.remark),
)
const changeInvoice = ({ id, sid, money, time, xfileid, code, remark, img, content }: Invoice) =>
  api.projectsettlementmodifyinvoice({ id, sid, money, time, xfileid, code, remark, img, content })
export const saveInvoice = (invoice: Invoice) => (invoice.id ? changeInvoice : addInvoice)(invoice)

/** What has been received for what was settled. */
export interface Payment {
  id: Id
  money: Id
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
  return { payments: items ?? [], types: payment_type ?? [] }
}
export const deletePayment = ({ id }: Payment) => api.projectsettlementdelreceivable({ id })

export type PaymentForm = Pick<Payment, 'id' | 'money' | 'remark' | 'payment_type' | 'time' | 'expire_time'>

/** Its `id` is that of the settlement. */
export const addPayment = addOnce(
  (payment: PaymentForm) => api.v2projectsettlementaddReceivable(payment),
  async ({ id, ...payment }) => (await readPayments(id)).payments.some(({ money, time, payment_type, remark }) =>
    Number(money) === Number(payment.money) && time.startsWith(payment.time) && payment_type === payment.payment_type
    && (remark ?? '') === payment.remark),
)
export const savePayment = (payment: PaymentForm) => api.v2projectsettlementsaveReceivable(payment)
