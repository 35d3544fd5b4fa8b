import { addOnce } from '@/common/addOnce'
import { listOf, rowsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { storedUser } from '@/features/account/userRecord'
import { openPage } from '@/kit/pages'
import type { PriceForm } from './price'
import { personNamed, projectNamed, typeNamed } from './requests'
import { listSuppliersOf } from './suppliers'

/** Material that a site wants from the company, in the flow from before the store had a book. */
export interface Dispatch {
  ID: Id
  pname?: string
  mname?: string
  ApplyCount?: Numeric
  uname?: string
  ApplyTime?: string
  /** What is still to be sent. */
  num?: Numeric
  IsOutFinish?: Numeric
}

export const listDispatches = async () => rowsOf(await api.getmaterialdealapply<Dispatch[]>({ type: 0 }))

interface Sent {
  groupname?: string
  typename?: string
  OutCount?: Numeric
  Price?: Numeric
  Total?: Numeric
  uname?: string
  /** 1: it has been received. */
  Status?: Numeric
}

export const listSent = async (id?: Id) => listOf(await api.getmaterialapplyone<Sent[]>({ id, type: 0 }))

export const sendDispatch = addOnce('调度发货', {
  toSend: (applyid: Id, { num: outcount, price, total }: PriceForm) => ({ applyid, outcount, price, total }),
  send: api.postaddmaterialdealout,
  // Nothing there tells who has sent it: a colleague may have sent as much.
  list: ({ applyid }) => listSent(applyid),
  said: '发货成功',
  open: (_, { applyid: id }) => openPage('/pages/material/identity/detail/detail', { id }),
})

/** What is to be bought for a project, by whom, and who accepts it. */
export interface DispatchPurchase {
  ID: Id
  proname?: string
  /** The server writes it so. */
  tpyename?: string
  MaterialCount?: Numeric
  bname?: string
  rname?: string
  /** What is still to be ordered. */
  num?: Numeric
  IsReceiveFinish?: Numeric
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

export const addPurchase = addOnce('材料采购申请', {
  toSend: (form: DispatchPurchaseForm) => ({ ...form }),
  send: api.pstaddpost,
  list: () => listPurchases(),
  asSent: async ({ proname, tpyename, bname, rname }) => ({
    proid: await projectNamed(proname),
    materialid: await typeNamed(tpyename),
    buyuserid: await personNamed(bname),
    receiveuserid: await personNamed(rname),
  }),
  open: ({ ID: id }) => openPage('/pages/material/identity/purchdetail/purchdetail', { id }),
})

export interface Order {
  mid: Id
  typename?: string
  Company?: string
  MaterialCount?: Numeric
  Price?: Numeric
  Total?: Numeric
  uname?: string
  BuyTime?: string
  Status?: Numeric
}

export const isAccepted = ({ Status }: Order) => Number(Status) !== 0

export const listOrders = async (id?: Id) => listOf(await api.getaddbuydetail<Order[]>({ id }))

/** The server reads `suppplyid` with three p. */
export const order = addOnce('材料订购', {
  toSend: ({ id: applyid, suppplyid }: { id: Id; suppplyid: Id }, { num: materialcount, price, total }: PriceForm) =>
    ({ applyid, suppplyid, materialcount, price, total }),
  send: api.postaddbuy,
  list: async ({ applyid }) => (await listOrders(applyid)).map(order => ({ ...order, id: order.mid })),
  asSent: async ({ Company }, { applyid }) =>
    ({ applyid, suppplyid: (await listSuppliersOf(applyid)).find(supplier => supplier.Company === Company)?.ID }),
  open: (_, { applyid: id }) => openPage('/pages/material/identity/purchdetail/purchdetail', { id }),
})

export const listVouchers = async (materialreceiveid: Id) =>
  listOf(await api.getseeimage<{ url: string }[]>({ materialreceiveid, objtype: 0 }))

export const voucherAddress = () => api.uploadvoucher()

export const acceptOrder = (applyid: Id | undefined, receivecount: string, xfileid: number[]) =>
  api.postReceiving({ applyid, xfileid, receivecount, objtype: 0 })
