// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
import { codes } from '../siteEntry/businessCodes'

const standIn = createStandIn({ now: () => new Date(2025, 2, 12, 7, 5) })
beforeEach(() => standIn.reset())

type Caller = ReturnType<typeof standIn.as>
const position = standIn.state.projects[0]!.position
const afar = { longitude: position.longitude + 1, latitude: position.latitude }

async function scan(caller: Caller, { text }: { text: string }, from = position) {
  const { data } = await caller.post<{ abbreviation: string; param_value: string }>('v5/qr-business/resolve', { content: text })
  expect(data.abbreviation).toBe('rgqd')
  const team = JSON.parse(data.param_value) as { qr_id: number }
  return {
    status: async () => (await caller.post('v5/team-signed/status', team)).data,
    signIn: (signature_url = '') => caller.post('v5/team-signed/addpost', { ...team, ...from, signature_url }),
  }
}

test('a worker signs in with a team, once, and out again', async () => {
  const worker = standIn.as(accounts.worker.phone)
  const team = await scan(worker, codes.teamSignIn)
  expect(await team.status()).toEqual({ entry_deny: '', in_shift: 0, notice: '', need_signature: 0 })
  expect(await team.signIn()).toMatchObject({ message: '签到成功', data: { is_cross_company: 0 } })
  expect(await team.status()).toMatchObject({ in_shift: 1, notice: '' })
  expect(await team.signIn()).toMatchObject({ status: 1001 })
  const otherTeam = await scan(worker, codes.signedTeamSignIn)
  expect(await otherTeam.status()).toMatchObject({ in_shift: 1, notice: '您还在周敏的班组上班，请先签退' })

  const { data } = await worker.get<{ data: { ID: number } }>('v5/signed/checksigned')
  expect(data).toMatchObject({ signed: 1, is_team_signed: 1 })
  expect(await worker.post('v5/team-signed/end', { signed_id: data.data.ID, ...position })).toMatchObject({ status: 1000 })
  expect(await team.status()).toMatchObject({ in_shift: 0 })
})

test('a photo of the code signs nobody in from afar, but the leader can show it anywhere', async () => {
  const leader = standIn.as(accounts.manager.phone)
  const team = await scan(standIn.as(accounts.worker.phone), codes.teamSignIn, afar)
  await leader.post('v5/team-signed/qr-generate', afar)
  expect(await team.signIn()).toMatchObject({ status: 1001, message: expect.stringContaining('范围') })
  await leader.post('v5/team-signed/qr-presence', { online: 1 })
  expect(await team.signIn()).toMatchObject({ status: 1000 })
})

test('takes over the shift that began by itself when the worker opened the app on site', async () => {
  const worker = standIn.as(accounts.worker.phone)
  const before = standIn.state.signIns.length
  await worker.get('v5/signed/checksigned', { ...standIn.state.projects[0]!.position })
  const today = { scope: 'mine', mode: 'day', date: standIn.state.now().format('YYYY-MM-DD') }
  const shift = standIn.state.signIns.at(-1)!
  for (const startedAt of ['2025-03-11 20:00:00', shift.startedAt]) {
    shift.startedAt = startedAt
    expect(await worker.post('v5/team-signed/attendance', today)).toMatchObject({ data: { summary: { today_status: '在岗中' } } })
  }
  const team = await scan(worker, codes.teamSignIn)
  expect(await team.signIn()).toMatchObject({ message: '签到成功' })
  expect(standIn.state.signIns.slice(before)).toMatchObject([{ leaderPersonId: expect.any(Number) }])
  expect(await team.signIn()).toMatchObject({ status: 1001 })
})

test('whoever forgot to sign out yesterday begins the new day, and is led to a correction', async () => {
  const guest = standIn.as(accounts.guest.phone)
  const shift = standIn.state.signIns.find(({ leaderPersonId, end }) => leaderPersonId && !end)!
  shift.startedAt = '2025-03-11 07:05:00'
  expect(await guest.get('v5/signed/checksigned')).toMatchObject({ data: { signed: 0 } })
  expect(await guest.post('v5/team-signed/end', { signed_id: shift.id, ...position })).toMatchObject({ status: 1001 })
  const { data } = await guest.get('v5/message/list')
  expect(data).toMatchObject([{ type: 35, signed_supplement_time: '2025-03-11', status: 0 }])
  expect(await (await scan(guest, codes.teamSignIn)).signIn()).toMatchObject({ status: 1000 })
})

test('asks for a signature that has been uploaded', async () => {
  const team = await scan(standIn.as(accounts.worker.phone), codes.signedTeamSignIn)
  expect(await team.status()).toMatchObject({ need_signature: 1 })
  expect(await team.signIn('/files/uploads/1.png')).toEqual({ status: 1001, message: '请先手写签名再签到' })
  expect(await team.signIn(standIn.state.files[0]!.url)).toMatchObject({ status: 1000 })
})

test('the code of a leader who has left signs nobody in', async () => {
  const leader = standIn.state.persons.find(({ id }) => id === standIn.state.teamCodes[0]!.leaderPersonId)!
  leader.leftAt = '2025-03-11 18:00:00'
  const team = await scan(standIn.as(accounts.worker.phone), codes.teamSignIn)
  expect(await team.signIn()).toEqual({ status: 1001, message: '班组长已离开，请扫新的考勤码' })
})

test('denies whoever has no finished entry into the project', async () => {
  standIn.state.examAttempts = []
  for (const { phone } of [accounts.administrator, accounts.worker]) {
    const team = await scan(standIn.as(phone), codes.teamSignIn)
    expect(await team.status()).toMatchObject({ entry_deny: expect.stringContaining('不能签到') })
    expect(await team.signIn()).toMatchObject({ status: 1001 })
  }
})

test('tells a worker of two companies to which of them the hours belong', async () => {
  const { id, personId } = standIn.state.users.find(({ phone }) => phone === accounts.guest.phone)!
  const elsewhere = standIn.state.persons.find(person =>
    person.id !== personId && standIn.state.identities.some(identity => identity.id === person.identityId && identity.userId === id))!
  standIn.state.signIns = []
  const guest = standIn.as(accounts.guest.phone)
  await guest.post('v2/app/user/upUserIdentitiesDefaultId', { id: elsewhere.identityId, project_id: 0, person_id: elsewhere.id })
  const team = await scan(guest, codes.teamSignIn)
  expect(await team.signIn()).toMatchObject({ data: { is_cross_company: 1, belong_company_name: '上海澄垣建设工程有限公司' } })
})

test('counts a night shift among today\'s work while it lasts', async () => {
  const shift = standIn.state.signIns.find(({ leaderPersonId, end }) => leaderPersonId && !end)!
  shift.startedAt = '2025-03-11 20:00:00'
  const manager = standIn.as(accounts.manager.phone)
  const { id } = standIn.state.users.find(({ phone }) => phone === accounts.guest.phone)!
  const day = { mode: 'day', date: '2025-03-12' }
  const { data } = await manager.post<{ list: object[] }>('v5/team-signed/attendance', { scope: 'team', ...day })
  expect(data.list).toContainEqual(expect.objectContaining({ worker_user_id: id, in_shift: 1, can_correct: 1 }))
  // The day's total holds what was worked before the shift, too.
  expect(await manager.post('v5/team-signed/detail', { worker_user_id: id, ...day }))
    .toMatchObject({ data: { rows: [{ date: '2025-03-11', in_shift: 1, day_total_minutes_text: expect.stringMatching(/^1\d\.\dh$/) }] } })
})

test('whoever adds up the days of a sheet finds the month\'s total', async () => {
  const manager = standIn.as(accounts.manager.phone)
  const { id } = standIn.state.users.find(({ phone }) => phone === accounts.guest.phone)!
  interface Sheet { header: { period_work_days: string }; rows: { date: string; day_work_days: string }[] }
  const { data } = await manager.post<Sheet>('v5/team-signed/detail', { worker_user_id: id, mode: 'month', date: '2025-03' })
  const days = new Map(data.rows.map(({ date, day_work_days }) => [date, Number(day_work_days)]))
  expect(days.size).toBeGreaterThan(8)
  expect([...days.values()].reduce((sum, day) => sum + day, 0)).toBeCloseTo(Number(data.header.period_work_days), 5)
})
