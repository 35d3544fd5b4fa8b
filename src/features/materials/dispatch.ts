import { listOf, rowsOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { addOnce } from '@/common/saving'
import { storedUser } from '@/features/account/userRecord'
import type { PriceForm } from './price'

/** Material that a site wants from the company, in the flow from before the store had a book. */
export interface Dispatch {
  ID: Id
  pname?: string
  mname?: string
  ApplyCount?: Id
  uname?: string
  ApplyTime?: string
  /** What is still to be sent. */
  num?: Id
  IsOutFinish?: Id
}

export const listDispatches = async () => rowsOf(await api.getmaterialdealapply<Dispatch[]>({ type: 0 }))

interface Sent {
  groupname?: string
  typename?: string
  OutCount?: Id
  Price?: Id
  Total?: Id
  uname?: string
  Status?: Id
}

export const listSent = async (id?: Id) => listOf(await api.getmaterialapplyone<Sent[]>({ id, type: 0 }))

export const sendDispatch = addOnce((applyid: Id | undefined, { num: outcount, price, total }: PriceForm) =>
  api.postaddmaterialdealout({ applyid, outcount, price, total }))

/** What is to be bought for a project, by whom, and who accepts it. */
export interface DispatchPurchase {
  ID: Id
  proname?: string
  /** The server writes it so. */
  tpyename?: string
  MaterialCount?: Id
  bname?: string
  rname?: string
  /** What is still to be ordered. */
  num?: Id
  IsReceiveFinish?: Id
}

export const listPurchases = async () => rowsOf(await api.getmateriallibbuy<DispatchPurchase[]>())
/** The server names whoever buys without a number. */
export const isBuyer = ({ bname }: DispatchPurchase) => bname === storedUser()?.Name
export const finishPurchase = (id: Id) => api.postmodifyapplytwo({ id, status: 1 })

export interface DispatchPurchaseForm {
  proid: Id
  materialid: Id
  materialcount: string
  buyuserid: Id
  receiveuserid: Id
}

export const addPurchase = addOnce((form: DispatchPurchaseForm) => api.pstaddpost(form))

export interface Order {
  mid: Id
  typename?: string
  Company?: string
  MaterialCount?: Id
  Price?: Id
  Total?: Id
  uname?: string
  BuyTime?: string
  Status?: Id
}

export const listOrders = async (id?: Id) => listOf(await api.getaddbuydetail<Order[]>({ id }))

/** The server reads `suppplyid` with three p. */
export const order = addOnce(({ id: applyid, suppplyid }: { id?: Id; suppplyid?: Id }, { num: materialcount, price, total }: PriceForm) =>
  api.postaddbuy({ applyid, suppplyid, materialcount, price, total }))

export const listVouchers = async (materialreceiveid: Id) =>
  listOf(await api.getseeimage<{ url: string }[]>({ materialreceiveid, objtype: 0 }))

export const voucherAddress = () => api.uploadvoucher()

export const acceptOrder = (applyid: Id | undefined, receivecount: string, xfileid: number[]) =>
  api.postReceiving({ applyid, xfileid, receivecount, objtype: 0 })
