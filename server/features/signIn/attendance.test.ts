// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
import { leave } from '../leave/leaves'
import { correction } from './corrections'

const afternoon = new Date(2025, 2, 12, 16, 30)
let now = afternoon
const standIn = createStandIn({ now: () => now })
beforeEach(() => {
  now = afternoon
  standIn.reset()
})

interface SignState {
  signed: number
  data: { ID: number }
}

type Caller = ReturnType<typeof standIn.as>
const signState = async (caller: Caller, at = {}) => (await caller.get<SignState>('v5/signed/checksigned', at)).data

test('signs nobody in by itself who looks into the app on site outside of their working hours', async () => {
  const worker = standIn.as(accounts.worker.phone)
  const { position } = standIn.state.projects[0]!
  const { id, personId } = standIn.state.users.find(({ phone }) => phone === accounts.worker.phone)!
  const isSignedInAt = async (time: string) => {
    standIn.state.signIns = []
    now = new Date(time)
    return (await signState(worker, position)).signed
  }
  expect(await isSignedInAt('2025-03-12T07:40:00')).toBe(1)
  expect(await isSignedInAt('2025-03-12T20:10:00')).toBe(0)
  expect(await isSignedInAt('2025-03-16T07:00:00'), 'a Sunday').toBe(0)

  const step = { name: '', approverId: id, copyIds: [], decision: { isAgreed: true, reason: '', at: '' } }
  const takeLeave = (from: string) => leave.keep(standIn.state, { applicantId: personId!, askedAt: '', flowId: 0, steps: [step] }, {
    typeId: 81, from, to: '2025-03-12 17:30', days: 1, hours: 9, shown: { day: 1, hour: 0 }, reason: '',
  })
  takeLeave('2025-03-12 13:00')
  expect(await isSignedInAt('2025-03-12T07:00:00'), 'on leave from noon').toBe(1)
  takeLeave('2025-03-12 07:00')
  expect(await isSignedInAt('2025-03-12T07:00:00'), 'on leave').toBe(0)
})

test('what began by day and was forgotten is over when the next day begins, a night shift is not', async () => {
  const guest = standIn.as(accounts.guest.phone)
  const shift = standIn.state.signIns.find(({ leaderPersonId, end }) => leaderPersonId && !end)!
  now = new Date('2025-03-13T06:50:00')
  const endOf = async (startedAt: string) => {
    shift.startedAt = startedAt
    return (await guest.post('v5/team-signed/end', { signed_id: shift.id, ...standIn.state.projects[0]!.position })).status
  }
  expect(await endOf('2025-03-12 15:50:00')).toBe(1001)
  expect(await endOf('2025-03-12 19:30:00')).toBe(1000)
})

test('whoever is at work goes on when the hours before are put right', async () => {
  const guest = standIn.as(accounts.guest.phone)
  const shift = standIn.state.signIns.find(({ leaderPersonId, end }) => leaderPersonId && !end)!
  shift.startedAt = '2025-03-12 09:40:00'
  const { recordId, steps: [step] } = correction.keep(
    standIn.state,
    { applicantId: shift.personId, askedAt: '', flowId: 0, steps: [{ name: '', approverId: shift.leaderPersonId!, copyIds: [] }] },
    { workerId: shift.personId, type: 0, from: '2025-03-12 07:00:00', to: '2025-03-12 10:00:00', reason: '', contentIds: [] },
  )
  await standIn.as(accounts.manager.phone).post('v5/org-try-record/status', { list: [{ try_recordid: recordId }], status: 1 })
  expect(step!.decision).toMatchObject({ isAgreed: true })
  expect(await signState(guest)).toMatchObject({ signed: 1, data: { ID: shift.id } })
  expect(shift.startedAt).toBe('2025-03-12 10:00:00')
})

test('whoever works at night without a crew signs out in the morning', async () => {
  const worker = standIn.as(accounts.worker.phone)
  const { position } = standIn.state.projects[0]!
  for (const scheme of standIn.state.schemes) scheme.starttime = '19:00:00'
  now = new Date('2025-03-12T18:40:00')
  const { data: { ID: id } } = await signState(worker, position) as SignState & { data: { ID: number } }
  now = new Date('2025-03-13T05:10:00')
  expect(await signState(worker, position)).toMatchObject({ signed: 1, data: { ID: id } })
  expect(await worker.post('signed/modifypost', { id, isturn: 0, is_anomaly: 0, ...position })).toMatchObject({ status: 1000 })
})

test('signs in by itself only in range of an own project, and not again after the sign-out', async () => {
  now = new Date('2025-03-12T07:05:00')
  const worker = standIn.as(accounts.worker.phone)
  const { position, name } = standIn.state.projects[0]!

  await signState(worker, { ...position, longitude: position.longitude + 0.1 })
  expect(await signState(worker)).toEqual({ signed: 0, turn: 0 })
  await signState(worker, position)
  const signed = await signState(worker)
  expect(signed).toMatchObject({ signed: 1, is_team_signed: 0, count: 0, proname: name })

  const end = { id: signed.data.ID, ...position, isturn: 0, is_anomaly: 0 }
  expect(await standIn.as(accounts.manager.phone).post('signed/modifypost', end)).toMatchObject({ status: 1001 })
  expect(await worker.post('signed/modifypost', end)).toMatchObject({ status: 1000 })
  expect(await signState(worker, position)).toEqual({ signed: 0, turn: 0 })
  standIn.state.signIns.at(-1)!.startedAt = '2025-03-11 20:00:00'
  expect(await signState(worker, position)).toEqual({ signed: 0, turn: 0 })
})

test('a transfer waits for the next sign-in and is then counted', async () => {
  const manager = standIn.as(accounts.manager.phone)
  const { position } = standIn.state.projects[0]!
  const { data } = await signState(manager)
  await manager.post('signed/modifypost', { id: data.ID, ...position, isturn: 1, is_anomaly: 0 })
  expect(await signState(manager)).toEqual({ signed: 0, turn: 1 })
  expect(await signState(manager, position)).toMatchObject({ signed: 1, count: 1 })
})

test('ends a team sign-in with the worked time', async () => {
  const guest = standIn.as(accounts.guest.phone)
  const state = await signState(guest)
  expect(state).toMatchObject({ signed: 1, is_team_signed: 1 })
  const ended = await guest.post('v5/team-signed/end', { signed_id: state.data.ID, longitude: '121.2', latitude: '31.3' })
  expect(ended).toMatchObject({ data: { work_minutes: 120, work_days: 0.2 } })
  expect(await signState(guest)).toMatchObject({ signed: 0 })
})
