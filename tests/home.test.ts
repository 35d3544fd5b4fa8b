import type { Page } from '@playwright/test'
import { takePlace } from '../server/features/account/people'
import { found, topNode } from '../server/features/organisation/organisation'
import { accounts, expect, test, throughBackground } from './app'
import type { Server } from './signIn'

const { manager, worker, guest, examinee, applicant, newcomer, stranger, operator } = accounts

const DONE = { status: 1000, message: '', data: null }

test.beforeEach(({ page }) => page.clock.install())

/** Home asks for everything again every few seconds, which pass here at once. */
async function passRounds(page: Page, server: Server, count = 1) {
  const asked = () => server.sent('v5/message/getnum').length
  const goal = asked() + count
  await expect.poll(async () => {
    await page.clock.fastForward(3000)
    return asked()
  }, { intervals: [100] }).toBeGreaterThanOrEqual(goal)
}

const signOut = async (page: Page) => {
  await page.getByRole('button', { name: '签退 下班打卡' }).click()
  await page.getByRole('button', { name: '确定' }).click()
}

test('switching the identity changes menu and record, once and however long it takes', async ({ page, server, signIn }) => {
  await signIn(manager)
  await page.getByText(`Hi、${manager.name}`).click()
  const other = page.locator('.project:not([aria-current=true])').first()
  const name = (await other.locator('.name').innerText()).trim()
  let answer = () => {}
  server.fail('v2/app/user/upUserIdentitiesDefaultId', { delay: new Promise<void>(resolve => { answer = resolve }) })
  await other.dblclick()
  await throughBackground(page)
  await expect.poll(() => server.sent('user/getinfo').length).toBe(2)
  server.fail('signed/maxsigned', { body: { ...DONE, data: { proid: 77 } } }, Infinity)
  answer()
  await expect(page.getByText('切换成功')).toBeVisible()
  await expect.poll(() => page.evaluate(() => localStorage.getItem('tandrel.signpro'))).toBe('77')

  await page.getByText(`Hi、${manager.name}`).click()
  await expect(page.locator('.project[aria-current=true]')).toContainText(name)
  expect(server.sent('v2/app/user/upUserIdentitiesDefaultId')).toHaveLength(1)
})

test('somebody in many companies sees their places in one far down the list', async ({ page, server: { state }, signIn }) => {
  const user = state.users.find(({ phone }) => phone === worker.phone)!
  const { personId } = user
  for (let number = 1; number <= 9; number++) {
    const { id } = found(state, { kind: 1, name: `第${number}劳务有限公司` })
    takePlace(state, user, id, { projectId: 0, nodeId: topNode(state, id)!.id, position: '架子工', role: 36, rank: 0 })
  }
  user.personId = personId
  await signIn(worker)
  await page.getByText(`Hi、${worker.name}`).click()
  await page.getByRole('button', { name: '第9劳务有限公司' }).click()
  await expect(page.getByRole('button', { name: '架子工' })).toBeInViewport()
})

test('nobody signs in as who they were before they switched', async ({ page, server, context, signIn }) => {
  await context.setGeolocation({ latitude: 31.9, longitude: 121.9 })
  await signIn(worker)
  const enter = page.getByRole('button', { name: '签到 上班打卡', exact: true })
  await page.getByText(`Hi、${worker.name}`).click()
  server.fail('user/getinfo', '今天系统维护', Infinity)
  await page.locator('.project:not([aria-current=true])').first().click()
  await expect(page.locator('.van-empty', { hasText: '今天系统维护' })).toBeVisible()
  await enter.click()
  await expect(page.getByText('身份信息还在加载')).toBeVisible()
  server.fail('user/getinfo', '', 0)
  await passRounds(page, server, 2)
  await enter.click()
  await expect(page.getByRole('heading', { name: '签到' })).toBeVisible()
})

test('a home that did not load says so and loads by itself later, while people can sign out', async ({ page, server, signIn }) => {
  server.fail('v5/user/identities', { isLost: true }, Infinity)
  await signIn(manager)
  await expect(page.getByText('加载失败')).toBeVisible()
  await expect(page.getByRole('button', { name: '签退 下班打卡' })).toBeVisible()

  // A record without its id is none.
  server.fail('user/getinfo', { body: { ...DONE, data: { Name: '无名' } } }, Infinity)
  server.fail('v5/user/identities', '', 0)
  await passRounds(page, server, 2)
  await expect.poll(() => server.sent('user/getinfo').length).toBeGreaterThan(1)
  await expect(page.getByText('加载失败')).toBeVisible()
  server.fail('user/getinfo', '', 0)
  await passRounds(page, server)
  await expect(page.getByText(`Hi、${manager.name}`)).toBeVisible()
  await expect(page.getByText('加载失败')).toBeHidden()
})

test('whoever opens the app again can go on at once, and home catches up by itself', async ({ page, server, signIn }) => {
  await signIn(manager)
  await expect(page.getByText(`Hi、${manager.name}`)).toBeVisible()
  server.fail('v5/user/identities', { isLost: true }, Infinity)
  await page.reload()
  await page.getByRole('button', { name: '请假' }).click()
  await expect(page.getByRole('heading', { name: '请假申请' })).toBeVisible()
  await page.goBack()
  server.fail('v5/user/identities', '', 0)
  await passRounds(page, server, 2)
  await page.getByText(`Hi、${manager.name}`).click()
  await expect(page.locator('.project[aria-current=true]')).toBeVisible()
})

test('nobody is kept from signing out while the home page is asked for again', async ({ page, server, signIn }) => {
  await signIn(manager)
  await expect(page.getByRole('button', { name: '签退 下班打卡' })).toBeVisible()
  server.fail('v5/user/identities', { delay: 10000 })
  await throughBackground(page)
  await signOut(page)
  await expect(page.getByText('下班打卡成功')).toBeVisible()
})

test('what stands below the adverts stays in place while they arrive for the first time', async ({ page, server, signIn }) => {
  server.fail('v2/market/carousel', { delay: 1500 })
  await signIn(worker)
  const leave = page.getByRole('button', { name: '请假' })
  await expect(leave).toBeVisible()
  const before = await leave.boundingBox()
  await expect(page.locator('.carousel img').first()).toBeVisible()
  expect(await leave.boundingBox()).toEqual(before)
})

test('whoever runs the service has nowhere to sign in', async ({ page, signIn }) => {
  await signIn(operator)
  await expect(page.getByRole('button', { name: '高级管理' })).toBeVisible()
  await expect(page.getByRole('region', { name: '考勤' })).toBeHidden()
})

test('refused counts are asked for again without a word', async ({ page, server, signIn }) => {
  server.fail('v5/approval/count', '今天系统维护', Infinity)
  await signIn(manager)
  const complaint = page.getByText('今天系统维护').waitFor().then(() => 'complaint', () => '')
  const nextRound = passRounds(page, server, 2).then(() => 'next round')
  expect(await Promise.race([complaint, nextRound])).toBe('next round')
})

test('a worker signs in on the site and out again', async ({ page, server, signIn }) => {
  // The server signs people in who stand on their site when their work begins.
  for (const scheme of server.state.schemes) scheme.starttime = '10:00:00'
  await signIn(worker)
  await signOut(page)
  await expect(page.getByText('下班打卡成功')).toBeVisible()
  await page.getByRole('button', { name: '我知道了' }).click()
  await expect(page.getByRole('button', { name: '签到 上班打卡', exact: true })).toBeVisible()
})

test('nobody signs out from far away', async ({ page, server, context, signIn }) => {
  await signIn(manager)
  await context.setGeolocation({ latitude: 31.9, longitude: 121.9 })
  await signOut(page)
  await expect(page.getByText('当前位置在此项目签退范围之外，无法签退')).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByRole('button', { name: '签退 下班打卡' })).toBeVisible()
  expect(server.sent('signed/modifypost')).toHaveLength(0)
})

for (const [kind, account, path] of [
  ['one\'s own sign-in', manager, 'signed/modifypost'],
  ['a team sign-in', guest, 'v5/team-signed/end'],
] as const) {
  test(`${kind} ends also when the server tells it late and the app was away meanwhile`, async ({ page, server, signIn }) => {
    let answer = () => {}
    server.fail(path, { delay: new Promise<void>(resolve => { answer = resolve }), body: DONE })
    await signIn(account)
    await signOut(page)
    await expect.poll(() => server.sent(path).length).toBe(1)

    // By now the server takes the user for signed out, and would sign in anybody who says where they are.
    server.state.signIns.length = 0
    await throughBackground(page)
    await passRounds(page, server, 2)
    expect(server.state.signIns).toHaveLength(0)
    answer()
    await expect(page.getByText('下班打卡成功')).toBeVisible()
    await expect(page.getByText('加载中')).toBeHidden()
  })
}

test.describe('on Android', () => {
  test.use({ phone: { platform: 'android', permissions: { ACCESS_FINE_LOCATION: 'allows' } } })

  test('the position is asked for, with the reason, by a sign-out and never before', async ({ page, server, signIn }) => {
    await signIn(worker)
    await expect(page.getByRole('button', { name: '签到 上班打卡', exact: true })).toBeVisible()
    await signIn(manager)
    await signOut(page)
    await expect(page.getByText('权限说明')).toBeVisible()
    expect(server.sent('v5/signed/checksigned').filter(({ params }) => 'latitude' in params)).toHaveLength(0)
    await page.getByRole('button', { name: '确定' }).click()
    await expect(page.getByText('下班打卡成功')).toBeVisible()
  })
})

test('a team sign-in ends with its hours', async ({ page, signIn }) => {
  await signIn(guest)
  await signOut(page)
  await expect(page.getByText(/本次工时 .+（折合 .+ 工日）/)).toBeVisible()
})

for (const [account, text] of [
  [examinee, '待完成安全考试'],
  [applicant, '入职审批中'],
  [newcomer, '入职申请审核中'],
  [stranger, '您当前还没有公司，可以去创建公司或者加入公司后再进行操作'],
] as const) {
  test(`${account.name} sees: ${text}`, async ({ page, signIn }) => {
    await signIn(account)
    await expect(page.getByText(text)).toBeVisible()
    await expect(page.getByRole('button', { name: '请假' })).toBeHidden()
  })
}
