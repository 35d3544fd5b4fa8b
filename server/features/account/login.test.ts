// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
import { createCaller } from '../../caller'

const standIn = createStandIn()
beforeEach(() => standIn.reset())

const visitor = createCaller(standIn.fetch)
const login = ({ phone, password }: { phone: string; password: string }) =>
  visitor.post<{ token: string; app_menu: unknown[] }>('user/loginpost', { mobile: phone, password, app_version: 2, clientid: '' })

test('lets every account in but the one that has left', async () => {
  for (const account of Object.values(accounts)) {
    // Only the leaver gets 1002: the password fits, but every company has been left.
    const { status } = await login(account)
    expect([account.name, status]).toEqual([account.name, account === accounts.leaver ? 1002 : 1000])
  }
  expect(await login({ ...accounts.worker, password: accounts.manager.password })).toEqual({ status: 1001, message: '手机号或密码错误' })
  // The password is checked before the leaving, so a wrong one gives 1001 here and not 1002.
  expect(await login({ ...accounts.leaver, password: 'wrong' })).toMatchObject({ status: 1001 })
})

test('takes one application for reinstatement, and only from who has left', async () => {
  const apply = (phone: string) => visitor.post('user/applyResumeWork', { mobile: phone })
  expect(await apply(accounts.worker.phone)).toMatchObject({ status: 1001 })
  expect(await apply(accounts.leaver.phone)).toMatchObject({ status: 1000 })
  // The first application is still stored, which is enough to refuse a second.
  expect(await apply(accounts.leaver.phone)).toMatchObject({ status: 1001 })
})

test('nobody finds a password by trying', async () => {
  const guess = () => login({ ...accounts.worker, password: 'guess' })
  for (let tries = 0; tries < 10; tries++) expect((await guess()).message).toBe('手机号或密码错误')
  // Ten wrong tries now lie within the pause, so even the right password is refused.
  expect((await login(accounts.worker)).status).toBe(1001)
  // Tries count per phone, so the worker's pause doesn't touch the manager.
  expect((await login(accounts.manager)).status).toBe(1000)
})
