// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
import type { MemberCall } from '../../feature'
import { Params, type Fields } from '../../params'
import { currentPerson, userByPhone } from '../account/people'
import { decide, withdraw } from './decisions'
import { requestsOf } from './requests'

const { worker, manager, foreman } = accounts
const standIn = createStandIn()
beforeEach(() => standIn.reset())

/** A request whose form names its approvers in a row. */
const outings = requestsOf<{ place: string }>({
  name: '外出',
  count: 'outing_count',
  messages: { forApprover: 4, forApplicant: 5 },
  steps: ({ params }) => params.numbers('approvers').map(approverId => ({ name: '', approverId, copyIds: [] })),
  read: ({ params }) => ({ place: params.text('place') }),
  show: ({ facts }) => facts,
})

const personOf = ({ phone }: typeof worker) => currentPerson(standIn.state, userByPhone(standIn.state, phone)!)!

function as(account: typeof worker, fields: Fields = {}): MemberCall {
  const { state } = standIn
  const user = userByPhone(state, account.phone)!
  const session = { token: '', userId: user.id }
  return { state, user, session, person: personOf(account), params: new Params(fields), origin: '' }
}

const ask = (place: string, ...approvers: (typeof worker)[]) =>
  outings.ask(as(worker, { place, approvers: approvers.map(approver => personOf(approver).id) }))
const idOf = (place: string) => outings.all(standIn.state).find(({ facts }) => facts.place === place)!.recordId
const decideAs = (account: typeof worker, status: 1 | 2, ...places: string[]) =>
  decide(as(account, { status, list: places.map(place => ({ try_recordid: idOf(place) })) }))

/** What stands in the four tabs of an approver. */
const tabsOf = (account: typeof worker) => [0, 1, 2, 3].map(type => {
  const { data } = outings.listToDecide(as(account, { type }))
  return (data as { place: string }[]).map(({ place }) => place).join()
})
const waitingFor = async ({ phone }: typeof worker) =>
  (await standIn.as(phone).post<{ outing_count?: number }>('v5/approval/count')).data.outing_count

test('a request goes from one approver to the next, and is counted where it waits', async () => {
  ask('仓库', foreman, manager)
  expect([await waitingFor(foreman), await waitingFor(manager)]).toEqual([1, undefined])
  expect(() => decideAs(manager, 1, '仓库')).toThrow('该申请不由您审批')

  decideAs(foreman, 1, '仓库')
  expect([await waitingFor(foreman), await waitingFor(manager)]).toEqual([undefined, 1])
  expect([tabsOf(foreman), tabsOf(manager)]).toEqual([['', '仓库', '', ''], ['仓库', '', '', '']])
  expect(() => withdraw(as(worker, { try_recordid: idOf('仓库') }))).toThrow('该申请已审批')

  decideAs(manager, 2, '仓库')
  expect(outings.historyOfOwn(as(worker))).toMatchObject({ list: [{ place: '仓库', status: 2 }], page: { totalCount: 1 } })
  expect(() => decideAs(manager, 1, '仓库')).toThrow('该申请已审批完毕')
})

test('of several requests decided together none is, when one of them is not in turn', () => {
  ask('仓库', manager)
  ask('码头', foreman, manager)
  expect(() => decideAs(manager, 1, '仓库', '码头')).toThrow()
  expect(tabsOf(manager)).toEqual(['仓库', '', '', ''])
})

test('until somebody has decided, the applicant changes or withdraws a request, and nobody decides about what it was before', () => {
  ask('仓库', foreman)
  const { id, recordId } = outings.all(standIn.state)[0]!
  const change = { id, place: '码头', approvers: [personOf(manager).id] }
  expect(() => outings.ask(as(manager, change))).toThrow('只能操作自己的申请')
  outings.ask(as(worker, change))
  expect([tabsOf(foreman), tabsOf(manager)]).toEqual([['', '', '', ''], ['码头', '', '', '']])

  expect(() => decide(as(manager, { status: 1, list: [{ try_recordid: recordId }] }))).toThrow('该申请已被修改')

  withdraw(as(worker, { try_recordid: idOf('码头') }))
  expect(tabsOf(manager)).toEqual(['', '', '', '码头'])
})
