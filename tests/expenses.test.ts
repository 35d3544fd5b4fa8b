import type { Locator, Page } from '@playwright/test'
import { accounts, expect, test } from './app'
import { drawSignature } from './entry'
import { choosePhotos, closeDone, confirmButton, fillIn, pick, row, tap } from './forms'
import type { Server } from './signIn'

const { worker, foreman, manager } = accounts

async function addItem(top: Locator, name: string, num: string, price: string) {
  await top.getByRole('button', { name: '增加明细' }).click()
  await fillIn(top, { 请输入品名: name, 请输入数量: num, 请输入单价: price })
  await tap(top, '确定')
  await expect(top.getByPlaceholder('请输入品名')).toBeHidden()
}

async function choose(top: Locator, label: string, name: string) {
  await row(top, label).click()
  await top.getByText(name, { exact: true }).click()
  await expect(row(top, label).getByRole('textbox')).toHaveValue(new RegExp(name))
}

async function sign(page: Page, top: Locator) {
  await tap(top, '*点击手写签名')
  await drawSignature(page, top)
  await expect(top.getByAltText('手写签名')).toBeVisible()
}

const claims = ({ state }: Server) => state.requests.filter(({ kind }) => kind.name === '费用')

test('diesel paid for on site comes back: claimed, approved along the way of its amount, paid and received', async ({
  page, server, signIn, top,
}) => {
  await signIn(worker)
  await top.getByText('费用申请').click()
  await tap(top, '提交')
  await expect(page.getByText('请添加费用明细')).toBeVisible()
  await choose(top, '费用类别', '冲抵借款')
  await pick(top, '借款单位', '钢筋班')
  await choose(top, '凭证类别', '收据')
  await addItem(top, '记错了', '1', '1')
  await tap(top, '历史借款')
  await top.getByRole('option').first().click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(top.getByText('记错了')).toBeHidden()
  await addItem(top, '柴油 & 机油', '3', '0.1')
  await addItem(top, '柴油', '600', '7.85')
  await expect(top.getByText('5510.30元')).toBeVisible()
  await fillIn(top, { 请填写费用说明: '发电机抢工期' })
  await choosePhotos(top, ['stock-taking', 'quick-entry'])
  await expect(top.getByRole('button', { name: '删除第2项' })).toBeVisible()
  await sign(page, top)

  // The system ends the app, while one more item is being typed.
  await top.getByRole('button', { name: '增加明细' }).click()
  await fillIn(top, { 请输入品名: '手套', 请输入数量: '14,9' })
  await expect(top.locator('.van-field__error-message')).toHaveText(['请输入正确的数量'])
  await page.waitForTimeout(600)
  await page.reload()
  await expect(top.getByPlaceholder('请输入品名')).toHaveValue('手套')
  await tap(top, '关闭')
  await expect(top.getByText('5510.30元')).toBeVisible()
  await expect(top.getByAltText('手写签名')).toBeVisible()
  await expect(top.getByRole('button', { name: '删除第2项' })).toBeVisible()
  server.fail('v5/expense/add', { isLost: 'answer' })
  await tap(top, '提交')
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await tap(top, '提交')
  await closeDone(page)
  await expect(top.getByText('5510.30元')).toHaveCount(1)
  const claim = claims(server).at(-1)!
  expect(claim).toMatchObject({ facts: { borrower: '钢筋班', loanId: expect.any(Number), fileIds: [expect.any(Number), expect.any(Number)] } })
  expect(claim.steps).toHaveLength(2)

  for (const account of [foreman, manager]) {
    const params = encodeURIComponent(JSON.stringify({ id: claim.id, try_recordid: claim.recordId }))
    await signIn(account, `/pages/user/approval/costArvDetailv2?params=${params}`)
    await tap(top, '同意')
    await sign(page, top)
    await confirmButton(page).click()
    await expect(page.getByText('操作成功')).toBeVisible()
  }

  claim.steps[1]!.decision!.at = '2026-12-14 09:00:00'
  await signIn(worker, '/pages/cost/cost')
  await top.getByRole('tab', { name: '费用发放' }).click()
  await tap(top, '已发放')
  await pick(top, '年份', '2026年')
  await top.getByPlaceholder('请输入费用类别').fill('机械用油')
  await expect(top.getByText('无历史记录')).toBeVisible()
  await expect(row(top, '年份').getByText('2026年')).toBeVisible()
  await top.getByPlaceholder('请输入费用类别').fill('借款')
  const paid = top.locator('.card', { hasText: '5510.30元' })
  await paid.getByRole('button', { name: '收到', exact: true }).click()
  await expect(page.locator('.van-dialog')).toContainText(/2026-12-16 申请.*冲抵借款.*已转入工资卡/s)
  await confirmButton(page).click()
  await expect(paid).toBeHidden()
  await tap(top, '已收到')
  await expect(paid).toBeVisible()
})

test('a claim is changed and withdrawn, and a refused one made once more', async ({ page, server, signIn, top }) => {
  await signIn(worker, '/pages/cost/cost')
  await fillIn(top, { 请填写费用说明: '刚写到一半' })
  await top.getByRole('tab', { name: '申请历史' }).click()
  const pending = top.locator('.card', { hasText: '311.00元' })
  await pending.getByRole('button', { name: '修改' }).click()
  await top.getByText('棉纱手套').click()
  await fillIn(top, { 请输入数量: '40' })
  await tap(top, '确定')
  await tap(top, '确定修改')
  await closeDone(page)
  await expect(pending).toBeHidden()
  const changed = top.locator('.card', { hasText: '300.00元' })
  await changed.getByRole('button', { name: '撤销' }).click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(changed.getByText('已撤销')).toBeVisible()

  await top.getByRole('tab', { name: '费用申请' }).click()
  await expect(top.getByPlaceholder('请填写费用说明')).toHaveValue('刚写到一半')
  await top.getByRole('tab', { name: '申请历史' }).click()
  const before = claims(server).length
  await tap(top, '重新申请')
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(top.getByPlaceholder('请填写费用说明')).toHaveValue('去仓库取料')
  await tap(top, '提交')
  await closeDone(page)
  await expect(top.getByText('12.00元')).toHaveCount(2)
  expect(claims(server)).toHaveLength(before + 1)
})

test('an older claim is changed, signed anew and sent to whom its sender chooses', async ({ page, server, signIn, top }) => {
  const claim = claims(server).find(({ isOlder, steps }) => isOlder && steps[0]!.decision?.isAgreed === false)!
  await signIn(worker, `/pages/cost/costHisDetail?id=${claim.id}&costType=1`)
  await expect(top.getByText('合计 ￥93.00')).toBeVisible()

  await signIn(worker, `/pages/cost/costEdit?id=${claim.id}`)
  await top.getByText('出租车').click()
  await fillIn(top, { 请输入单价: '40.05' })
  await tap(top, '确定')
  await sign(page, top)
  await tap(top, '提交')
  await expect(page.getByText('请选择审批人').first()).toBeVisible()
  await tap(top, '选择审批人')
  await top.getByText(foreman.name).click()
  await tap(top, '确定')
  await tap(top, '提交')
  await expect(page.getByText('关闭', { exact: true })).toBeVisible()
  expect(claim).toMatchObject({ facts: { items: [{ name: '出租车', total: '80.10' }] }, steps: [{ approverId: expect.any(Number) }] })
  expect(claim.steps[0]!.decision).toBeUndefined()
})

test('after a lost answer a ride is claimed once, as it was corrected, and the next equal one is another', async ({
  page, server, signIn, top,
}) => {
  const rides = () => claims(server).filter(({ facts }) => (facts as { remark: string }).remark.startsWith('加班'))
    .map(({ facts }) => (facts as { remark: string }).remark)
  const fill = async () => {
    await addItem(top, '出租车', '1', '46.5')
    await fillIn(top, { 请填写费用说明: '加班打车' })
    await sign(page, top)
  }
  const sendInVain = async (isLost: true | 'answer') => {
    server.fail('v5/expense/add', { isLost }, Infinity)
    await tap(top, '提交')
    await expect(page.getByText('请检查您的网络状况')).toBeVisible()
    server.fail('v5/expense/add', {}, 0)
  }
  const send = async (choice?: string) => {
    await tap(top, '提交')
    if (choice) await page.getByText(choice).click()
    await closeDone(page)
    await top.getByRole('tab', { name: '费用申请' }).click()
    await expect(row(top, '费用类别')).toBeInViewport()
  }
  await signIn(worker, '/pages/cost/cost')
  await choose(top, '费用类别', '交通费')
  await choose(top, '凭证类别', '收据')
  const before = rides().length

  await fill()
  await sendInVain('answer')
  await fillIn(top, { 请填写费用说明: '加班打车去仓库' })
  await send('修改上次提交的')
  expect(rides().slice(before)).toEqual(['加班打车去仓库'])

  await fill()
  await sendInVain(true)
  await send()
  expect(rides().slice(before)).toEqual(['加班打车去仓库', '加班打车'])

  // Whoever has seen in the history that it arrived writes the next one into the same form.
  await fill()
  await sendInVain('answer')
  await fillIn(top, { 请填写费用说明: '加班送货' })
  await send('另外提交一份')
  expect(rides().slice(before + 2)).toEqual(['加班打车', '加班送货'])

  // One that was withdrawn doesn't pass for the next.
  await fill()
  await sendInVain('answer')
  await top.getByRole('tab', { name: '申请历史' }).click()
  const last = top.getByRole('tabpanel', { name: '申请历史' }).locator('.card').first()
  await last.getByRole('button', { name: '撤销' }).click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(last).toContainText('已撤销')
  await top.getByRole('tab', { name: '费用申请' }).click()
  await send()
  expect(rides()).toHaveLength(before + 6)

  await fill()
  await sendInVain('answer')
  await signIn(worker, '/pages/cost/cost')
  await expect(row(top, '费用类别').getByRole('textbox')).toHaveValue(/交通费/)
  await expect(top.getByText('46.50元')).toHaveCount(0)
  expect(rides()).toHaveLength(before + 7)
})
