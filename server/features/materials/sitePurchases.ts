import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { Status, statusOf } from '../approvalFlow/requests'
import { mustUse } from '../organisation/menu'
import {
  askFor, describeLine, describeRequest, hasStatusIn, isSelf, lineWith, showRequests, stepsFor, trailOf, type MaterialRequest,
} from './applications'
import { keepPurchase, purchaseIn, showPurchases, type Purchase } from './purchases'
import { typeNamed } from './stock'

/** What a site asks to buy by itself. It is used there, and never in store. */
export const sitePurchases: Feature = {
  seed(state, { housing, managerOnSite }) {
    const steps = stepsFor(state, managerOnSite, housing.id).map(step =>
      ({ ...step, decision: { isAgreed: true, reason: '就近买', at: state.ago(1) } }))
    const line = { id: state.newId(), typeId: typeNamed(state, '木方').id, num: 30, steps }
    state.add<MaterialRequest>(state.materialRequests, {
      applicantId: managerOnSite.id,
      projectId: housing.id,
      remark: '临边防护急用',
      askedAt: state.ago(2),
      lines: [line],
      isBoughtThere: true,
    })
    state.add<Purchase>(state.purchases, {
      buyerId: managerOnSite.id,
      forId: line.id,
      typeId: line.typeId,
      source: '工地对面木材店',
      supplier: '顺发木业',
      num: 12,
      price: 1900,
      total: 22800,
      remark: '收据已拍',
      photos: [],
      boughtAt: state.ago(0),
    })
  },

  operations: [
    post('apply/addbuy', call => {
      mustUse(call, 'xianchangcaigou')
      askFor(call, { isBoughtThere: true })
    }),

    get('apply/mylistbuy', call => showRequests(call.state, ownRequests(call), hasStatusIn(call.params))),

    get('apply/infobuy', call => {
      const { state } = call
      const { request, line } = ownLine(call, 'id')
      return {
        ...describeRequest(state, request),
        ...describeLine(state, line),
        detail: trailOf(state, request, line.steps),
        buy: showPurchases(state, line),
      }
    }),

    post('apply/over', call => {
      agreedLine(call, 'id').isBought = true
    }),

    post('apply/addfile', call => {
      const { state, person } = call
      const line = agreedLine(call, 'aid')
      if (line.isBought) throw new Refusal('该采购已完成')
      keepPurchase(state, { buyerId: person.id, forId: line.id, typeId: line.typeId, ...purchaseIn(call) })
    }),
  ],
}

const ownRequests = ({ state, person }: MemberCall) =>
  state.materialRequests.filter(({ applicantId, isBoughtThere }) => isBoughtThere && isSelf(state, person, applicantId))

function ownLine(call: MemberCall, field: string) {
  const found = lineWith(call.state, call.params.number(field))
  if (!ownRequests(call).includes(found.request)) throw new Refusal('您无权查看该申请')
  return found
}

function agreedLine(call: MemberCall, field: string) {
  const { line } = ownLine(call, field)
  if (statusOf(line) !== Status.agreed) throw new Refusal('该申请尚未同意')
  return line
}
