import { accounts, expect, test } from './app'
import { tap } from './entry'
import { choosePhotos, fillIn, pick, row } from './forms'

const { buyer, foreman, manager } = accounts

test('cement is asked for, and who has it in hand stands in its trail', async ({ page, server, signIn, top }) => {
  await signIn(foreman)
  await top.getByText('材料管理').click()
  await top.getByText('材料申请').click()
  await pick(top, '项目名称', '云栖苑')
  await pick(top, '材料类别', '普通硅酸盐水泥')
  await top.getByRole('button', { name: '增加明细' }).click()
  await tap(top, '确 定')
  await expect(page.getByText('请将明细信息填写完整')).toBeVisible()
  await row(top, '数量').first().getByRole('textbox').fill('2.5')
  await expect(top.getByRole('option')).toHaveCount(0)
  await row(top, '材料类别').last().click()
  await top.getByRole('option', { name: '中砂' }).click()
  await row(top, '数量').last().getByRole('textbox').fill('10')
  await fillIn(top, { 请输入备注: '砌筑 & 抹灰' })

  server.fail('apply/add', '今天系统维护')
  await tap(top, '确 定')
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await page.reload()
  await expect(top.getByPlaceholder('请输入备注')).toHaveValue('砌筑 & 抹灰')
  await tap(top, '确 定')
  await page.getByText('关闭', { exact: true }).click()
  expect(server.state.materialRequests.at(-1)).toMatchObject({ remark: '砌筑 & 抹灰', lines: [{ num: 2.5 }, { num: 10 }] })

  await top.locator('.card', { hasText: '砌筑 & 抹灰' }).getByText('普通硅酸盐水泥').click()
  await expect(top.getByText('我（申请人）')).toBeVisible()
  await expect(top.locator('.step', { hasText: `${manager.name}（项目经理）` })).toContainText('待审批')
})

test('a delivery is signed for with captioned photos and closed, and what is left goes back', async ({ page, server, signIn, top }) => {
  const { lines: [wire] } = server.state.materialRequests[1]!
  await signIn(foreman, `/pages/material/apply/applyDetail?id=${wire!.id}`)
  await tap(top, '去签收')
  await fillIn(top, { 请输入数量: '19.5', '添加备注...': '少半箱' })
  await choosePhotos(top, ['stock-taking', 'quick-entry', 'safety-month'])
  await top.getByRole('button', { name: '点击输入图片说明' }).nth(2).click()
  await page.getByPlaceholder('请简洁说明一下图片说明').fill('扎丝外包装')
  await page.locator('.van-dialog').getByRole('button', { name: '确定' }).click()
  await top.getByRole('button', { name: '删除第1项' }).click()
  await page.getByRole('button', { name: '确定', exact: true }).last().click()
  await expect(top.getByRole('button', { name: '删除第3项' })).toBeHidden()
  await tap(top, '确 定')
  await page.getByText('关闭', { exact: true }).click()
  expect(server.state.receipts.at(-1)).toMatchObject({ num: 19.5, photos: [{ caption: '' }, { caption: '扎丝外包装' }] })

  await tap(top, '收料完成')
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await tap(top, '签收记录')
  await expect(top.getByText('扎丝外包装')).toBeVisible()
  await tap(top, '余料入库')
  await fillIn(top, { 请输入数量: '20' })
  await tap(top, '提 交')
  await expect(page.getByText('余料数量不能超过签收数量')).toBeVisible()
  await fillIn(top, { 请输入数量: '1.5' })
  await tap(top, '提 交')
  await page.getByText('关闭', { exact: true }).click()
  await expect(top.locator('.card', { hasText: '余料数量' })).toContainText('待审批')
})

test('what a site asks for is refused, agreed to, and delivered from two lots of the store', async ({ page, server, signIn, top }) => {
  const idOf = (name: string) => server.state.materialTypes.find(type => type.name === name)!.id
  const typeid = ['普通硅酸盐水泥', '扎丝', '中砂'].map(idOf)
  await server.as(foreman.phone).post('apply/add', { proid: server.state.projects[0]!.id, remark: '四层', typeid, num: ['20', '5', '9'] })
  const { lines: [cement, wire, sand] } = server.state.materialRequests.at(-1)!
  const decide = async (name: string, button: string, word: string) => {
    await top.locator('.line', { hasText: name }).filter({ hasText: '四层' }).getByRole('button', { name: button }).click()
    await page.getByPlaceholder('请输入', { exact: true }).fill(word)
    await page.locator('.van-dialog').getByRole('button', { name: '确定' }).click()
    await page.getByText('关闭', { exact: true }).click()
  }

  await signIn(manager, '/pages/material/arv/arv')
  await decide('中砂', '拒绝', '二层还有')
  await decide('扎丝', '同意', '')
  await decide('水泥', '同意', '')
  await expect(top.getByText('四层')).toHaveCount(0)
  expect(sand!.steps).toMatchObject([{ decision: { isAgreed: false, reason: '二层还有' } }, {}])

  await signIn(buyer)
  await top.getByText('材料管理').click()
  await top.getByText('材料审批').click()
  const line = top.locator('.line', { hasText: '水泥' }).filter({ hasText: '四层' })
  await line.getByRole('button', { name: '编辑数量' }).click()
  await page.locator('.van-dialog').getByPlaceholder('请输入').fill('18')
  await page.locator('.van-dialog').getByRole('button', { name: '确定' }).click()
  await expect(line).toContainText('18')
  await line.getByRole('button', { name: '同意' }).click()

  await tap(top, '确 定')
  await expect(top.getByText('请选择库存发货')).toBeVisible()
  const lots = top.locator('tbody tr')
  await lots.nth(0).getByRole('checkbox').click()
  await lots.nth(1).getByRole('checkbox').click()
  await lots.nth(1).getByRole('textbox').fill('11.5')
  await expect(top.getByPlaceholder('请输入总价')).toHaveValue('7479')
  await pick(top, '指定收料人', foreman.name)
  server.fail('apply/addgoods', '库里正在盘点')
  await tap(top, '确 定')
  await expect(page.getByText('库里正在盘点')).toBeVisible()
  await page.reload()
  await expect(lots.nth(1).getByRole('textbox')).toHaveValue('11.5')
  server.fail('apply/addgoods', { isLost: 'answer' })
  await tap(top, '确 定')
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await tap(top, '确 定')
  await page.getByText('关闭', { exact: true }).click()
  expect(server.state.deliveries.filter(({ lineId }) => lineId === cement!.id)).toHaveLength(1)
  expect(wire!.steps.map(({ decision }) => decision?.isAgreed)).toEqual([true, undefined])

  await top.locator('.line', { hasText: '水泥' }).getByRole('button', { name: '同意' }).click()
  await expect(lots.first().getByRole('textbox')).toHaveValue('8.5')
})

test('a purchase is asked for, and whoever agrees says who buys what where', async ({ page, server, signIn, top }) => {
  await signIn(buyer, '/pages/material/purchase/purchase')
  await pick(top, '材料类别', '普通硅酸盐水泥')
  await fillIn(top, { 请输入数量: '30', 请输入备注: '涨价前备货' })
  await tap(top, '确 定')
  await page.getByText('关闭', { exact: true }).click()
  await expect(top.locator('.card', { hasText: '涨价前备货' })).toContainText('待审批')

  await signIn(manager, '/pages/material/purchase/arv')
  const wanted = top.locator('.card', { hasText: '涨价前备货' })
  await wanted.getByRole('button', { name: '同意' }).click()
  await tap(top, '确 定')
  await expect(top.getByText('请选择采购人').last()).toBeVisible()
  await fillIn(top, { 请输入数量: '20', 请输入单价: '2.5' })
  await pick(top, '指定采购人', buyer.name)
  await pick(top, '参考供应商', '上海砾石建材有限公司')
  // The agreement stands, and is sent once more with what is missing.
  server.fail('buyapply/savebuy', '今天系统维护')
  await tap(top, '确 定')
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await tap(top, '确 定')
  await page.getByText('关闭', { exact: true }).click()
  await expect(wanted).toHaveCount(0)
  expect(server.state.purchaseTasks.at(-1)).toMatchObject({ num: 20, price: 250, total: 5000, remark: '', isDone: false })
})

test('what is left over on a site is in store once it has been agreed to', async ({ page, server, signIn, top }) => {
  const { id: sid, lineId: id } = server.state.deliveries.at(-1)!
  const site = server.as(foreman.phone)
  await site.post('apply/receivingadd', { id, sid, type: 1, num: '20', xfileid: [], contents: [] })
  await site.post('apply/addsurplus', { id: server.state.receipts.at(-1)!.id, num: '3.5', remark: '两捆没拆封', xfileid: [] })
  const stock = async () => ((await server.as(buyer.phone).get('apply/info', { id })).data as { repertory: number }).repertory
  const before = await stock()

  await signIn(buyer, '/pages/material/purchase/arv')
  await top.locator('.card', { hasText: '两捆没拆封' }).getByText('余料入库').click()
  await expect(top.getByText('审批流程')).toBeVisible()
  await tap(top, '同意')
  await page.locator('.van-dialog').getByRole('button', { name: '确定' }).click()
  await page.getByText('关闭', { exact: true }).click()
  await expect(top.getByText('两捆没拆封')).toHaveCount(0)
  expect(await stock()).toBe(before + 3.5)
})
