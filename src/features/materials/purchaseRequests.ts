import { shallowReactive } from 'vue'
import { addOnce } from '@/common/addOnce'
import { listOf, recordOf, rowsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { ownDraft } from '@/features/account/useDraft'
import { isAgreed } from '@/features/approvalFlow/requestStatus'
import { TransportError } from '@/kit/http'
import { openPage } from '@/kit/pages'
import { readApplication } from './applications'
import { checkMissing, hasAgreed } from './approvals'
import { priceFields, type PriceForm } from './price'
import {
  checkAsked, personNamed, requestOnce, type LineRequestKind, type MaterialRequest, type RequestHistory, type TrailNode,
} from './requests'
import type { Voucher } from './vouchers'

const history: RequestHistory = {
  name: '采购申请',
  ask: async ({ status }) => rowsOf(await api.buyapplymylist<MaterialRequest[]>({ status })),
  open: ({ id }) => openPage('/pages/material/purchase/arvDetail', { id }),
}
export const purchaseRequest: LineRequestKind = {
  ...history, purpose: '采购入库', draft: 'material_purchase_request', send: requestOnce(history, api.buyapplyadd),
}

/** What somebody wants to have in store: bought, or brought back from a site. */
export interface Arrival extends Voucher {
  id: Id
  type?: Numeric
  typename?: string
  username?: string
  addtime?: string
  proname?: string
  materialtypename?: string
  materialtype?: Id
  num?: Numeric
  status?: Numeric
  detail?: TrailNode[] | null
}

/** It is there already, and its photos prove it: nobody has to buy it. */
export const isThere = ({ type }: Arrival) => Number(type) === 2

/** The user has agreed to it, and got no further: the same form names the buyer after that. */
const withGap = (arrival: Arrival) =>
  ({ ...arrival, lacksBuyer: isAgreed(arrival) && Boolean(ownDraft<BuyerForm>(agreementDraft(arrival))?.isAgreed) })

export const listArrivals = async ({ tab: status }: { tab: number }) =>
  ({ rows: listOf(await api.buyapplyexaminelist<Arrival[]>({ status })).map(arrival => withGap({ status, ...arrival })) })
export const readArrival = async (id?: Id) => shallowReactive(withGap(recordOf(await api.buyapplyinfo<Arrival>({ id }))))
export const checkArrival = api.buyapplycheck
/** The form in which its buyer is named begins with it, perhaps before the list has come again. */
export async function changeArrival(arrival: Arrival, num: string) {
  await checkAsked(() => readArrival(arrival.id), arrival.num, '改为', num)
  await api.buyapplysavenum({ id: arrival.id, num })
  arrival.num = num
}

/** What the page is told on which somebody agrees to a purchase. */
export type MaterialToBuy = Pick<Arrival, 'id' | 'num' | 'materialtypename' | 'materialtype'>
export const openAgreement = ({ id, num, materialtypename, materialtype }: Arrival) =>
  openPage('/pages/material/purchase/agreeArv', { item: { id, num, materialtypename, materialtype } })

/** Once another amount is asked for, the form begins anew with that, however it is written. */
export const agreementDraft = ({ id, num }: MaterialToBuy) => `material_agreement_${id}_${Number(num)}`

/** Until all is bought, whoever has agreed may name another one: nothing tells whether there is one at all. */
export const mayNameBuyer = (arrival: Arrival) => !isThere(arrival) && isAgreed(arrival) && hasAgreed(arrival.detail)

/** Who is to buy a material, and what may be paid for it where. */
export interface BuyerForm {
  price: PriceForm
  buyer: Id
  /** On a site. */
  receiver: Id
  supplier: Id
  remark: string
  /** The agreement has arrived, but not who is to buy. Where its answer was lost, the lists tell. */
  isAgreed: boolean | 'perhaps'
}

const buyerFields = ({ price, buyer, supplier, remark }: BuyerForm) =>
  ({ ...priceFields(price), buy_userid: buyer, ...(supplier && { supplyid: supplier }), remark })

/** Where only the first succeeds, both are sent again. */
export async function agreeToPurchase({ id, num, materialtypename }: MaterialToBuy, form: BuyerForm) {
  await checkAsked(() => readArrival(id), num, '采购', form.price.num)
  await checkArrival({ id, status: 1, remark: form.remark }).catch(failure => {
    if (failure instanceof TransportError) form.isAgreed ||= 'perhaps'
    throw failure
  })
  try {
    return await api.buyapplysavebuy({ id, materialtypename, ...buyerFields(form) })
  } catch (failure) {
    form.isAgreed = true
    throw failure
  }
}

/** Has a material bought that a site has asked for. */
export const designatePurchase = addOnce('指定采购', {
  toSend: (aid: Id, form: BuyerForm) => ({ aid, ...buyerFields(form), receive_userid: form.receiver }),
  send: async sent => {
    await checkMissing(sent.aid, sent.num, '采购')
    return api.applyaddbuyapply(sent)
  },
  list: async ({ aid }) => (await readApplication(aid)).buyapply ?? [],
  asSent: async ({ buyname, receivename }) =>
    ({ buy_userid: await personNamed(buyname), receive_userid: await personNamed(receivename) }),
  showsEnough: true,
  open: (_, { aid: id }) => openPage('/pages/material/arv/arvDetail', { id, type: 0 }),
})
