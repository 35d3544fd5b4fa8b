import { expect, it } from 'vitest'
import { storage } from '@/kit/storage'
import { costOf, isUnsupplied, keepTaken, mayDecide, sumUp, totalOf, type StockForm } from './approvals'
import { isMaterialManager, trailRows } from './requests'
import { beginVoucher, captionedFields } from './vouchers'

const signInAs = (TypeID?: number | string) => storage.set('info', { ID: 7, TypeID })

it.each([['1', true], [14, true], ['14', true], [2, false], [13, false], ['', false]])('with the role %j: %s', (role, isManager) => {
  signInAs(role)
  expect(isMaterialManager()).toBe(isManager)
})

it('names whoever has asked, and says what each approver has decided', () => {
  signInAs()
  const node = { username: '周敏', position: '项目经理' }
  const rows = trailRows([{ ...node, userid: '7' }, { ...node, status: '0' }, { ...node, status: 1 }, { ...node, status: 5 }])
  expect(rows.map(({ title, status }) => `${title}${status?.text ?? ''}`))
    .toEqual(['我（申请人）', '周敏（项目经理）待审批', '周敏（项目经理）已同意', '周敏（项目经理）已拒绝'])
})

it('sends each photo with its own caption, and none for one that failed', () => {
  const photos = [{ url: 'a', id: 3 }, { url: 'b', remark: '没传上' }, { url: 'c', id: 5, remark: '车牌' }]
  expect(captionedFields({ remark: '', photos })).toMatchObject({ xfileid: [3, 5], contents: ['', '车牌'] })
})

it('lets whoever looks after materials decide while nobody has, others when it is their turn, and for themselves only then', () => {
  const detail = [{ userid: 3, status: 1 }, { userid: '7', status: '0' }]
  const decides = (role: number, status: number, trail = detail) => {
    signInAs(role)
    return mayDecide({ status, detail: trail })
  }
  expect([decides(14, 0, []), decides(14, 1), decides(9, 0), decides(9, 0, [])]).toEqual([true, false, true, false])
  const own = { userid: 7, status: 1 }
  expect([decides(14, 0, [own]), decides(14, 0, [own, ...detail.slice(1)])]).toEqual([false, true])
})

it('adds up what is taken of each lot, to the cent', () => {
  const lots = [{ id: 1, surplus: 5, price: 3 }, { id: 2, surplus: 2, price: '3' }, { id: 3, surplus: 9, price: 9 }]
  const taken = { 1: { num: '1.005', checked: true }, 2: { num: 2, checked: true }, 3: { num: 8, checked: false } }
  expect(sumUp(taken, lots)).toEqual({ num: 3, total: 9.02 })
  expect(lots.map(lot => costOf(lot, taken))).toEqual([3.01, 6, 72])
})

it('takes a typed total for that of the same lots alone', () => {
  const lots = [{ id: 1, surplus: 5, price: 3 }]
  const total = (num: string, typed?: StockForm['typed']) =>
    totalOf({ taken: { 1: { num, checked: true } }, typed, receiver: '', voucher: beginVoucher() }, lots)
  const typed = { total: '5', inPlaceOf: 6 }
  expect([total('2'), total('2', typed), total('3', typed), total('')]).toEqual([6, '5', 9, ''])
})

it('takes no more of a lot than somebody else has left of it', () => {
  const lot = (id: number, surplus: number) => ({ id, surplus, price: 1 })
  const take = (num: number | string, checked = true) => ({ num, checked })
  expect(keepTaken({ 1: take('2'), 2: take(9), 3: take(4), 4: take(1, false) }, [lot(1, 5), lot(2, 6), lot(4, 7)]))
    .toEqual({ 1: take('2'), 2: take(6) })
})

it.each([
  [1, [], [], true], [1, [{ num: '2.5' }, { num: 3 }], null, true], [1, [{ num: 2.4 }, { num: 2.3 }, { num: 1.3 }], [], false],
  [1, [{ num: 1 }], [{ num: 4 }], true], [1, [{ num: 1 }], [{ num: '5' }], false], [0, [], [], false],
])('with status %j, purchases %j and deliveries %j something is still to be supplied: %s', (status, buyapply, use, isMissing) => {
  signInAs(14)
  expect(isUnsupplied({ status, num: '6', buyapply, use })).toBe(isMissing)
})

it('misses no gram of what a delivery tells to the hundredth, but all of what has never gone out', () => {
  signInAs(14)
  const isMissing = (num: number, use: { num: number }[]) => isUnsupplied({ status: 1, num, use })
  expect([isMissing(3.333, [{ num: 3.33 }]), isMissing(3.333, [{ num: 3.32 }]), isMissing(0.004, [])]).toEqual([false, true, true])
})
