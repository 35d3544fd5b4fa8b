import type { Page } from '@playwright/test'
import { accounts, expect, test } from './app'
import { choosePhotos, tap } from './forms'

const { manager, foreman, worker, leaver } = accounts

async function fillIn(page: Page, { phone, password }: { phone: string; password: string }) {
  await page.getByPlaceholder('请输入手机号').fill(phone)
  await page.getByPlaceholder('请输入密码').fill(password)
}

const submit = (page: Page) => page.getByRole('button', { name: '登录', exact: true }).click()

async function logIn(page: Page, account: { phone: string; password: string; name: string }) {
  await fillIn(page, account)
  await submit(page)
  await page.getByRole('button', { name: '同意', exact: true }).click()
  await expect(page.getByText(`Hi、${account.name}`)).toBeVisible()
}

const signOut = async (page: Page) => {
  await page.getByRole('button', { name: '编辑' }).click()
  await page.getByRole('button', { name: '退出当前账号' }).click()
  await page.getByRole('button', { name: '确定' }).click()
}

test('a person logs in, finds the account filled in after signing out, and stays logged in after a reload', async ({ page, server }) => {
  await page.goto('/')
  await fillIn(page, { phone: '12345678901', password: '' })
  await submit(page)
  await expect(page.getByText('手机号码不正确')).toBeVisible()
  await expect(page.getByText('请输入密码', { exact: true })).toBeVisible()

  await fillIn(page, { ...manager, password: 'wrong' })
  await submit(page)
  await page.getByRole('button', { name: '不同意' }).click()
  expect(server.sent('user/loginpost')).toHaveLength(0)
  await submit(page)
  await page.getByRole('button', { name: '同意', exact: true }).click()
  await expect(page.getByText('密码', { exact: false }).getByText('错误')).toBeVisible()

  await fillIn(page, manager)
  await submit(page)
  await expect(page.getByText(`Hi、${manager.name}`)).toBeVisible()
  await signOut(page)
  await expect(page.getByPlaceholder('请输入手机号')).toHaveValue(manager.phone)
  // Whoever holds the phone now can use the password, but not read it.
  const eye = page.locator('.van-icon-closed-eye')
  await expect(eye).toBeHidden()
  await page.getByPlaceholder('请输入密码').press('End')
  await page.keyboard.type('1')
  await expect(eye).toBeHidden()
  await page.getByPlaceholder('请输入密码').fill('')
  await expect(eye).toBeVisible()
  await page.getByPlaceholder('请输入密码').fill(manager.password)

  await submit(page)
  await expect(page.getByText(`Hi、${manager.name}`)).toBeVisible()
  await page.reload()
  await expect(page.getByText(`Hi、${manager.name}`)).toBeVisible()
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain(manager.password)
})

test('a field that complains as it is left doesn\'t take the next one from under the finger', async ({ page, top }) => {
  await page.goto('/')
  await top.getByPlaceholder('请输入手机号').fill('123')
  const next = top.getByPlaceholder('请输入密码')
  await next.tap({ position: { x: 40, y: 3 } })
  await expect(page.getByText('手机号码不正确')).toBeVisible()
  await expect(next).toBeFocused()
})

test('a login that brings no session has failed', async ({ page, server }) => {
  server.fail('user/loginpost', { body: { status: 1000, message: '登录成功', data: {} } })
  await page.goto('/')
  await fillIn(page, worker)
  await submit(page)
  await page.getByRole('button', { name: '同意', exact: true }).click()
  await expect(page.getByText('登录失败')).toBeVisible()
  expect(await page.evaluate(() => Object.keys(localStorage).join())).not.toContain('userInfo')
})

test('remembered accounts are offered when switching, and nothing of the one before is used', async ({ page, server }) => {
  await page.goto('/')
  await logIn(page, manager)
  await signOut(page)
  const [number, password] = [page.getByPlaceholder('请输入手机号'), page.getByPlaceholder('请输入密码')]
  await expect(password).toHaveValue(manager.password)
  await number.fill(worker.phone)
  await expect(password).toHaveValue('')
  await number.fill(manager.phone)
  await expect(password).toHaveValue(manager.password)
  await fillIn(page, worker)
  server.fail('user/getinfo', '今天系统维护')
  await submit(page)
  await expect(page.getByRole('status').getByText('今天系统维护')).toBeVisible()
  expect(await page.evaluate(() => Object.values(localStorage).join())).not.toContain(manager.name)
  await expect(page.getByText(`Hi、${worker.name}`)).toBeVisible()

  await page.getByRole('button', { name: '编辑' }).click()
  await page.getByRole('button', { name: '切换账号' }).click()
  await expect(page.getByRole('button', { name: '企业注册' })).toBeVisible()
  await page.getByRole('button', { name: manager.phone }).first().click()
  await expect(password).toHaveValue(manager.password)
})

test('a draft waits for whoever wrote it, and somebody else finds nothing on the phone', async ({ page, signIn, top }) => {
  const form = '/pages/user/leave/leaveAddv3?type=1'
  const openForm = () => page.evaluate(address => { location.hash = address }, form)
  const kept = () => page.evaluate(() => JSON.stringify(localStorage))
  const reason = top.getByLabel('请假原因')
  await signIn(manager, form)
  await expect(reason).toBeVisible()
  await page.evaluate(() => localStorage.setItem('tandrel.of_a_coming_page', '"张大爷的银行卡"'))
  await page.reload()
  await reason.fill('回老家')
  await expect.poll(kept).toContain('回老家')

  await page.goBack()
  await signOut(page)
  for (const open of [openForm, () => page.reload()]) {
    await open()
    await expect(page.getByPlaceholder('请输入手机号')).toBeVisible()
    await expect(page).toHaveURL(/login$/)
  }
  await logIn(page, manager)
  await openForm()
  await expect(reason).toHaveValue('回老家')
  await page.goBack()

  await signOut(page)
  await fillIn(page, worker)
  await submit(page)
  await expect(page.getByText(`Hi、${worker.name}`)).toBeVisible()
  for (const leftover of ['回老家', '张大爷', manager.name, manager.phone]) expect(await kept()).not.toContain(leftover)
  await openForm()
  await expect(reason).toHaveValue('')
})

test('somebody who has left may ask to be taken back', async ({ page, server }) => {
  await page.goto('/')
  await fillIn(page, leaver)
  await submit(page)
  await page.getByRole('button', { name: '同意', exact: true }).click()
  await expect(page.getByText('您的账户目前是离职状态，是否要申请复职？')).toBeVisible()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('申请成功，请耐心等待审批')).toBeVisible()
  expect(server.sent('user/applyResumeWork').at(-1)?.params).toMatchObject({ mobile: leaver.phone })
})

test('an expired session leads to the login page once, and its late answers harm no new one', async ({ page, server, signIn }) => {
  let answer = () => {}
  server.fail('v5/message/getnum', { delay: new Promise<void>(resolve => { answer = resolve }) })
  const unanswered = new Set<unknown>()
  page.on('request', request => unanswered.add(request))
  page.on('requestfinished', request => unanswered.delete(request))
  page.on('requestfailed', request => unanswered.delete(request))
  // Home's calls go out together: once one is answered, all are known.
  const one = page.waitForResponse(/message\/horse/)
  await signIn(manager)
  await one
  // Any other on its way would find the expired session before the tap does.
  await expect.poll(() => unanswered.size).toBe(1)

  server.expireSession(manager.phone)
  await page.getByRole('button', { name: '编辑' }).click()
  await expect(page.getByText('登录过期，请重新登录')).toBeVisible()
  await logIn(page, worker)

  const late = page.waitForResponse(/getnum/)
  answer()
  await (await late).finished()
  await expect(page.getByText('登录过期，请重新登录')).toBeHidden()
  await page.reload()
  await expect(page.getByText(`Hi、${worker.name}`)).toBeVisible()
})

test('a form that the end of the session has closed can be gone on with', async ({ page, server, signIn, top }) => {
  for (const scheme of server.state.schemes) scheme.auto_holiday = 1
  server.fail('v5/attendance/holiday-list', { body: { status: 1002 } })
  const form = '/pages/user/leave/leaveAddv3?type=1'
  await signIn(worker, form)
  await logIn(page, worker)
  await page.evaluate(address => { location.hash = address }, form)
  await expect(top.getByText('9h(1天)')).toBeVisible()
})

test('an export that finds the session ended leads to the login page', async ({ page, server, signIn, top }) => {
  await signIn(accounts.administrator, '/pages/project/capital/seeCapital')
  await expect(top.getByRole('row', { name: /胜辛路/ })).toBeVisible()
  server.expireSession(accounts.administrator.phone)
  await tap(top, '导出报表')
  await expect(page.getByText('登录过期，请重新登录')).toBeVisible()
  await expect(top.getByPlaceholder('请输入密码')).toBeVisible()
})

test('a photo that finds the session ended leads to the login page, and goes up afterwards', async ({ page, server, signIn, top }) => {
  const form = '/pages/journal/index/index'
  const text = top.getByPlaceholder('请输入进度详细说明')
  await signIn(foreman, form)
  await top.getByRole('option', { name: 'A地块2#楼' }).click()
  await tap(top, '进度上报')
  await text.fill('二层完成')
  server.expireSession(foreman.phone)
  await choosePhotos(top, ['stock-taking'])
  await logIn(page, foreman)
  await page.evaluate(address => { location.hash = address }, form)
  await tap(top, '进度上报 未提交')
  await expect(text).toHaveValue('二层完成')
  await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
  await tap(top, '提交')
  await expect.poll(() => server.state.journals.at(-1)!.files).toMatchObject({ progress_img: [{}] })
})

test.describe('when the server is in trouble', () => {
  const troubles = [
    ['a refusal', '今天系统维护', '今天系统维护'],
    ['a success with HTTP 500', { body: { status: 1000, data: {} }, httpStatus: 500 }, '数据请求失败，请重试'],
    ['an empty answer', { body: '' }, '请求失败，请重试'],
    ['a malformed answer', { body: '<html>' }, '请求失败，请重试'],
    ['an answer in a gateway\'s own words', { body: { code: 429, msg: '请求过于频繁' } }, '请求失败，请重试'],
    ['a lost connection', { isLost: true }, '请检查您的网络状况'],
  ] as const

  for (const [name, trouble, message] of troubles) {
    test(`${name} is told and leaves the page usable`, async ({ page, server, signIn }) => {
      await signIn(manager)
      // Until further notice, since browsers ask again by themselves when a connection breaks.
      server.fail('v5/user/info', trouble, Infinity)
      await page.getByRole('button', { name: '编辑' }).click()
      await expect(page.getByRole('status').getByText(message)).toBeVisible()
      server.fail('v5/user/info', '', 0)

      await page.getByRole('button', { name: '返回' }).click()
      await page.getByRole('button', { name: '编辑' }).click()
      await expect(page.getByLabel('姓名')).toHaveValue(manager.name)
    })
  }
})
