import { centsOf, type Claim } from '../server/features/expenses/expenses'
import { accounts, expect, test, throughBackground } from './app'
import { drawSignature } from './entry'
import { compose } from './fingers'
import { confirmButton, press, tap } from './forms'
import { ask } from './requests'

const { worker, foreman, manager } = accounts

const leave = (day: string, reason: string) => ({
  DayoffType: 81, StartDate: `${day} 07:00`, EndDate: `${day} 17:30`, Days: 1, Day: 1, total_Hour: 9, Hour: 0, Content: reason,
})

test('an approver decides about several leaves at once, and finds them where they belong', async ({ page, server, signIn, top }) => {
  for (const [day, reason] of [['2030-01-02', '办证'], ['2030-01-03', '搬家'], ['2030-01-04', '看病']]) {
    expect(await ask(server, worker, 'v5/dayoff/add', 1, leave(day!, reason!))).toMatchObject({ status: 1000 })
  }
  await signIn(foreman, '/pages/user/approval/leaveArv')
  await tap(top, '全选')
  server.fail('v2/dayoff/examinelist', '今天系统维护')
  await top.getByPlaceholder('搜索').fill(worker.name)
  await top.getByText('重新加载').waitFor()
  await expect(top.getByText('批量审批')).toBeHidden()
  await tap(top, '重新加载')
  await expect(top.getByText('看病')).toBeVisible()
  await tap(top, '批量审批')
  await expect(page.getByText('请至少选择一条')).toBeVisible()
  await tap(top, '全选')
  await top.getByRole('checkbox').first().click()
  await tap(top, '批量审批')
  await expect(top.getByText('审批选中的2人')).toBeVisible()
  await tap(top, '确定')
  await expect(page.getByText('请输入审批意见')).toBeVisible()
  await top.locator('.quick').getByRole('button', { name: '同意' }).click()
  server.fail('v5/org-try-record/status', { delay: 1000 })
  await tap(top, '确定')
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(top.getByText('看病')).toBeVisible()
  await expect(top.getByText('搬家')).toBeHidden()
  await tap(top, '拒绝')
  await top.getByPlaceholder('请简洁说明一下拒绝原因').fill('人手不够')
  server.fail('v2/dayoff/examinelist', '今天系统维护')
  await tap(top, '确定')
  await top.getByText('重新加载').waitFor()
  await expect(top.locator('.card')).toBeHidden()
  await tap(top, '重新加载')
  await expect(top.getByText('暂无数据')).toBeVisible()
  await top.getByRole('tab', { name: '已同意' }).click()
  await expect(top.getByText('搬家')).toBeVisible()
  await top.getByText('搬家').click()
  await expect(top.getByText('审批通过')).toBeVisible()
})

test('a leave that was withdrawn holds up the others only until the list tells', async ({ page, server, signIn, top }) => {
  for (const [day, reason] of [['2030-01-02', '办证'], ['2030-01-03', '搬家'], ['2030-01-04', '看病']]) {
    await ask(server, worker, 'v5/dayoff/add', 1, leave(day!, reason!))
  }
  await signIn(foreman, '/pages/user/approval/leaveArv')
  await top.getByRole('checkbox').nth(0).click()
  await top.getByRole('checkbox').nth(1).click()
  await tap(top, '批量审批')
  await top.getByPlaceholder('请简洁说明一下审批意见').fill('同意')
  server.state.requests.at(-1)!.isWithdrawn = true
  await tap(top, '确定')
  await expect(page.getByText('该申请已审批完毕')).toBeVisible()
  await expect(top.getByText(`审批${worker.name}提交的申请`)).toBeVisible()
  await tap(top, '确定')
  await expect(page.getByText('操作成功')).toBeVisible()

  await top.getByText('办证').click()
  await top.getByText('请假详情').waitFor()
  await tap(top, '同意')
  server.state.requests.at(-3)!.isWithdrawn = true
  const dialog = page.locator('.van-dialog').filter({ visible: true })
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(top.locator('.stamp', { hasText: '已撤销' })).toBeVisible()
  await expect(dialog).toBeHidden()
  await expect(top.getByRole('button', { name: '同意' })).toBeHidden()
  await page.goBack()
  await expect(top.getByText('暂无数据')).toBeVisible()
})

test('whoever signs for a claim that its applicant changes meanwhile reads the new amount, and decides anew', async ({
  page, server, signIn, top,
}) => {
  const earlier = server.state.requests.find(({ kind }) => kind.name === '费用')!
  const { categoryId, voucherId, signatureId } = earlier.facts as Record<string, number>
  const claimTaxi = (total: string, id?: number) => ask(server, worker, 'v5/expense/add', 9, {
    id, type: categoryId, invoice_id: voucherId, signature_xfileid: signatureId,
    detailed: [{ time: '2026-12-15', name: '出租车', unit: '次', num: '1', price: total, total }],
  })
  await claimTaxi('46.50')
  const claim = server.state.requests.at(-1)!
  const sign = async () => {
    await tap(top, '*点击手写签名')
    await drawSignature(page, top)
    await expect(top.getByAltText('手写签名')).toBeVisible()
  }
  await signIn(foreman, '/pages/user/approval/costArv?type=1')
  await top.locator('.card', { hasText: '46.50元' }).getByRole('button', { name: '同意' }).click()
  await sign()
  expect(await claimTaxi('4650', claim.id)).toMatchObject({ status: 1000 })

  await tap(top, '确定')
  await expect(page.getByText('费用金额：46.50元，现为4650.00元')).toBeVisible()
  await page.getByRole('button', { name: '知道了' }).click()
  expect(claim.steps[0]!.decision).toBeUndefined()
  const changed = top.locator('.card', { hasText: '4650.00元' })
  await changed.waitFor()
  // Where it doesn't come again, the server has the last word.
  server.fail('expense/departmentmanager', { isLost: true }, 20)
  await changed.getByRole('button', { name: '同意' }).click()
  await expect(top.getByText('点击手写签名')).toBeVisible()
  await sign()
  await tap(top, '确定')
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(claim.steps[0]!.decision).toMatchObject({ isAgreed: true })
})

test('whoever was slower to decide about a newcomer sees what has become of them', async ({ page, server, signIn, top }) => {
  const entry = server.state.siteEntries.find(({ facts }) => facts.name === accounts.applicant.name)!
  await signIn(manager, '/pages/user/approval/peopleArv')
  // Who has to sign may come later than the list does once more.
  server.fail('v5/labor-entry/detail', { delay: 1000 })
  await tap(top, '全选')
  await tap(top, '批量审批')
  await top.getByText('点击手写签名').waitFor()
  await tap(top, '取消')
  const agree = top.locator('.card', { hasText: accounts.applicant.name }).getByRole('button', { name: '同意' })
  await agree.waitFor()
  const refusal = { id: entry.id, action: 2, reason: '证件过期' }
  expect(await server.as(accounts.administrator.phone).post('v5/labor-entry/approve', refusal)).toMatchObject({ status: 1000 })
  await agree.click()
  await expect(page.getByText('已被处理或撤销')).toBeVisible()
  await expect(top.getByText('证件过期').first()).toBeVisible()
})

test('a decision whose answer got lost is neither asked for again nor sent twice', async ({ page, server, signIn, top }) => {
  await ask(server, worker, 'v5/dayoff/add', 1, leave('2030-01-02', '办证'))
  await signIn(foreman, '/pages/user/approval/leaveArv')
  await top.getByPlaceholder('搜索').tap()
  await compose(page, worker.name)
  await tap(top, '同意')
  // The tap has ended the word, but nothing is searched for behind the dialog.
  await page.waitForTimeout(600)
  await top.getByPlaceholder('请简洁说明一下审批意见').fill('同意')
  server.fail('v5/org-try-record/status', { isLost: 'answer' })
  await tap(top, '确定')
  await expect(top.getByText('暂无数据')).toBeVisible()
  await expect(page.locator('.van-popup').filter({ visible: true })).toHaveCount(0)
})

test('a list stands where its first card just fills the page', async ({ page, signIn, top }) => {
  await signIn(manager, '/pages/user/approval/builders')
  const card = top.locator('.card').first()
  await expect(card).toBeVisible()
  const { y, height } = (await card.boundingBox())!
  // The next one begins below the screen, by less than the room between them.
  await page.setViewportSize({ width: 390, height: Math.round(y + height) - 5 })
  await page.reload()
  await expect(card).toBeVisible()
  await card.getByRole('button', { name: '未在岗' }).click()
  await expect(top.getByRole('dialog')).toBeVisible()
})

test('a long list goes on where it is scrolled to, and tells only those who reach its end', async ({ page, server, signIn, top }) => {
  for (let day = 10; day < 26; day++) await ask(server, worker, 'v5/dayoff/add', 1, leave(`2030-01-${day}`, '探亲'))
  await signIn(foreman, '/pages/user/approval/leaveArv')
  const cards = top.locator('.card')
  const [newest, oldest] = ['2030-01-25 07:00', '2030-01-10 07:00'].map(time => cards.getByText(time))
  await expect(newest!).toBeVisible()
  const end = page.getByText('没有更多了')
  await expect(async () => {
    await cards.last().getByRole('button', { name: '同意' }).scrollIntoViewIfNeeded()
    await expect(oldest!).toBeVisible({ timeout: 300 })
  }).toPass()
  await cards.last().getByRole('button', { name: '同意' }).scrollIntoViewIfNeeded()
  await expect(end).toBeVisible()
  await expect(end).toBeHidden()

  await cards.last().getByRole('button', { name: '同意' }).click()
  await top.getByPlaceholder('请简洁说明一下审批意见').fill('同意')
  await tap(top, '确定')
  await expect(oldest!).toBeHidden()
  await page.waitForTimeout(200)
  await expect(end).toBeHidden({ timeout: 1 })

  // What is decided goes and the rest stays, though the list can't be loaded again.
  server.fail('v2/dayoff/examinelist', { isLost: true }, Infinity)
  await cards.last().getByRole('button', { name: '同意' }).click()
  await top.getByPlaceholder('请简洁说明一下审批意见').fill('同意')
  await tap(top, '确定')
  await expect(top.getByText('加载失败')).toBeVisible()
  await expect(cards.getByText('2030-01-11 07:00')).toBeHidden()
  await expect(cards.getByText('2030-01-12 07:00')).toBeVisible()
})

test('somebody agrees to an older request and names who comes next', async ({ page, server, signIn, top }) => {
  await signIn(manager, '/pages/user/approval/overtimeArv')
  server.fail('v2/app/workOverTime/batchApprovalUser', { body: { status: 1000, data: [] } })
  await tap(top, '同意')
  await expect(page.getByText('审批流程加载失败，请重试')).toBeVisible()
  // On a narrow phone the last line stands close to the buttons.
  await page.setViewportSize({ width: 320, height: 844 })
  await top.getByText('抢工期').tap()
  const sheet = page.locator('.van-popup')
  for (const text of ['已选1个下一审批人', '请选择下一审批人', '已选1个下一审批人']) {
    await top.getByRole('button', { name: '选择下一审批人', exact: true }).click()
    await sheet.getByText(`${foreman.name}（负责人）`).click()
    await sheet.getByRole('button', { name: '确定' }).click()
    await expect(top.getByText(text)).toBeVisible()
  }
  await tap(top, '同意')
  await confirmButton(page).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  const overtime = server.state.requests.find(({ kind }) => kind.name === '加班')
  expect(overtime!.steps).toMatchObject([{ decision: { isAgreed: true } }, { approverId: expect.any(Number) }])
})

test('part of an older leave is handed back', async ({ page, server, signIn, top }) => {
  const request = server.state.requests.find(({ kind, isOlder }) => isOlder && kind.name === '请假')!
  const { from } = request.facts as { from: string }
  const day = from.slice(0, 10)
  await signIn(manager, '/pages/user/approval/leaveArv')
  await top.getByText('家中有事').click()
  await top.getByText('审批处理中...').waitFor()
  await tap(top, '同意')
  await confirmButton(page).click()
  await page.getByText('操作成功').waitFor()

  await signIn(worker, `/pages/user/leave/leaveDetail?id=${request.id}`)
  await expect(top.getByText('审批已通过')).toBeVisible()
  await tap(top, '销假')
  const dialog = page.locator('.van-dialog')
  await dialog.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('请选择销假日期')).toBeVisible()
  for (const hint of ['开始时间', '结束时间']) {
    await dialog.getByText(hint).click()
    await page.getByText('确认').filter({ visible: true }).click()
    await expect(dialog.getByText(hint)).toBeHidden()
    await expect(page.getByText('确认').filter({ visible: true })).toHaveCount(0)
  }
  server.fail('v2/app/dayoff/absenceStore', { isLost: 'answer' })
  await dialog.getByRole('button', { name: '提交' }).click()
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await dialog.getByRole('button', { name: '提交' }).click()
  await expect(top.getByText(`销假时间：${day} 07:00 至 ${day} 17:30`)).toBeVisible()
  await expect(top.getByText('（审批中）')).toBeVisible()

  await page.goBack()
  await tap(top, '销假')
  await expect(dialog.getByText('已销假')).toBeVisible()
})

test('the end of a leave is signed for', async ({ page, server, signIn, top }) => {
  const day = server.state.now().add(3, 'day').format('YYYY-MM-DD')
  await ask(server, worker, 'v5/dayoff/add', 1, leave(day, '办证'))
  const request = server.state.requests.at(-1)!
  await server.as(foreman.phone).post('v5/org-try-record/status', { list: [{ try_recordid: request.recordId }], status: 1 })
  const rest = { dayoff_id: request.id, StartDate: `${day} 13:00`, EndDate: `${day} 17:30`, minute_num: 270 }
  expect(await ask(server, worker, 'v5/dayoff-leaves/add', 4, rest)).toMatchObject({ status: 1000 })

  await signIn(foreman, '/pages/user/cancelLeave/cancelLeave')
  await tap(top, '同意')
  await confirmButton(page).click()
  await expect(page.getByText('请您先签名')).toBeVisible()
  await tap(top, '*点击手写签名')
  // Who signs with a mouse may go on without it.
  await top.locator('canvas').hover()
  await page.mouse.down()
  await page.mouse.move(150, 700, { steps: 5 })
  await page.mouse.up()
  await press(top, '确认')
  await page.getByLabel('说明').fill('好')
  await confirmButton(page).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(request.facts).toMatchObject({ to: `${day} 13:00`, hours: 4.5 })
  expect(server.state.messages.at(-1)).toMatchObject({ type: 47, sendId: request.id })
})

test('a newcomer is let in with a signature, another is turned down with a reason', async ({ page, server, signIn, top }) => {
  const [first, second] = server.state.siteEntries.filter(({ pending }) => pending > 1)
  await signIn(accounts.administrator, `/pages/user/approval/peopleArv?service_id=${first!.id}`)
  await top.getByText(`${first!.facts.name}提交的入场`).waitFor()
  await top.locator('.card', { hasText: first!.facts.name }).getByRole('button', { name: '同意' }).click()
  const dialog = page.locator('.van-dialog')
  await expect(dialog.getByText('入场审批签名')).toBeVisible()
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('请您先签名')).toBeVisible()
  await tap(top, '*点击手写签名')
  await drawSignature(page, top)
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(top.getByText('入场详情')).toBeVisible()
  expect(first).toMatchObject({ pending: 0, decision: { signature: expect.stringContaining('data:image/') } })
  await page.goBack()
  await top.getByRole('tab', { name: '待审批' }).click()

  await top.getByText(`${second!.facts.name}提交的入场`).waitFor()
  await top.locator('.card', { hasText: second!.facts.name }).getByText(second!.facts.id_number!).click()
  await top.getByText('入场详情').waitFor()
  await tap(top, '拒绝')
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('请填写拒绝原因').last()).toBeVisible()
  await dialog.getByRole('textbox').fill('证件过期')
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(top.getByText('已拒绝').first()).toBeVisible()
  expect(second).toMatchObject({ pending: 0, refusal: '证件过期' })
})

test('what became of a resignation is read in the history, also after a reload', async ({ page, server, signIn, top }) => {
  const steps = server.state.processes.filter(({ type }) => type === 7).flatMap(({ published }) => published.flatMap(({ nodes }) => nodes))
  for (const { approvers } of steps) approvers?.ids.splice(1)
  expect(await ask(server, worker, 'v2/app/user/dimissionPost', 7, { content: '回老家' })).toMatchObject({ status: 1000 })
  await signIn(foreman)
  await top.getByText('审批', { exact: true }).click()
  await top.getByText('人员审批').click()
  await tap(top, '拒绝')
  const dialog = page.locator('.van-dialog')
  await expect(dialog.getByText(`${worker.name}提交的离职`)).toBeVisible()
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(top.getByText('暂无数据')).toBeVisible()
  await top.getByRole('tab', { name: '审批历史' }).click()
  await tap(top, '点击查看审批详情')
  await expect(top.getByText('意见：拒绝', { exact: true })).toBeVisible()
  await page.reload()
  await expect(top.getByText('意见：拒绝', { exact: true })).toBeVisible()
  await expect(top.getByText('回老家')).toBeVisible()
})

test('a message shows the cancellation that it is about, and then the others that wait', async ({ page, server, signIn, top }) => {
  const { id } = server.state.requests.filter(({ kind }) => kind.name === '销假').at(-1)!
  await signIn(manager, `/pages/user/cancelLeave/cancelLeave?id=${id}`)
  await expect(top.locator('.card')).toHaveCount(1)
  await tap(top, '拒绝')
  await page.getByLabel('说明').fill('已排班')
  await confirmButton(page).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(top.getByRole('button', { name: '拒绝' })).toHaveCount(1)
})

test('shifts are looked through, and their hours corrected afterwards', async ({ page, server, signIn, top }) => {
  const shifts = server.state.signIns.filter(({ leaderPersonId, end }) => leaderPersonId && end).slice(-2)
  for (const shift of shifts) delete shift.review
  await signIn(manager, '/pages/user/approval/builders')
  await expect(top.getByRole('checkbox')).toHaveCount(2)
  const dialog = page.locator('.van-dialog')
  const [faster] = shifts
  faster!.review = { isOnDuty: true, hours: 9, remark: '', reviewer: '陈志远' }
  await top.getByRole('button', { name: '未在岗' }).last().click()
  await expect(page.getByText('已被处理或撤销')).toBeVisible()
  await expect(dialog.filter({ visible: true })).toHaveCount(0)
  await expect(top.getByRole('checkbox')).toHaveCount(1)
  delete faster!.review
  await page.reload()
  await expect(top.getByRole('checkbox')).toHaveCount(2)

  await tap(top, '全选')
  await tap(top, '批量审批')
  await dialog.getByText('在岗', { exact: true }).click()
  await dialog.getByPlaceholder('请输入在岗时长').first().fill('')
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('在岗时长不可为空')).toBeVisible()
  await dialog.getByPlaceholder('请输入在岗时长').first().fill('75')
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('请输入正确在岗时长')).toBeVisible()
  await dialog.getByPlaceholder('请输入在岗时长').first().fill('7.5')
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(top.getByText('暂无数据')).toBeVisible()
  expect(shifts.map(({ review }) => review?.hours)).toContain(7.5)

  await top.getByRole('tab', { name: '已审查' }).click()
  await top.getByText('7.5小时').click()
  await dialog.getByPlaceholder('请输入在岗时长').last().fill('8')
  await dialog.last().getByRole('button', { name: '确定' }).click()
  await expect.poll(() => shifts.map(({ review }) => review?.hours)).toContain(8)
})

test('a month of somebody late is looked through day by day, another agreed to as a whole', async ({ page, server, signIn, top }) => {
  const { state } = server
  const workerId = state.users.find(({ phone }) => phone === worker.phone)!.id
  const onSite = state.persons.filter(({ projectId, identityId }) =>
    projectId && state.identities.find(({ id }) => id === identityId)!.userId === workerId).map(({ id }) => id)
  const month = state.now().subtract(1, 'month').format('YYYY-MM')
  const [agreed, rejected, corrected, rest] = state.signIns.filter(({ personId }) => onSite.includes(personId))
  for (const [index, signIn] of [agreed!, rejected!, corrected!, rest!].entries()) {
    const day = `${month}-0${index + 2}`
    Object.assign(signIn, { startedAt: `${day} 07:42:10`, end: { ...signIn.end, at: `${day} 17:40:00` } })
  }
  const about = { userid: workerId, username: worker.name, year: month.slice(0, 4), month: month.slice(5) }
  await signIn(manager, `/pages/user/approval/signInArvOneNew?${new URLSearchParams(about as never)}`)

  const days = top.locator('.card', { has: page.getByRole('checkbox') })
  await expect(days).toHaveCount(4)
  await expect(days.last()).toContainText('07:42/00:42:10')
  await tap(top, '拒绝')
  await expect(page.getByText('请至少选择一项')).toBeVisible()

  await days.nth(2).getByRole('checkbox').click()
  await days.nth(3).getByRole('checkbox').click()
  await expect(top.getByRole('button', { name: '拒绝' })).toBeHidden()
  await days.nth(3).getByRole('checkbox').click()
  await tap(top, '拒绝')
  const dialog = page.locator('.van-dialog').filter({ visible: true })
  await dialog.getByRole('textbox').fill('没有到岗')
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(days).toHaveCount(3)
  expect(rejected!.check).toMatchObject({ isAgreed: false, remark: '没有到岗' })

  await days.nth(1).getByRole('button', { name: '签到时间' }).click()
  await page.getByText('确认').filter({ visible: true }).click()
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('请输入更改原因')).toBeVisible()
  await dialog.getByRole('textbox').fill('手机没电')
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(dialog).toBeHidden()
  expect(corrected!.startedAt).toBe(`${month}-04 07:42:00`)

  await days.first().getByRole('checkbox').click()
  await tap(top, '同意')
  rest!.check = { isAgreed: true, remark: '', checkerName: accounts.administrator.name }
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(days).toHaveCount(2)
  await expect(dialog).toBeHidden()
  rest!.check = undefined

  await days.last().getByRole('checkbox').click()
  await tap(top, '同意')
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(days).toHaveCount(2)
  expect(agreed!.check).toMatchObject({ isAgreed: true })

  rest!.startedAt = `${state.now().format('YYYY-MM-DD')} 07:42:10`
  await signIn(manager, '/pages/user/approval/signInArv')
  await tap(top, '同意')
  await expect(page.getByText('请至少选择一个人')).toBeVisible()

  // Nobody agrees to those who stood there before a search that got lost.
  server.fail('signed/getusersigned', { isLost: true }, Infinity)
  await top.getByPlaceholder('请输入搜索内容').fill(worker.name)
  await expect(top.getByText('加载失败')).toBeVisible()
  await expect(top.getByText('全选')).toBeHidden()
  server.fail('signed/getusersigned', '', 0)
  await top.getByText('搜索', { exact: true }).click()
  await top.getByText('全选').click()
  await tap(top, '同意')
  await confirmButton(page).click()
  await expect(top.getByText('没有找到待审核的人')).toBeVisible()
  await top.getByPlaceholder('请输入搜索内容').fill('')
  await expect(top.getByText('您本月已经全部审核完啦~')).toBeVisible()
  await tap(top, '查看上个月')
  await expect(top.getByText(worker.name)).toBeVisible()
  expect(rest!.check).toMatchObject({ isAgreed: true })
})

test('what people have spent is signed for or turned down, and the hub counts the rest', async ({ page, server, signIn, top }) => {
  const claims = server.state.requests.filter(({ kind }) => kind.name === '费用')
  const [second, first] = claims.slice(-2)
  const older = claims.find(({ isOlder, steps }) => isOlder && steps.length === 1 && !steps[0]!.decision)!
  await signIn(manager)
  await top.getByText('审批', { exact: true }).click()
  await top.getByText('费用审批（5条待审批）', { exact: true }).click()

  // What is signed for one of them never goes out with others.
  await top.locator('.card', { hasText: '311.00元' }).getByRole('button', { name: '同意' }).click()
  await expect(top.locator('.bottom-sheet')).toContainText('311.00元')
  await tap(top, '*点击手写签名')
  await drawSignature(page, top)
  await tap(top, '取消')
  await tap(top, '全选')
  await tap(top, '批量审批')
  await expect(top.getByText('审批选中的2人')).toBeVisible()
  await tap(top, '需要采购')
  await tap(top, '确定')
  await expect(page.getByText('需要手写签名')).toBeVisible()
  await tap(top, '*点击手写签名')
  await drawSignature(page, top)
  server.fail('worklog/imgaddpost', { body: { status: 1000, data: {} } })
  await tap(top, '确定')
  await expect(page.getByText('操作失败，请重试')).toBeVisible()
  expect(server.sent('v5/expense/status')).toEqual([])
  await tap(top, '确定')
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(top.locator('.card', { hasText: '311.00元' })).toBeHidden()
  for (const { steps } of [first!, second!]) {
    expect(steps[0]!.decision).toMatchObject({ isAgreed: true, reason: '需要采购', signature: expect.any(String) })
  }

  await top.locator('.card', { hasText: '192.00元' }).getByRole('button', { name: '同意' }).click()
  await tap(top, '*点击手写签名')
  await drawSignature(page, top)
  await tap(top, '确定')
  await expect(page.getByText('请选择审批人')).toBeVisible()
  await top.getByText('拒绝', { exact: true }).last().click()
  await top.getByPlaceholder('请简洁说明一下拒绝原因').fill('请附收据')
  await tap(top, '确定')
  await expect(top.locator('.card', { hasText: '192.00元' })).toBeHidden()
  expect(older.steps[0]!.decision).toMatchObject({ isAgreed: false, reason: '请附收据' })
  await top.getByRole('tab', { name: '已拒绝' }).click()
  await expect(top.locator('.card', { hasText: '192.00元' })).toBeVisible()
  await page.goBack()
  await expect(top.getByText('费用审批（2条待审批）', { exact: true })).toBeVisible()
})

test('whoever agrees to an older claim chooses who comes next before signing', async ({ page, server, signIn, top }) => {
  const claim = server.state.requests.find(({ kind, isOlder, steps }) =>
    kind.name === '费用' && isOlder && steps.length === 1 && !steps[0]!.decision)!
  await signIn(manager, `/pages/user/approval/costArvDetail?id=${claim.id}&costType=1&dType=1`)
  await tap(top, '审批')
  const dialog = page.locator('.van-dialog')
  await expect(dialog.getByText('请选择审批人')).toBeVisible()
  await expect(dialog.getByText('点击手写签名')).toBeHidden()
})

test('an expense is signed for once on its own page, though it has to be sent again', async ({ page, server, signIn, top }) => {
  await signIn(manager, '/pages/user/approval/costArv?type=1')
  const claim = server.state.requests.filter(({ kind }) => kind.name === '费用').at(-1)!
  await top.getByText('311.00元').click()
  await expect(top.getByText('合计 ￥311.00')).toBeVisible()
  await tap(top, '同意')
  const dialog = page.locator('.van-dialog').filter({ visible: true })
  const confirm = dialog.getByRole('button', { name: '确定' })
  await confirm.click()
  await expect(page.getByText('请您先签名')).toBeVisible()
  await tap(top, '*点击手写签名')
  await drawSignature(page, top)
  server.fail('worklog/imgaddpost', { body: 'Bad Gateway', httpStatus: 502 })
  await confirm.click()
  await expect(page.getByText('操作失败，请重试')).toBeVisible()
  expect(server.sent('v5/expense/status')).toEqual([])

  server.fail('v5/expense/status', '今天系统维护')
  await confirm.click()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await confirm.click()
  await expect(top.getByRole('tab', { name: '待审批' })).toBeVisible()
  await expect(top.getByText('311.00元')).toBeHidden()
  expect(claim.steps[0]!.decision).toMatchObject({ isAgreed: true })
})

test('what a device has cost goes back from finance to the general manager', async ({ page, server, signIn, top }) => {
  const cost = server.state.requests.find(({ kind, steps }) => kind.name === '设备费用' && steps[1]!.decision?.isAgreed && !steps[2]!.decision)!
  const dialog = page.locator('.van-dialog').filter({ visible: true })
  await signIn(manager, '/pages/user/approval/costArv?type=2')
  await top.locator('.card', { hasText: '450元' }).getByRole('button', { name: '同意' }).click()
  await tap(top, '审批')
  await dialog.getByText('拒绝', { exact: true }).click()
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('请输入拒绝原因')).toBeVisible()
  await dialog.getByRole('textbox').fill('金额不符')
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(top.getByText('财务费用审批')).toBeVisible()
  await expect(top.getByText('450元')).toBeHidden()

  await page.goBack()
  await signIn(manager, `/pages/user/approval/costArvDetailDevice?id=${cost.id}&costType=2&dType=1`)
  await expect(top.getByText('（已驳回）')).toBeVisible()
  await top.getByRole('button', { name: '审批意见' }).last().click()
  await expect(page.getByText('金额不符')).toBeVisible()
  await page.getByRole('button', { name: '确定' }).click()
  await tap(top, '驳回')
  await tap(top, '*点击手写签名')
  await drawSignature(page, top)
  server.fail('v2/app/expense/departmentManagerCheck', '服务器繁忙')
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('操作失败，请重试')).toBeVisible()
  await dialog.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(cost.steps[1]!.decision).toMatchObject({ isAgreed: true, signature: expect.any(String) })
})

test('a message leads to its order among a thousand, and only the cards in sight are drawn', async ({ server, signIn, top }) => {
  const entry = server.state.siteEntries.find(({ pending }) => pending > 1)!
  for (let number = 1; number <= 1000; number++) {
    server.state.siteEntries.push({ ...entry, id: 90000 + number, facts: { ...entry.facts, name: `新人${number}` } })
  }
  await signIn(accounts.administrator, '/pages/user/approval/peopleArv?service_id=90700')
  await expect(top.getByText('新人700提交的入场')).toBeInViewport()
  expect(await top.locator('.card').count()).toBeLessThan(20)
})

test('claims that come in above move no other from under the finger', async ({ page, server, signIn, top }) => {
  const { state } = server
  const claim = state.requests.find(({ kind, facts }) => kind.name === '费用' && centsOf(facts as Claim['facts']) === 31100)!
  const { items: [item], ...facts } = claim.facts as Claim['facts']
  const add = (total: string) => state.add(state.requests, {
    ...claim, id: state.newId(), facts: { ...facts, items: [{ ...item, total }] },
  })
  for (const total of ['701.00', '702.00', '703.00', '704.00', '705.00', '706.00']) add(total)
  await signIn(manager, '/pages/user/approval/costArv?type=1')
  const card = top.getByText('703.00元')
  await card.scrollIntoViewIfNeeded()
  const place = async () => Math.round((await card.boundingBox())!.y)
  const before = await place()
  add('799.00')
  await throughBackground(page)
  await expect(top.getByText('799.00元')).toBeAttached()
  await expect.poll(place).toBe(before)
})
