import type { Locator } from '@playwright/test'
import { accounts, expect, test, throughBackground, throughNight } from './app'
import { closeDone, confirmButton, fillIn, row, tap } from './forms'
import { ask } from './requests'

const { administrator, financier, worker, foreman } = accounts

test('a leave is sent with its hours, decided, ended early, and counted', async ({ page, server, signIn, top }) => {
  await signIn(worker, '/pages/user/leave/leave')
  await top.getByText('调休').click()
  await expect(page.getByText('剩余时长不足，无法选择此类型')).toBeVisible()
  await top.getByText('年假', { exact: true }).click()
  await expect(row(top, '开始时间')).toContainText('2026-12-16')
  await throughNight(page)
  await expect(row(top, '开始时间')).toContainText('2026-12-17')
  const length = page.locator('.van-dialog').getByPlaceholder('请输入时长')
  const takeOff = async (days: string, hours: string) => {
    await top.getByText('点击填写请假时长').click()
    await length.first().fill(days)
    await length.last().fill(hours)
    await confirmButton(page).click()
  }
  await takeOff('', '2')
  await expect(top.getByText('2h(0.22天)')).toBeVisible()
  // What was chosen in the evening is meant in the morning, too.
  await throughNight(page)
  await expect(row(top, '结束时间')).toContainText('2026-12-17 09:00')
  await page.reload()
  await takeOff('2', '')
  await expect(top.getByText('18h')).toBeVisible()
  await fillIn(top, { 请输入请假原因: '回老家收麦子 & 看父母' })
  server.fail('v5/dayoff/add', '今天系统维护')
  await tap(top, '提交')
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await page.reload()
  await expect(top.getByPlaceholder('请输入请假原因')).toHaveValue('回老家收麦子 & 看父母')
  server.fail('v5/dayoff/add', { isLost: 'answer' })
  await tap(top, '提交')
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await tap(top, '提交')
  await closeDone(page, '返回')
  // Nobody asks for the same days off twice while the first request still waits.
  await expect(top.getByText('剩余27小时')).toBeVisible()
  const request = server.state.requests.at(-1)
  expect(request).toMatchObject({ facts: { hours: 18, days: 2 } })
  expect(server.state.requests.filter(({ facts }) => (facts as { reason?: string }).reason?.startsWith('回老家收麦子'))).toHaveLength(1)

  const params = encodeURIComponent(JSON.stringify({ ID: request!.id, try_recordid: request!.recordId }))
  await signIn(foreman, `/pages/user/approval/leaveArvDetailv2?params=${params}`)
  await expect(top.getByText(`${worker.name}提交的请假`)).toBeVisible()
  await tap(top, '拒绝')
  await confirmButton(page).click()
  await expect(page.getByText('请简洁说明一下拒绝原因').last()).toBeVisible()
  await page.locator('.van-dialog').getByRole('button', { name: '取消' }).click()
  await expect(page.locator('.van-dialog')).toBeHidden()
  await tap(top, '同意')
  await confirmButton(page).dblclick()
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(server.sent('v5/org-try-record/status')).toHaveLength(1)

  await signIn(worker, '/pages/user/leave/leave')
  await expect(top.getByText('剩余27小时')).toBeVisible()
  await top.getByRole('tab', { name: '请假历史' }).click()
  await expect(top.getByText('已同意')).toBeVisible()
  await tap(top, '销假')
  await tap(top, '提交')
  await closeDone(page, '返回')
  await top.getByText('已同意').click()
  await tap(top, '销假记录')
  await expect(top.getByText('销假记录1')).toBeVisible()

  await signIn(administrator, '/pages/person/leaveOrovertime')
  await expect(top.getByText('2天', { exact: true })).toBeVisible()
  await top.getByRole('button', { name: worker.name }).click()
  await expect(top.getByText('年假2天')).toBeVisible()
  await expect(top.getByText('回老家收麦子 & 看父母')).toBeVisible()
})

test('five days of annual leave can be taken also where the hours of a day are no round number', async ({ server, signIn, top }) => {
  Object.assign(server.state.schemes[0]!, { starttime: '08:00:00', endtime: '17:20:00', hour: 8.33 })
  const week = { DayoffType: 83, StartDate: '2026-12-21 08:00', EndDate: '2026-12-25 17:20', total_Hour: 41.66, Days: 5, Content: '回老家' }
  expect(await ask(server, financier, 'v5/dayoff/add', 1, week)).toMatchObject({ status: 1000 })
  await signIn(financier, '/pages/user/leave/leave')
  await expect(top.locator('.card', { hasText: '年假' }).getByText('0小时', { exact: true })).toBeVisible()
})

test('a draft holds the word, too, that the keyboard goes on with when its page is left', async ({ page, signIn, top }) => {
  await signIn(worker, '/pages/user/overtime/overTimev2')
  const reason = top.getByPlaceholder('请输入加班原因')
  await fillIn(top, { 请输入加班原因: '连夜浇筑' })
  await page.goBack()
  await expect(reason).toHaveCount(0)
  await page.goForward()
  await expect(reason).toHaveValue('连夜浇筑')
})

test('overtime past midnight is sent, withdrawn and changed on the way', async ({ page, server, signIn, top }) => {
  await signIn(worker, '/pages/user/overtime/overTimev2')
  await top.getByText('点击填写加班时长').click()
  const dialog = page.locator('.van-dialog')
  await dialog.getByPlaceholder('请输入时长').fill('1.25')
  await dialog.getByRole('button', { name: '确定', exact: true }).click()
  await expect(page.getByText('时长最多一位小数')).toBeVisible()
  await dialog.getByPlaceholder('请输入时长').fill('8.5')
  await dialog.getByRole('button', { name: '确定', exact: true }).click()
  await expect(top.getByText('8.5h')).toBeVisible()
  // What was chosen in the evening is meant in the morning, too.
  await throughNight(page)
  await fillIn(top, { 请输入加班原因: '连夜浇筑' })
  // A keyboard puts a blank behind each word that is picked from its suggestions.
  for (const word of ['筑box ', 'C30 ']) await page.keyboard.insertText(word)
  await tap(top, '提交')
  await closeDone(page, '返回')
  expect(server.state.requests.at(-1)).toMatchObject({ facts: { hours: 8.5, reason: '连夜浇筑box C30' } })

  const { id } = server.state.users.find(({ phone }) => phone === worker.phone)!
  await signIn(worker, `/pages/person/overtimeDetail?id=${id}&name=${worker.name}`)
  await expect(top.getByText('连夜浇筑')).toBeVisible()
  const file = page.waitForEvent('download')
  await tap(top, '导出')
  expect((await file).suggestedFilename()).toBe(`${worker.name}加班2026-12.csv`)

  await signIn(worker, '/pages/user/overtime/overTimeList')
  await expect(top.getByText('8.5小时')).toBeVisible()
  // On another device.
  Object.assign(server.state.requests.at(-1)!.facts as object, { reason: '连夜浇筑，已改' })
  await tap(top, '修改')
  await expect(row(top, '加班原因').getByRole('textbox')).toHaveValue('连夜浇筑，已改')
  await page.goBack()
  await top.getByText('审批中...').click()
  await top.getByText('加班详情').waitFor()
  await tap(top, '撤销')
  await page.getByText('确定要撤销这条加班吗？').waitFor()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(top.getByText('已撤销')).toBeVisible()
})

test('a request is withdrawn for which that was asked, also when a newer one has taken its place meanwhile', async ({
  page, server, signIn, top,
}) => {
  const work = (Days: number) => ask(server, worker, 'v5/workovertime/add', 2, {
    StartTime: '2026-12-15 18:00', EndTime: `2026-12-15 ${18 + Days}:00`, Days, Reason: '浇筑',
  })
  await work(1)
  await signIn(worker, '/pages/user/overtime/overTimeList')
  await tap(top, '撤销')
  await work(2)
  await throughBackground(page)
  await expect(top.getByText('2小时')).toBeVisible()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(top.getByText('已撤销')).toBeVisible()
  expect(server.state.requests.slice(-2)).toMatchObject([{ isWithdrawn: true }, { isWithdrawn: false }])
})

/** Goes on with the tab key until something has the focus, and presses it. */
async function pressByKeys(control: Locator) {
  const keyboard = control.page().keyboard
  await control.waitFor()
  for (let steps = 0; steps < 50 && !await control.evaluate(element => element.matches(':focus')); steps++) await keyboard.press('Tab')
  await expect(control).toBeFocused()
  await keyboard.press('Enter')
}

test('a leave is sent and agreed to by keyboard alone', async ({ page, server, signIn, top }) => {
  await signIn(worker, '/pages/user/leave/leave')
  await pressByKeys(top.getByRole('link', { name: '事假' }))
  await pressByKeys(row(top, '结束时间').getByRole('button'))
  await expect(top.getByRole('dialog')).toBeFocused()
  for (const key of ['ArrowRight', 'ArrowRight', 'ArrowDown', 'Enter']) await page.keyboard.press(key)
  await expect(top.getByText('18h(2天)')).toBeVisible()
  await pressByKeys(top.getByPlaceholder('请输入请假原因'))
  await page.keyboard.type('回老家')
  await pressByKeys(top.getByRole('button', { name: '提交' }))
  const done = page.getByRole('dialog', { name: '提交成功' })
  await expect(done).toBeFocused()
  await pressByKeys(done.getByRole('button', { name: '返回' }))
  await expect(top.getByRole('tab', { name: '我要请假' })).toBeVisible()

  await signIn(foreman, '/pages/user/approval/leaveArv')
  await pressByKeys(top.getByRole('tab', { name: '待审批' }))
  await page.keyboard.press('ArrowRight')
  await expect(top.getByRole('tab', { name: '已同意' })).toHaveAttribute('aria-selected', 'true')
  await page.keyboard.press('ArrowLeft')
  await pressByKeys(top.getByRole('button', { name: '同意' }).first())
  const decision = top.getByRole('dialog', { name: `审批${worker.name}提交的申请` })
  await expect(decision).toBeFocused()
  for (const name of ['同意', '确定']) await pressByKeys(decision.getByRole('button', { name }))
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(server.state.requests.at(-1)).toMatchObject({ facts: { days: 2 } })
})
