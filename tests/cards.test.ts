import { accounts, expect, test } from './app'
import { drag } from './fingers'
import { pick, tap } from './forms'

const { manager } = accounts

test('a ticket is corrected, two loads become one and two again, and the statistics follow', async ({ page, server, signIn, top }) => {
  await signIn(manager, '/pages/card/receive/receive')
  const ticket = top.getByRole('textbox', { name: '小票数量(吨)' })
  await expect(ticket).toHaveCount(4)
  await expect(top.getByRole('row', { name: '汇总' }).first()).toContainText('59.80')
  await ticket.nth(1).fill('15.5')
  server.fail('v2/app/device/addReceiptMaterialBalance', 'refused')
  await top.getByRole('columnheader').first().click()
  await expect(ticket.nth(1)).toHaveValue('15.5')
  await ticket.nth(1).fill('15.25')
  await top.getByRole('columnheader').first().click()
  await expect(top.getByRole('row', { name: '汇总' }).first()).toContainText('60.25')

  const load = top.getByRole('checkbox')
  await load.nth(1).click()
  await load.nth(3).click()
  await expect(top.getByText('请选择相同的类别')).toBeVisible()
  await load.nth(3).click()
  await load.nth(2).click()
  // The list comes again under the question.
  await ticket.nth(1).fill('15')
  await tap(top, '合并')
  await expect(page.getByText('确定要合并这 2 条数据吗？')).toBeVisible()
  await expect(top.getByRole('row', { name: '汇总' }).first()).toContainText('60.00')
  await tap(page.locator('.van-dialog'), '确定')
  await expect(ticket).toHaveCount(3)
  await expect(ticket.nth(1)).toHaveValue('30')

  await tap(top, '收料统计')
  await expect(top.getByText('收料总计：101.10 吨')).toBeVisible()
  await top.locator('.van-field').nth(1).click()
  await page.getByRole('option', { name: '太仓浏河砂石码头' }).click()
  await expect(top.getByText('收料总计：41.30 吨')).toBeVisible()
  await page.goBack()
  await load.nth(1).click()
  await tap(top, '取消合并')
  await tap(page.locator('.van-dialog'), '确定')
  await expect(ticket).toHaveCount(4)
})

test('tickets typed quicker than the server answers are all saved', async ({ server, signIn, top }) => {
  await signIn(manager, '/pages/card/receive/receive')
  const ticket = top.getByRole('textbox', { name: '小票数量(吨)' })
  server.fail('v2/app/device/addReceiptMaterialBalance', { delay: 500 }, 2)
  await ticket.nth(0).fill('31')
  await ticket.nth(1).fill('16')
  await ticket.nth(2).fill('17')
  await expect(top.getByRole('row', { name: '汇总' }).first()).toContainText('62.00')
  await expect(ticket.nth(2)).toHaveValue('17')
  await ticket.nth(2).blur()
  await expect(top.getByRole('row', { name: '汇总' }).first()).toContainText('64.00')
})

test('a half-typed ticket waits while another app is in front, and stays with its load when others come in', async ({
  page, server, signIn, top,
}) => {
  await signIn(manager, '/pages/card/receive/receive')
  const ticket = top.getByRole('textbox', { name: '小票数量(吨)' })
  const saved = () => server.sent('v2/app/device/addReceiptMaterialBalance').map(({ params }) => params.balance)
  await ticket.first().fill('3')
  // The window loses the focus, the field stays the window's active one.
  await page.evaluate(() => document.activeElement!.dispatchEvent(new FocusEvent('blur')))
  expect(saved()).toEqual([])

  const [load] = server.state.tankLoads
  server.state.tankLoads.push({ ...load!, id: server.state.newId() }, { ...load!, id: server.state.newId() })
  server.fail('v2/app/device/addReceiptMaterialBalance', { delay: 1500 })
  await page.keyboard.type('1')
  await ticket.last().fill('4')
  await expect(ticket.first()).not.toBeEditable()
  await expect(ticket).toHaveCount(6)
  await page.keyboard.type('2.85')
  await ticket.last().press('Enter')
  await expect(top.getByRole('row', { name: '河沙汇总' })).toContainText('42.85')
  expect(saved()).toEqual([31, 42.85])
})

test('a ticket that isn\'t saved looks so until the next query; one that is shows at once', async ({ page, server, signIn, top }) => {
  await signIn(manager, '/pages/card/receive/receive')
  const ticket = top.getByRole('textbox', { name: '小票数量(吨)' })
  server.fail('v2/app/device/addReceiptMaterialBalance', 'refused')
  await ticket.nth(1).fill('99')
  await ticket.nth(1).blur()
  await expect(ticket.nth(1)).toHaveAttribute('aria-invalid', 'true')
  await tap(top, '查询')
  await expect(ticket.nth(1)).toHaveValue('15')

  server.fail('v2/app/device/receiptMaterial', 'refused')
  await ticket.nth(1).fill('16')
  await ticket.nth(1).blur()
  await expect(ticket.nth(1)).toBeEditable()
  await expect(ticket.nth(1)).toHaveValue('16')
  // The list still says so, the server doesn't.
  await ticket.nth(1).fill('15')
  await ticket.nth(1).blur()
  const saved = () => server.sent('v2/app/device/addReceiptMaterialBalance').length
  await expect.poll(saved).toBe(3)

  // As on phones that don't tell when a field goes.
  await page.evaluate(() => window.addEventListener('blur', event => event.stopImmediatePropagation(), true))
  await ticket.first().fill('33')
  await page.goBack()
  await expect.poll(saved).toBe(4)
})

test('the project chosen on one page holds on all, and a card shows who drew what', async ({ page, signIn, top }) => {
  await signIn(manager, '/pages/card/device/device')
  await expect(top.locator('.card', { hasText: 'LG-03' })).toContainText('当前设备罐内余料不足，请及时补充')
  await top.getByRole('button', { name: '云栖苑' }).click()
  await page.getByText('胜辛路综合管廊').click()
  await expect(top.getByText('LG-11')).toBeVisible()

  await signIn(manager, '/pages/card/materialcard/materialcard')
  await expect(top.getByText('K0511001')).toBeVisible()
  await top.getByRole('button', { name: '胜辛路' }).click()
  await page.getByText('云栖苑').click()
  await expect(top.locator('.card').last()).toContainText('已退卡')
  await top.locator('.card', { hasText: 'K0418001' }).getByRole('button').click()
  await page.getByRole('menuitem', { name: '使用情况' }).click()
  await expect(top.getByText('出货历史记录(总出货量6.80吨)')).toBeVisible()
  await expect(top.getByRole('row')).toHaveCount(4)

  await page.goBack()
  await signIn(manager, '/pages/card/shipment/shipment')
  await top.locator('.card', { hasText: 'LG-01' }).getByText('查看详情').click()
  await expect(top.getByText('（已退卡）')).toBeVisible()
  await top.getByText('使用情况').first().click()
  await expect(top.getByText('总出货量4.4吨')).toBeVisible()
})

test('the overview leads to the statistics of the project that it shows', async ({ page, server, signIn, top }) => {
  await signIn(manager, '/pages/card/summary/summary')
  const tank = (number: string) => top.getByRole('tabpanel', { name: '材料统计汇总' }).getByRole('row', { name: number })
  await top.getByRole('tab', { name: '材料统计汇总' }).click()
  await expect(tank('LG-01')).toBeVisible()
  await top.getByRole('tab', { name: '总览' }).click()
  await top.getByRole('button', { name: '云栖苑' }).click()
  await page.getByText('胜辛路综合管廊').click()
  await expect(top.locator('.card')).toHaveCount(1)
  await tap(top, '全部')
  await expect(tank('LG-11')).toBeVisible()
  expect(server.sent('v2/app/device/materialSummaryList').at(-1)!.params).toMatchObject({ materialmain_id: 1 })
  await expect(top.getByRole('tabpanel', { name: '材料统计汇总' })).toContainText('胜辛路综合管廊（二期），水泥')
  await top.getByRole('tabpanel', { name: '材料统计汇总' }).getByText('筛选').click()
  await pick(top, '项目名称', '云栖苑A&B地块住宅')
  await tap(top, '查询')
  await expect(tank('LG-01')).toBeVisible()

  await top.getByRole('tab', { name: '用户统计' }).click()
  const table = top.getByRole('tabpanel', { name: '用户统计' }).locator('.frame')
  // Until the tab has slid in.
  await table.hover()
  const { x, y } = (await table.boundingBox())!
  const aside = () => table.evaluate(({ scrollLeft }) => scrollLeft)
  const before = await aside()
  await drag(page, { from: [x + 300, y + 60], to: [x + 100, y + 60] })
  await expect(top.getByRole('tab', { name: '用户统计' })).toHaveAttribute('aria-selected', 'true')
  expect(await aside()).toBeGreaterThan(before)
})
