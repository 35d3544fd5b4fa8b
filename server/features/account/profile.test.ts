// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
import { createCaller } from '../../caller'

const standIn = createStandIn()
// The tests rename the company and cancel an account, which would otherwise carry over.
beforeEach(() => standIn.reset())

test('saves a profile, but lets only managers rename the company', async () => {
  const profile = {
    UserName: '李大山', GroupName: '上海澄垣建设工程有限公司', Code: '91310114MA1GXK7T3B', sex: 0, userid: '310114198803150003',
    birthdate: '1988-03-15', location: [{ id: '310000', name: '上海市' }], address: '工地宿舍3#楼',
  }
  const worker = standIn.as(accounts.worker.phone)
  // Company name and code are sent along but equal the stored ones, so this counts as no change
  // and a worker may save it.
  expect(await worker.post('user/modifypost', profile)).toMatchObject({ status: 1000 })
  expect(await worker.get('v5/user/info')).toMatchObject({ data: { Address: { address: '工地宿舍3#楼', location: profile.location } } })

  const renamed = { ...profile, GroupName: '我的公司' }
  expect(await worker.post('user/modifypost', renamed)).toMatchObject({ status: 1001 })
  expect(await standIn.as(accounts.manager.phone).post('user/modifypost', renamed)).toMatchObject({ status: 1000 })
  // Both belong to the same company record, so the worker sees the manager's new name.
  expect(await worker.get('v5/user/info')).toMatchObject({ data: { groupname: '我的公司' } })
})

test('ends session and login with a cancelled account', async () => {
  const worker = standIn.as(accounts.worker.phone)
  await worker.post('user/deluser')
  // The worker's session went with the account, so the reply is that of an expired login.
  expect(await worker.get('v5/user/info')).toMatchObject({ status: 1002 })
  const { phone: mobile, password } = accounts.worker
  // The old phone no longer leads to any user, so the reply is the same as for a wrong password.
  expect(await createCaller(standIn.fetch).post('user/loginpost', { mobile, password })).toMatchObject({ status: 1001 })
})
