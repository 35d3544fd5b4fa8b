// @vitest-environment node
import { expect, test, vi } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
import { createCaller } from '../../caller'

let now = new Date(2025, 2, 12, 9)
const standIn = createStandIn({ now: () => now })
const visitor = createCaller(standIn.fetch)

test('a new password takes a code that is fresh, unused and meant for it', async () => {
  vi.spyOn(console, 'info').mockReturnValue()
  const { phone: mobile, password: old } = accounts.worker
  const reset = (code?: string) => visitor.post('user/forgetpasspost', { mobile, password: 'newsecret', passwordnew: 'newsecret', code })
  const login = (password: string) => visitor.post('user/loginpost', { mobile, password, app_version: 2 })
  const receiveCode = async () => {
    await visitor.post('user/forgetcode', { mobile })
    return standIn.smsCode(mobile)
  }

  const late = await receiveCode()
  // Exactly ten minutes after sending, a code has already expired, since the limit itself counts
  // as too late.
  now = new Date(2025, 2, 12, 9, 10)
  expect(await reset(late)).toMatchObject({ message: '验证码已过期，请重新获取' })

  const lost = standIn.as(mobile)
  const code = await receiveCode()
  // Ten wrong guesses lock the number, so that even the right code is refused next. The old
  // session survives, because no password has changed yet.
  for (let tries = 0; tries < 10; tries++) expect(await reset('000000')).toMatchObject({ message: '验证码错误' })
  expect(await reset(code), 'guessed at').toMatchObject({ status: 1001 })
  expect(await lost.get('user/getinfo')).toMatchObject({ status: 1000 })
  // Sixteen minutes later the lock no longer holds, and a newly sent code works.
  now = new Date(2025, 2, 12, 9, 26)
  const other = await receiveCode()
  expect(await reset(other)).toMatchObject({ status: 1000 })
  expect(await lost.get('user/getinfo'), 'on a phone that was lost').toMatchObject({ status: 1002 })
  expect(await login(old)).toMatchObject({ status: 1001 })
  expect(await login('newsecret')).toMatchObject({ status: 1000 })
  // A successful reset removes the phone's codes, so the same one now counts as wrong and not as
  // expired.
  expect(await reset(other)).toMatchObject({ message: '验证码错误' })

  expect(await visitor.post('user/forgetcode', { mobile: '13900000001' })).toMatchObject({ message: '该手机号还没有注册' })
})
