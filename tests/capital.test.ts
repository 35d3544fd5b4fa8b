import { functionGroups } from '../server/features/organisation/functions'
import { grant } from '../server/features/organisation/rights'
import { accounts, expect, test, throughNight } from './app'
import { choosePhotos, closeDone, confirmButton, fillIn, pick, pickDate, row, tap } from './forms'
import { countLines, enlargeLetters } from './letters'

const { administrator, financier, worker } = accounts

test('what a project is worth is agreed, settled, invoiced and paid, and card, overview and list agree', async ({
  page, server, signIn, top,
}) => {
  const { id } = server.state.projects.find(({ name }) => name.startsWith('胜辛路'))!
  await signIn(financier, `/pages/project/capital/newCap?id=${id}`)
  await tap(top, '填写合同')
  await pick(top, '总包单位', '上海筑衡建设集团有限公司')
  await expect(top.getByRole('option')).toHaveCount(0)
  await pick(top, '分包单位', '上海砺行建筑劳务有限公司')
  await tap(top, '确定')
  await expect(top.getByText('请将合同金额填写完整')).toBeVisible()
  await row(top, '合同金额').getByRole('textbox').fill('1200000,5')
  await tap(top, '确定')
  await expect(top.getByText('请输入正确的合同金额')).toBeVisible()
  await row(top, '合同金额').getByRole('textbox').fill('1200000.5')
  await tap(top, '确定')
  await closeDone(page)
  await expect(top.getByText('￥ 1200000.5')).toBeVisible()

  await top.getByText('投标保证金').click()
  const bond = page.locator('.van-dialog', { hasText: '投标保证金' })
  await bond.getByRole('textbox').fill('.')
  await tap(bond, '确定')
  await expect(page.getByText('请输入正确的金额')).toBeVisible()
  await bond.getByRole('textbox').fill('12000.5')
  await tap(bond, '确定')
  await expect(top.getByText('￥ 12000.5')).toBeVisible()

  await tap(top, '+ 添加结算额')
  await top.getByRole('button', { name: '再加一个结算额' }).click()
  await row(top, '结算金额').getByRole('textbox').fill('100')
  server.fail('projectsettlement/add', { isLost: 'answer' })
  await tap(top, '确定')
  await row(top, '结算金额').getByRole('textbox').fill('1000')
  await tap(top, '确定')
  await closeDone(page)
  await expect(top.getByText(/^结算额/)).toHaveCount(1)
  await top.getByText('发票', { exact: true }).click()
  await tap(top, '新增发票')
  await choosePhotos(top, ['quick-entry'])
  await expect(row(top, '发票号').getByRole('textbox')).toHaveValue('03315582')
  await row(top, '发票金额').getByRole('textbox').fill('600.1')
  await tap(top, '确定')
  await closeDone(page)
  await expect(top.getByText('￥ 600.1')).toBeVisible()
  await page.goBack()
  await top.getByText('回款', { exact: true }).click()
  await expect(top.getByRole('button', { name: '新增回款' })).toBeHidden()

  await signIn(administrator, `/pages/project/capital/newCap?id=${id}`)
  await top.getByText('回款', { exact: true }).click()
  await tap(top, '新增回款')
  await fillIn(top, { 请填写回款金额: '1000.2' })
  await tap(top, '选择')
  await top.getByRole('option', { name: '进度款' }).click()
  await pickDate(top, '到期日期')
  await tap(top, '确定')
  await closeDone(page)
  await page.goBack()
  await expect(top.getByText('100.02%')).toBeVisible()

  await signIn(administrator, '/pages/project/capital/seeCapital')
  await expect(top.getByRole('row', { name: /胜辛路/ })).toContainText('-0.2')
  const file = page.waitForEvent('download')
  await tap(top, '导出报表')
  await file
})

test('the overview opens with whole amounts', async ({ server, signIn, top }) => {
  server.state.settlements[0]!.money = 12544452
  await signIn(administrator, '/pages/project/capital/seeCapital')
  const edges = async (name: string | RegExp) => {
    const { x, width } = (await top.getByRole('cell', { name }).boundingBox())!
    return { start: x, end: x + width }
  }
  await expect.poll(async () => (await edges('12,544,452')).start - (await edges(/云栖苑/)).end).toBeGreaterThanOrEqual(-1)
})

test('whoever may only see the money finds no way to change it, and the server takes none', async ({ page, server, signIn, top }) => {
  const { state } = server
  const { id } = state.projects[0]!
  expect(await server.as(worker.phone).get('userworkmonth/cost', { proid: id })).toMatchObject({ status: 1001 })
  const projects = Object.values(functionGroups).flat().find(({ ImgName }) => ImgName === 'xiangmuguanli')!
  const { ID } = projects.childs.find(({ ImgName }) => ImgName === 'chakanzijin')!
  for (const person of state.persons) grant(state, { personId: person.id }, [projects.ID, ID])
  await signIn(worker, `/pages/project/capital/newCap?id=${id}`)
  await expect(top.getByText('发票', { exact: true })).toBeVisible()
  await expect(top.getByRole('button', { name: /删除|修改/ })).toHaveCount(0)
  await expect(top.getByRole('switch').first()).toBeDisabled()
  expect(await server.as(worker.phone).post('projectsettlement/savename', { proid: id, name: '' })).toMatchObject({ status: 1001 })
  expect(await server.as(worker.phone).post('projectsettlement/delfirm', { id: state.firms[0]!.id })).toMatchObject({ status: 1001 })
  await top.getByText('项目总成本').click()
  await top.getByText('机械成本').click()
  await expect(top.getByText('费用总计')).toBeVisible()
  expect(page.url()).toContain('deviceCost')
  await page.goBack()
  await top.getByText('其他成本').click()
  await top.getByText('辅材零星采购').click()
  await expect(top.getByText('模板补料')).toBeVisible()
})

test('a phone\'s large letters leave amounts, days and phone numbers whole', async ({ page, server, signIn, top }) => {
  const { id } = server.state.projects[0]!
  await page.setViewportSize({ width: 360, height: 640 })
  const open = async (address: string) => {
    await signIn(financier, address)
    await enlargeLetters(page)
  }
  await open(`/pages/project/projectCost/projectCost?id=${id}`)
  expect(await countLines(top.getByText('项目总成本：').locator('+ dd .amount'))).toBe(1)
  await open(`/pages/project/projectCost/businessCost?id=${id}`)
  // The time stands below its day.
  expect(await countLines(top.getByRole('cell', { name: /^\d{4}-\d\d-\d\d / }).first())).toBe(2)
  await open(`/pages/project/selectGeneral?proid=${id}`)
  expect(await top.getByLabel('电话').first().evaluate(field => field.scrollWidth - field.clientWidth)).toBe(0)
})

test('an invoice is dated today, also overnight, and keeps that when its photo can\'t be read', async ({ page, server, signIn, top }) => {
  await signIn(financier, `/pages/project/capital/addInvoice?id=${server.state.settlements[0]!.id}`)
  await expect(row(top, '日期')).toContainText('2026-12-16')
  await throughNight(page)
  await expect(row(top, '日期')).toContainText('2026-12-17')
  server.fail('projectsettlement/getinvoiceimg', { body: { status: 1000 } })
  await choosePhotos(top, ['quick-entry'])
  await expect(page.getByText('发票识别失败')).toBeVisible()
  await expect(row(top, '日期')).toContainText('2026-12-17')
})

test('what is typed while the photo of an invoice goes up stays, and the photo tells the rest', async ({ page, server, signIn, top }) => {
  await signIn(financier, `/pages/project/capital/addInvoice?id=${server.state.settlements[0]!.id}`)
  server.fail('workprocesslist/upload', { delay: 1000 })
  await choosePhotos(top, ['quick-entry'])
  await row(top, '发票金额').getByRole('textbox').fill('88888')
  await expect(row(top, '发票号').getByRole('textbox')).toHaveValue('03315582')
  await expect(row(top, '发票金额').getByRole('textbox')).toHaveValue('88888')

  // So it does with the next photo, after an interruption, too.
  await page.reload()
  await expect(row(top, '发票金额').getByRole('textbox')).toHaveValue('88888')
  await top.getByRole('button', { name: '删除第1项' }).click()
  await confirmButton(page).click()
  server.fail('projectsettlement/getinvoiceimg', { body: { status: 1000, data: { data: { 发票号码: '2', 发票金额: '2' } } } })
  await choosePhotos(top, ['quick-entry'])
  await expect(row(top, '发票号').getByRole('textbox')).toHaveValue('2')
  await expect(row(top, '发票金额').getByRole('textbox')).toHaveValue('88888')

  const [invoice] = server.state.invoices
  invoice!.code = ''
  await signIn(financier, `/pages/project/capital/addInvoice?id=${invoice!.settlementId}&invoice=${invoice!.id}`)
  await choosePhotos(top, ['quick-entry'])
  await expect(row(top, '发票号').getByRole('textbox')).toHaveValue('03315582')
  await expect(row(top, '发票金额').getByRole('textbox')).toHaveValue('1200000')
})

test('a firm that gets another name or goes does so in both of its roles', async ({ page, server, signIn, top }) => {
  const { id } = server.state.projects[0]!
  await signIn(financier, `/pages/project/capital/newAddcontract?id=${id}`)
  await pick(top, '分包单位', '上海澄垣建设工程有限公司')
  await expect(top.getByRole('option')).toHaveCount(0)
  await row(top, '总包单位').click()
  await top.getByRole('button', { name: '编辑上海澄垣建设工程有限公司' }).click()
  const dialog = page.locator('.van-dialog')
  await dialog.getByRole('textbox').fill('澄垣集团')
  await tap(dialog, '确定')
  await expect(row(top, '单位').getByText('澄垣集团')).toHaveCount(2)
  server.fail('projectsettlement/delfirm', { isLost: 'answer' })
  await top.getByRole('button', { name: '删除澄垣集团' }).click()
  await tap(page.locator('.van-dialog', { hasText: '确认要删除此单位吗？' }), '确定')
  await expect(top.getByRole('button', { name: /^请选择.包单位/ })).toHaveCount(2)
})

test('each settlement is entered once, whatever became of the answer, and a colleague\'s stays', async ({ page, server, signIn, top }) => {
  const { state } = server
  const [{ contractId }] = state.settlements as [typeof state.settlements[0]]
  const settled = () => state.settlements.filter(row => row.contractId === contractId).map(({ money }) => money).slice(1)
  const open = () => signIn(financier, `/pages/project/capital/newAddsettle?id=${contractId}`)
  const add = async (money: string) => {
    await top.getByRole('button', { name: '再加一个结算额' }).click()
    await row(top, '结算金额').last().getByRole('textbox').fill(money)
  }
  const sendInVain = async () => {
    server.fail('projectsettlement/add', { isLost: 'answer' })
    await tap(top, '确定')
    await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  }
  const send = async () => {
    await tap(top, '确定')
    await expect(page.getByText('关闭', { exact: true })).toBeVisible()
  }

  await open()
  await add('555')
  await sendInVain()
  await page.reload()
  await expect(top.getByRole('button', { name: '删除' })).toHaveCount(1)
  await add('555')
  await send()
  expect(settled()).toEqual([555, 555])

  await open()
  await add('100')
  await sendInVain()
  const detail = [{ ...state.settlements.at(-1)!, id: 0, money: 88888, files: '' }]
  await server.as(administrator.phone).post('projectsettlement/add', { cid: contractId, detail })
  await row(top, '结算金额').last().getByRole('textbox').fill('1000')
  await send()
  expect(settled()).toEqual([555, 555, 1000, 88888])

  await open()
  await add('7')
  await sendInVain()
  await top.getByRole('button', { name: '删除' }).last().click()
  await confirmButton(page).click()
  await expect.poll(settled).toEqual([555, 555, 1000, 88888])

  await add('2000')
  state.sessions = []
  await tap(top, '确定')
  await expect(page.getByPlaceholder('请输入密码')).toBeVisible()
  await open()
  await expect(row(top, '结算金额').last().getByRole('textbox')).toHaveValue('2000')
  await page.goBack()
  await open()
  await expect(row(top, '结算金额').last().getByRole('textbox')).toHaveValue('88888')
})

test('who changes a settlement leaves a colleague\'s changes alone, and is asked only about an amount that both have changed', async ({
  page, server, signIn, top,
}) => {
  const { state } = server
  const [{ contractId }] = state.settlements as [typeof state.settlements[0]]
  const stored = () => state.settlements.filter(row => row.contractId === contractId).map(({ money, remark }) => [money, remark])
  const change = (money: number) => server.as(administrator.phone).post('projectsettlement/add', {
    cid: contractId, detail: [{ ...state.settlements.find(row => row.contractId === contractId)!, money, files: '' }],
  })
  const field = (label: string) => row(top, label).first().getByRole('textbox')
  const open = async () => {
    await signIn(financier, `/pages/project/capital/newAddsettle?id=${contractId}`)
    await expect(field('结算金额')).not.toHaveValue('')
  }

  await open()
  await change(1300000)
  await field('备注').fill('已核对')
  await tap(top, '确定')
  await closeDone(page)
  expect(stored()).toEqual([[1300000, '已核对']])

  await open()
  await change(1250000)
  await field('结算金额').fill('1350000')
  await tap(top, '确定')
  await expect(page.getByText('结算金额：1350000')).toBeVisible()
  await expect(page.getByText('结算金额：1250000')).toBeVisible()
  await page.getByText('采用对方的修改').click()
  await closeDone(page)
  expect(stored()).toEqual([[1250000, '已核对']])

  // What was refused and given up doesn't come back with the next change.
  await open()
  await top.getByRole('button', { name: '再加一个结算额' }).click()
  await row(top, '结算金额').last().getByRole('textbox').fill('500')
  server.fail('projectsettlement/add', { body: { status: 1001, message: '超出合同金额' } })
  await tap(top, '确定')
  await expect(page.getByText('超出合同金额')).toBeVisible()
  await page.goBack()
  await open()
  await expect(row(top, '结算金额')).toHaveCount(1)
})

test('after a lost answer a payment counts once, as it was corrected, and the next equal one is another', async ({
  page, server, signIn, top,
}) => {
  const { id } = server.state.settlements[0]!
  const paid = () => server.state.payments.filter(({ settlementId }) => settlementId === id).map(({ money }) => money).slice(1)
  const openAndFill = async () => {
    await signIn(administrator, `/pages/project/capital/addReceivable?id=${id}`)
    await expect(row(top, '回款金额').getByRole('textbox')).toHaveValue('')
    await fillIn(top, { 请填写回款金额: '500', 请输入或选择回款类型: '进度款' })
    await pickDate(top, '到期日期')
  }
  for (const [isLost, amount] of [['answer', '500'], [true, '500'], ['answer', '600']] as const) {
    await openAndFill()
    server.fail('v2/projectsettlement/addReceivable', { isLost }, Infinity)
    await tap(top, '确定')
    await expect(page.getByText('请检查您的网络状况')).toBeVisible()
    server.fail('v2/projectsettlement/addReceivable', {}, 0)
    await row(top, '回款金额').getByRole('textbox').fill(amount)
    await tap(top, '确定')
    if (amount === '600') await page.getByText('修改上次提交的').click()
    await expect(page.getByText('关闭', { exact: true })).toBeVisible()
  }
  expect(paid()).toEqual([500, 500, 600])

  await openAndFill()
  server.fail('v2/projectsettlement/addReceivable', { isLost: 'answer' })
  await tap(top, '确定')
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await openAndFill()
  expect(paid()).toHaveLength(4)

  // Nobody knows yet what becomes of one that the server is still at work on.
  let finish!: () => void
  server.fail('v2/projectsettlement/addReceivable', { delay: new Promise<void>(resolve => { finish = resolve }) })
  await Promise.all([page.waitForRequest(/addReceivable/), tap(top, '确定')])
  await page.reload()
  await expect(row(top, '回款金额').getByRole('textbox')).toHaveValue('500')
  await tap(top, '确定')
  await expect(page.getByText('上次提交没有收到结果')).toBeVisible()
  finish()
  await expect.poll(paid).toHaveLength(5)
})
