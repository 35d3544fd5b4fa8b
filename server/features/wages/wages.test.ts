// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
import { one, type State } from '../../state'
import { userByPhone, type User } from '../account/people'
import { leave } from '../leave/leaves'
import { correction } from '../signIn/corrections'
import { dayOf } from '../signIn/shifts'
import { pay } from './pay'

const { administrator, manager, financier, foreman, worker, guest, newcomer } = accounts
const [done, refused] = [1000, 1001]

const takeOff = (state: State, applicantId: number, from: string, to: string, days: number, typeId = 81) => leave.keep(
  state,
  { applicantId, askedAt: '', flowId: 0, steps: [] },
  { typeId, from, to, days, hours: days * 9, shown: { day: 0, hour: 0 }, reason: '' },
)

test('wages are open to whoever manages them, and else only to the person themselves', async () => {
  const standIn = createStandIn()
  const { state } = standIn
  const idOf = ({ phone }: { phone: string }) => userByPhone(state, phone)!.id
  const bonus = state.requests.find(({ kind }) => kind.name === '奖金')!
  const pay = state.requests.find(({ kind }) => kind.name === '工资')!
  const own = { userid: idOf(worker) }
  const others = { userid: idOf(foreman) }
  const asked = async ({ phone }: { phone: string }, path: string, params = {}) => (await standIn.as(phone).get(path, params)).status

  expect(await asked(worker, 'salary/userone', own)).toBe(done)
  expect(await standIn.as(worker.phone).get('salary/payuserlist')).toMatchObject({ data: [{ username: worker.name }] })
  expect(await standIn.as(guest.phone).get('salary/payuserlist')).toMatchObject({ data: [] })
  for (const [path, params] of [
    ['salary/userone', others],
    ['salary/one', own],
    ['salary/adjustlist', own],
    ['salary/adjustone', { id: pay.id, ...own }],
    ['salary/getsalaryuserlist', {}],
    ['salary/payone', { id: state.payrolls[0]!.id, type: 0 }],
    ['awardpay/one', { id: bonus.id }],
    ['awardpay/affirmlist', {}],
  ] as const) {
    expect(await asked(worker, path, params), path).toBe(refused)
    expect(await asked(financier, path, params), path).toBe(done)
  }
})

test('a pay changes once its approver agrees, from its own date on, and no day is paid twice', async () => {
  const standIn = createStandIn({ now: () => new Date('2026-12-16T10:00:00+08:00') })
  const { state } = standIn
  const [userid, approveruserid] = [worker, administrator].map(({ phone }) => userByPhone(state, phone)!.id)
  const adjust = { userid, approveruserid, time: '2026-12-15', type: 1, salary: 410.35, adjusttype: 1 }
  expect(await standIn.as(worker.phone).post('salary/addadjust', adjust)).toMatchObject({ status: refused })
  expect(await standIn.as(manager.phone).post('salary/addadjust', adjust)).toMatchObject({ status: done })
  expect(await standIn.as(manager.phone).post('salary/addadjust', adjust)).toMatchObject({ status: refused })

  const { recordId } = state.requests.at(-1)!
  const decide = ({ phone }: { phone: string }) => standIn.as(phone).post('salary/examinecheck', { said: recordId, status: 1, remark: '' })
  expect(await decide(manager)).toMatchObject({ status: refused })
  expect(await decide(administrator)).toMatchObject({ status: done })

  const run = { type: 1, userid: [userid], endtime: '2026-12-15' }
  expect(await standIn.as(financier.phone).post('salary/addpay', run)).toMatchObject({ status: done })
  // The run before has ended on the 13th, a Sunday.
  expect(state.payrolls.at(-1)!.slips).toMatchObject([{ from: '2026-12-14', workedDays: 2, total: 400 + 410.35 }])
  expect(await standIn.as(financier.phone).post('salary/addpay', run)).toMatchObject({ status: refused })
  const both = { ...run, userid: [userid, userByPhone(state, foreman.phone)!.id] }
  expect(await standIn.as(financier.phone).post('salary/addpay', both)).toMatchObject({ status: done })
  expect(state.payrolls.at(-1)!.slips).toHaveLength(1)
})

test('whoever is at work while the payroll is made is paid for that day by the next one', async () => {
  let now = new Date('2026-12-18T16:00:00+08:00')
  const standIn = createStandIn({ now: () => now })
  const { state } = standIn
  const { id: userid, personId } = userByPhone(state, worker.phone)!
  const shift = state.signIns.filter(signIn => signIn.personId === personId).at(-1)!
  const { end } = shift
  const run = async (endtime: string) => {
    expect(await standIn.as(financier.phone).post('salary/addpay', { type: 1, userid: [userid], endtime })).toMatchObject({ status: done })
    return state.payrolls.at(-1)!.slips[0]!
  }

  shift.startedAt = '2026-12-18 07:05:00'
  delete shift.end
  expect((await run('2026-12-18')).workedDays).toBe(1)
  shift.end = { ...end!, at: '2026-12-18 17:35:00' }
  now = new Date('2026-12-19T09:00:00+08:00')
  expect(await run('2026-12-19')).toMatchObject({ from: '2026-12-18', workedDays: 1, total: 400 })
})

test('what a manager has settled about a shift decides what is paid for it, also after the payroll', async () => {
  const standIn = createStandIn({ now: () => new Date('2026-12-16T10:00:00+08:00') })
  const { state } = standIn
  const { id } = userByPhone(state, guest.phone)!
  const shifts = state.signIns.filter(({ leaderPersonId, end }) => leaderPersonId && end).slice(-3)
  state.payrolls = []
  state.signIns = shifts
  const [shortened, absent, rejected] = shifts
  shortened!.review = { isOnDuty: true, hours: 2.5, remark: '', reviewer: manager.name }
  absent!.review = { isOnDuty: false, hours: 0, remark: '没有到岗', reviewer: manager.name }
  rejected!.check = { isAgreed: false, remark: '没有到岗', checkerName: manager.name }

  const run = () => standIn.as(financier.phone).post('salary/addpay', { type: 2, userid: [id], endtime: '2026-12-15' })
  await run()
  expect(state.payrolls).toMatchObject([{ slips: [{ workedHours: 2.5, dueDays: 13 }] }])
  const { data } = await standIn.as(financier.phone).get('salary/payone', { id: state.payrolls[0]!.id, type: 2 })
  expect(data).toMatchObject([{ MonthWorkDays: 13 * 9, WorkTimeCount: 2.5 }])
  shortened!.review.hours = 6
  await run()
  expect(state.payrolls.at(-1)).toMatchObject({ slips: [{ from: dayOf(shortened!), workedHours: 3.5, total: 3.5 * 42.5 }] })
})

test('a day put right after its payroll comes with the next one, and whoever has left is paid to the end', async () => {
  let now = new Date('2026-12-16T18:00:00+08:00')
  const standIn = createStandIn({ now: () => now })
  const { state } = standIn
  const { id: userid } = userByPhone(state, worker.phone)!
  const office = standIn.as(financier.phone)
  const run = async (endtime: string) => {
    const { status } = await office.post('salary/addpay', { type: 1, userid: [userid], endtime })
    return status === done && state.payrolls.at(-1)!.slips[0]
  }
  const workerId = state.signIns.find(({ workRemark }) => workRemark === '钢筋绑扎')!.personId
  const approverId = userByPhone(state, foreman.phone)!.personId!
  const grantDay = async (day: string) => {
    const { recordId } = correction.keep(
      state,
      { applicantId: workerId, askedAt: '', flowId: 0, steps: [{ name: '', approverId, copyIds: [] }] },
      { workerId, type: 0, from: `${day} 07:00:00`, to: `${day} 17:30:00`, reason: '手机没电', contentIds: [] },
    )
    const decision = { list: [{ try_recordid: recordId }], status: 1 }
    expect(await standIn.as(foreman.phone).post('v5/org-try-record/status', decision)).toMatchObject({ status: done })
  }

  const earlier = state.signIns.find(({ personId }) => personId === workerId)!
  const begin = (startedAt: string) => state.signIns.push({ ...earlier, id: state.newId(), startedAt, end: undefined })
  // He forgot to sign out on the 11th, and the run before went up to the 13th.
  begin('2026-12-11 13:05:00')
  await grantDay('2026-12-11')
  expect(await run('2026-12-15')).toMatchObject({ from: '2026-12-11', workedDays: 3, total: 3 * 400 })
  expect(await run('2026-12-15')).toBe(false)

  // Whoever is let go at work can't sign out.
  begin('2026-12-16 07:05:00')
  expect(await standIn.as(administrator.phone).post('user/modifyleave', { id: userid })).toMatchObject({ status: done })
  now = new Date('2026-12-20T10:00:00+08:00')
  const listed = async () => (await office.get('salary/salarytypeuserlist', { type: 1 })).data
  expect(await listed()).toContainEqual({ ID: userid, username: `${worker.name}（已离职）` })
  expect(await run('2026-12-19')).toMatchObject({ workedDays: 1, total: 400 })
  expect(await listed()).not.toContainEqual(expect.objectContaining({ ID: userid }))
})

test('whoever is paid by the day loses half a day\'s pay by half a day off, also as a part of a longer leave', async () => {
  const standIn = createStandIn({ now: () => new Date('2026-12-16T18:00:00+08:00') })
  const { state } = standIn
  const { id: userid, personId } = userByPhone(state, worker.phone)!
  const run = async () => {
    await standIn.as(financier.phone).post('salary/addpay', { type: 1, userid: [userid], endtime: '2026-12-15' })
    return state.payrolls.at(-1)!.slips[0]
  }
  state.signIns = state.signIns.filter(shift => dayOf(shift) !== '2026-12-14')
  takeOff(state, personId!, '2026-12-14 07:00', '2026-12-15 11:30', 1.5)
  expect(await run()).toMatchObject({ casualLeave: 1.5, workedDays: 0.5, total: 200 })
  // Granted only after the payroll.
  takeOff(state, personId!, '2026-12-10 13:00', '2026-12-10 17:30', 0.5)
  expect(await run()).toMatchObject({ casualLeave: 0.5, workedDays: -0.5, total: -200 })
  takeOff(state, personId!, '2026-12-09 13:00', '2026-12-09 17:30', 0.5, 82)
  expect(await run()).toMatchObject({ sickLeave: 0.5, workedDays: -0.5, total: -200 })
})

test('whoever is taken on between two payrolls is paid from the first day, also by a later one', async () => {
  let now = new Date('2026-12-28T06:00:00')
  const standIn = createStandIn({ now: () => now })
  const { state } = standIn
  const { id: userid, personId } = userByPhone(state, newcomer.phone)!
  standIn.decideEntry(newcomer.phone, true)
  const ended = state.signIns.find(({ end }) => end)!
  for (const day of ['2026-12-28', '2026-12-31', '2027-01-04']) {
    state.signIns.push({ ...ended, id: state.newId(), personId: personId!, startedAt: `${day} 07:00:00` })
  }
  now = new Date('2027-02-26T09:00:00')
  await standIn.as(financier.phone).post('salary/addpay', { type: 1, userid: [userid], endtime: '2027-02-25' })
  expect(state.payrolls.at(-1)!.slips).toMatchObject([{ from: '2026-12-28', workedDays: 3, total: 3 * 360 }])
})

test('whoever signs a contract at another gate is paid by that one, though their pay was raised before', async () => {
  const standIn = createStandIn({ now: () => new Date('2026-12-16T18:00:00+08:00') })
  const { state } = standIn
  const { id: userid, personId } = userByPhone(state, worker.phone)!
  const entry = state.siteEntries.find(({ facts }) => facts.wage)!
  state.siteEntries.push({
    ...entry, personId: personId!, pending: 0, registeredAt: '2026-12-15 06:30:00', facts: { ...entry.facts, wage: '500' },
  })
  state.payrolls = []
  await standIn.as(financier.phone).post('salary/addpay', { type: 1, userid: [userid], endtime: '2026-12-15' })
  const [slip] = state.payrolls.at(-1)!.slips
  expect(slip!.total).toBe(400 * (slip!.workedDays - 1) + 500)
})

test('people of the office are paid though they signed in only once, and nobody who stays away from the site', async () => {
  const standIn = createStandIn({ now: () => new Date('2026-12-31T18:00:00') })
  const { state } = standIn
  const ended = state.signIns.find(({ end }) => end)!
  const [office, both, site] = [financier, manager, foreman].map(({ phone }) => userByPhone(state, phone)!) as [User, User, User]
  state.payrolls = []
  state.signIns = [office, both, site].map(({ personId }) =>
    ({ ...ended, id: state.newId(), personId: personId!, startedAt: '2026-11-16 08:30:00' }))
  for (const { facts } of pay.all(state)) if (facts.identityId === one(state.persons, site.personId!).identityId) facts.type = 0
  const run = async (type: number, { id }: User, endtime: string) => {
    await standIn.as(financier.phone).post('salary/addpay', { type, userid: [id], endtime })
    return state.payrolls.at(-1)!.slips[0]
  }
  expect(await run(3, office, '2026-12-30')).toMatchObject({ dueDays: 22, absentDays: 0, total: 17791.3 })
  expect(await run(3, office, '2026-12-31')).toMatchObject({ dueDays: 1, total: 808.7 })
  takeOff(state, both.personId!, '2026-12-14 08:30', '2026-12-15 12:00', 1.5)
  expect(await run(0, both, '2026-12-31'))
    .toMatchObject({ dueDays: 23, absentDays: 0, casualLeave: 1.5, allowanceDay: 660, total: 18286.09 })
  expect(await run(0, site, '2026-12-31')).toMatchObject({ dueDays: 26, absentDays: 26, total: 0 })
})

test('nobody is paid for the weeks between leaving and coming back', async () => {
  let now = new Date('2026-12-04T18:00:00')
  const standIn = createStandIn({ now: () => now })
  const { id: userid } = userByPhone(standIn.state, financier.phone)!
  const office = standIn.as(administrator.phone)
  await office.post('user/modifyleave', { id: userid })
  now = new Date('2026-12-21T08:00:00')
  await office.post('user/savestatus', { userid })
  now = new Date('2026-12-31T18:00:00')
  await standIn.as(financier.phone).post('salary/addpay', { type: 3, userid: [userid], endtime: '2026-12-31' })
  expect(standIn.state.payrolls.at(-1)!.slips).toMatchObject([{ dueDays: 4 + 9, total: Math.round(18600 * 13 / 23 * 100) / 100 }])
})
