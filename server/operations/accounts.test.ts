// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { createStandIn } from '../app'
import { createCaller } from '../caller'
import { accounts } from '../seed/people'

const standIn = createStandIn()
beforeEach(() => standIn.reset())

const visitor = createCaller(standIn.fetch)
const login = ({ phone, password }: { phone: string; password: string }) =>
  visitor.post<{ token: string; app_menu: unknown[] }>('user/loginpost', { mobile: phone, password, app_version: 2, clientid: '' })

test('lets every account in but the one that has left', async () => {
  for (const account of Object.values(accounts)) {
    const { status } = await login(account)
    expect([account.name, status]).toEqual([account.name, account === accounts.leaver ? 1002 : 1000])
  }
  expect(await login({ ...accounts.worker, password: accounts.manager.password })).toEqual({ status: 1001, message: '手机号或密码错误' })
  expect(await login({ ...accounts.leaver, password: 'wrong' })).toMatchObject({ status: 1001 })
})

test('takes one application for reinstatement, and only from who has left', async () => {
  const apply = (phone: string) => visitor.post('user/applyResumeWork', { mobile: phone })
  expect(await apply(accounts.worker.phone)).toMatchObject({ status: 1001 })
  expect(await apply(accounts.leaver.phone)).toMatchObject({ status: 1000 })
  expect(await apply(accounts.leaver.phone)).toMatchObject({ status: 1001 })
})

test('saves a profile, but lets only managers rename the company', async () => {
  const profile = {
    UserName: '李大山', GroupName: '上海澄垣建设工程有限公司', Code: '91310114MA1GXK7T3B', sex: 0, userid: '310114198803150003',
    birthdate: '1988-03-15', location: [{ id: '310000', name: '上海市' }], address: '工地宿舍3#楼',
  }
  const worker = standIn.as(accounts.worker.phone)
  expect(await worker.post('user/modifypost', profile)).toMatchObject({ status: 1000 })
  expect(await worker.get('v5/user/info')).toMatchObject({ data: { Address: { address: '工地宿舍3#楼', location: profile.location } } })

  const renamed = { ...profile, GroupName: '我的公司' }
  expect(await worker.post('user/modifypost', renamed)).toMatchObject({ status: 1001 })
  expect(await standIn.as(accounts.manager.phone).post('user/modifypost', renamed)).toMatchObject({ status: 1000 })
  expect(await worker.get('v5/user/info')).toMatchObject({ data: { groupname: '我的公司' } })
})

test('ends session and login with a cancelled account', async () => {
  const worker = standIn.as(accounts.worker.phone)
  await worker.post('user/deluser')
  expect(await worker.get('v5/user/info')).toMatchObject({ status: 1002 })
  expect(await login(accounts.worker)).toMatchObject({ status: 1001 })
})
