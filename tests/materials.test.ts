import { accounts, expect, test } from './app'
import { tap } from './entry'
import { choosePhotos, fillIn, pick, row } from './forms'

const { foreman, manager } = accounts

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
