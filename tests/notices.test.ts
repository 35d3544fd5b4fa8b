import { sendMessage } from '../server/features/notices/messages'
import { accounts, expect, test, throughBackground } from './app'
import { compose } from './fingers'
import { choosePhotos, closeDone, confirmButton, fillIn, press, tap } from './forms'
import { ask } from './requests'
import type { Account, Server } from './signIn'

const { administrator, foreman, manager, worker, guest } = accounts

/** Messages go to people in the place where they work now. */
const placeOf = async (server: Server, { phone }: Account) =>
  (await server.as(phone).get<{ org_self_person_id: number }>('user/getinfo')).data!.org_self_person_id

test('a notice for one crew is approved, read there and withdrawn, and nobody else sees it', async ({ page, server, signIn, top }) => {
  await signIn(foreman, '/pages/notice/index/index')
  await top.getByRole('button', { name: '发布' }).click()
  await fillIn(top, { 请输入通知标题: '夜班 & 加餐' })
  await top.getByRole('textbox', { name: '请输入通知内容' }).tap()
  await compose(page, '今晚')
  await top.getByRole('button', { name: '加粗' }).tap()
  await compose(page, '加餐')
  await choosePhotos(top, ['safety-month'])
  await top.getByText('提醒谁看').click()
  await top.getByText('部分可见').click()
  await top.getByText('选择项目及部门').click()
  await top.getByText('项目组织架构').click()
  await top.getByRole('treeitem', { name: '钢筋班' }).click()
  await top.getByRole('button', { name: '确定' }).click()
  await expect(top.getByText('云栖苑A&B地块住宅')).toBeVisible()
  await page.reload()
  await expect(top.getByText('云栖苑A&B地块住宅')).toBeVisible()
  await top.getByRole('button', { name: '确定' }).click()
  await expect(top.getByText('已选1个部门')).toBeVisible()

  // What stood there before has been looked up by now, also for a form that was loaded anew below another page.
  server.fail('v5/notice/list', { delay: 500 })
  server.fail('v5/notice/addPost', { isLost: 'answer', body: { message: '网关超时' }, httpStatus: 504 })
  await top.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('网关超时')).toBeVisible()
  expect(server.sent('v5/notice/addPost').at(-1)!.params).toMatchObject({ content: '<p>今晚<strong>加餐</strong></p>' })
  await top.getByRole('textbox', { name: '请输入通知内容' }).fill('今晚加餐，<br>请带饭盒')
  await top.getByRole('button', { name: '提交' }).click()
  await page.getByText('修改上次提交的').click()
  await closeDone(page, '返回')
  await expect(top.locator('.card').first()).toContainText('待审批')
  expect(server.state.requests.filter(({ facts }) => (facts as { title?: string }).title === '夜班 & 加餐')).toHaveLength(1)

  await signIn(manager, '/pages/notice/index/index?isMessage=1')
  await top.getByText('公告审批').first().click()
  await expect(top.getByText('夜班 & 加餐')).toBeVisible()
  await tap(top, '同意')
  await press(top, '确定')
  await expect(page.getByText('审批通过，已发布')).toBeVisible()

  await signIn(guest, '/pages/notice/index/index')
  await expect(top.getByText('3#、5#楼夜间浇筑安排')).toBeVisible()
  await expect(top.getByText('夜班 & 加餐')).toBeHidden()

  await signIn(worker, '/pages/notice/index/index')
  await expect(top.locator('.van-badge').first()).toHaveText('3')
  await top.getByText('夜班 & 加餐').click()
  await expect(top.getByText('请带饭盒')).toBeVisible()
  await top.getByRole('button', { name: '查看第1张图片' }).click()
  await page.getByRole('dialog', { name: '图片预览' }).click({ delay: 600 })
  await page.getByText('保存到手机').click()
  await expect(page.getByText('图片保存成功')).toBeVisible()
  await page.goBack()
  await page.goBack()
  await expect(top.locator('.van-badge').first()).toHaveText('2')

  await signIn(foreman, '/pages/notice/index/index')
  await top.getByText('夜班 & 加餐').click()
  await tap(top, '已阅列表')
  await expect(top.locator('.van-cell', { hasText: worker.name })).toContainText('已读')
  await page.goBack()
  await tap(top, '撤销')
  await confirmButton(page).click()
  await expect(page.getByText('撤销成功')).toBeVisible()
  await tap(top, '重新提交')
  await expect(top.getByPlaceholder('请输入通知标题')).toHaveValue('夜班 & 加餐')
  await tap(top, '重新提交')
  await closeDone(page, '返回')
  await expect(top.locator('.card').first()).toContainText('待审批')

  await signIn(worker, '/pages/notice/index/index?isMessage=1')
  await top.getByText('公告已撤销').click()
  await expect(top.getByText('已撤销', { exact: true })).toBeVisible()
})

test('a notice that was withdrawn after a lost answer is published anew', async ({ page, server, signIn, top }) => {
  await signIn(foreman, '/pages/notice/add/add')
  await fillIn(top, { 请输入通知标题: '停水' })
  await top.getByRole('textbox', { name: '请输入通知内容' }).fill('下午停水')
  server.fail('v5/notice/addPost', { isLost: 'answer' })
  await top.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await server.as(foreman.phone).post('v5/notice/revoke', { id: server.state.requests.at(-1)!.id })
  await top.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('返回', { exact: true })).toBeVisible()
  expect(server.sent('v5/notice/addPost')).toHaveLength(2)
})

test('a reminder stays until its work is done, all other messages go at a tap', async ({ page, server, signIn, top }) => {
  const day = '2026-12-18'
  const leave = { DayoffType: 81, StartDate: `${day} 07:00`, EndDate: `${day} 17:30`, total_Hour: 9, Days: 1, Content: '家中有事' }
  await ask(server, worker, 'v5/dayoff/add', 1, leave)
  await signIn(foreman, '/pages/notice/index/index?isMessage=1')
  const reminder = top.locator('.card', { hasText: '请假审批' })
  const unread = top.getByLabel('未读')

  await reminder.click()
  await expect(top.getByText('家中有事')).toBeVisible()
  await page.goBack()
  await tap(top, '全部已读')
  await press(top, '确定')
  await expect(page.getByText('已全部标为已读')).toBeVisible()
  await expect(unread).toHaveCount(1)

  await reminder.click()
  await tap(top, '同意')
  await press(top, '确定')
  await confirmButton(page).press('Enter')
  await expect(reminder).toBeVisible()
  await expect(unread).toHaveCount(0)
})

test('what was read is marked at once, and opens no page over another one', async ({ page, server, signIn, top }) => {
  const { state } = server
  const about = { type: 6, content: '昨天没有签到', sendId: 0 }
  for (const title of ['周一', '周二']) sendMessage(state, await placeOf(server, worker), { title, ...about })
  await signIn(worker, '/pages/notice/index/index?isMessage=1')
  const cards = top.locator('.card')
  await expect(cards.getByLabel('未读')).toHaveCount(3)
  server.fail('v5/message/list', { delay: new Promise(() => {}) }, 2)
  await cards.getByText('周一').click()
  await expect(cards.getByText('周一')).toBeHidden()
  await page.goBack()
  await expect(cards.getByLabel('未读')).toHaveCount(2)

  let answer = () => {}
  server.fail('v5/message/close', { delay: new Promise<void>(resolve => { answer = resolve }) })
  await cards.getByText('周二').click()
  await expect.poll(() => server.sent('v5/message/close')).toHaveLength(2)
  await page.goBack()
  await expect(top.getByText('考勤管理').first()).toBeVisible()
  answer()
  await page.waitForTimeout(600)
  await expect(top.getByText('考勤管理').first()).toBeVisible()
})

test('each tab goes on where it was left, and asks for nothing while another is shown', async ({ page, server, signIn, top }) => {
  const { state } = server
  const published = state.requests.find(({ facts }) => (facts as { title?: string }).title?.startsWith('3#'))!
  for (let day = 1; day <= 40; day++) {
    state.requests.push({ ...published, id: 9000 + day, facts: { ...published.facts as object, title: `第${day}天` } })
    sendMessage(state, await placeOf(server, worker), { type: 50, title: `提醒${day}`, content: '', sendId: 0 })
  }
  const asked = () => ['v5/notice/list', 'v5/message/list'].map(path => server.sent(path).length)
  const body = top.locator('.body')
  const place = () => body.evaluate(({ scrollTop }) => scrollTop)
  const scrollTo = (px: number) => body.evaluate((body, px) => { body.scrollTop = px }, px)

  await signIn(worker, '/pages/notice/index/index')
  await expect(top.getByText('第40天')).toBeVisible()
  await scrollTo(9999)
  await expect.poll(asked).toEqual([2, 0])
  await expect(top.getByText('第25天')).toBeVisible()
  await scrollTo(2000)

  await top.getByRole('tab', { name: '消息' }).click()
  await expect(top.getByText('提醒40')).toBeInViewport()
  await scrollTo(100)
  await throughBackground(page)
  await expect.poll(asked).toEqual([2, 2])

  await top.getByRole('tab', { name: '公告' }).click()
  expect(await place()).toBe(2000)
  await expect.poll(asked).toEqual([3, 2])
  await top.getByRole('tab', { name: '消息' }).click()
  expect(await place()).toBe(100)
})

test('each reminder leads to what waits, however old it is', async ({ page, server, signIn, top }) => {
  const { state } = server
  const personId = await placeOf(server, manager)
  // A message of type 50 says all there is.
  const waiting = state.requests.filter(({ kind, steps }) =>
    kind.messages.forApprover !== 50 && steps.some(({ approverId }) => approverId === personId))
  const targets = new Map(waiting.map(({ id, kind, isOlder }) =>
    [`${kind.name}${isOlder ? '（旧）' : ''}`, { type: kind.messages.forApprover, sendId: id }]))
  const sent = { personId, content: '', sentAt: '2026-12-16 09:00:00' }
  state.messages = [...targets].map(([title, target], id) => ({ id: id + 1, title, ...sent, ...target }))

  await signIn(manager, '/pages/notice/index/index?isMessage=1')
  for (const title of targets.keys()) {
    await top.locator('.card').getByText(title, { exact: true }).click()
    await expect(top.getByText(/李大山|吴强/).first()).toBeVisible()
    await page.goBack()
  }
})

test('a message leads to the stage that its reader decides, and to what is decided by now', async ({ page, server, signIn, top }) => {
  const { state } = server
  const tell = async (account: Account, name: string, decided: number, isAgreed = true) => {
    const { kind, id: sendId } = state.requests.find(({ kind, steps }) => kind.name === name
      && steps.filter(({ decision }) => decision?.isAgreed === isAgreed).length === decided)!
    sendMessage(state, await placeOf(server, account), { type: kind.messages.forApprover, title: name, content: '', sendId })
  }
  await tell(manager, '设备费用', 2)
  await tell(manager, '销假', 1, false)
  await tell(administrator, '奖金', 1)

  await signIn(manager, '/pages/notice/index/index?isMessage=1')
  await top.getByText('设备费用').click()
  await expect(top.getByRole('button', { name: '审批', exact: true })).toBeVisible()
  await page.goBack()
  await top.getByText('销假').click()
  await expect(top.getByRole('tab', { name: '已拒绝' })).toHaveAttribute('aria-selected', 'true')
  await expect(top.getByText('当天没有签到')).toBeVisible()

  await signIn(administrator, '/pages/notice/index/index?isMessage=1')
  await top.getByText('奖金').click()
  await expect(top.getByRole('tab', { name: '已同意' })).toHaveAttribute('aria-selected', 'true')
})

test('whoever chooses departments may ask again for projects that did not come', async ({ server, signIn, top }) => {
  server.fail('v5/org-project-node/project', '今天系统维护', 2)
  await signIn(manager, '/pages/notice/remind/remindUser?type=dept&project_id=1')
  await top.getByRole('button', { name: '重新加载' }).click()
  await expect(top.getByRole('treeitem', { name: '钢筋班' })).toBeVisible()
})
