import { accounts, expect, test } from './app'
import { tap } from './entry'
import { fillIn, pick } from './forms'

const { manager, operator, worker } = accounts

test('a device leads to its projects, what it received there and the server\'s file of that', async ({ page, server, signIn, top }) => {
  await signIn(manager)
  await top.getByText('设备管理').click()
  await top.getByText('设备数据').click()
  await top.getByPlaceholder('请输入设备ID').fill('qr-08')
  await expect(top.getByText('MV-2107')).toBeHidden()
  await top.getByRole('tab', { name: '生产' }).click()
  await expect(top.getByPlaceholder('请输入设备ID')).toHaveValue('')
  await expect(top.getByText('MV-2107')).toBeVisible()
  await top.getByRole('tab', { name: '在线' }).click()
  await top.getByText('QR-0831').click()
  await top.getByText('云栖苑A&B地块住宅').click()
  await expect(top.getByRole('row', { name: '收料合计' })).toHaveText('收料合计40.3515.2555.6')
  await top.locator('.card').click()
  await expect(top.getByRole('row')).toHaveText([/^日期/, /19.85$/, /20.5$/, /40.35$/])
  await top.getByRole('tab', { name: '罐2' }).click()
  await expect(top.getByRole('row').nth(1)).toContainText('15.25')
  server.fail('excel/exporttevicestuff', '今天系统维护')
  await tap(top, '导出Excel')
  await expect(page.getByText('今天系统维护')).toBeVisible()
  const file = page.waitForEvent('download')
  await tap(top, '导出Excel')
  expect((await file).suggestedFilename()).toContain('QR-0831')
})

test('who takes part in a project sees its devices; the edition without production knows receipts alone', async ({
  page, signIn, top,
}) => {
  await signIn(worker, '/pages/project/joinList')
  await top.getByText('云栖苑').click()
  await top.getByRole('tab', { name: '生产' }).click()
  await top.getByText('MV-2107').click()
  await expect(top.getByRole('row', { name: '砌筑' })).toHaveCount(2)

  await page.evaluate(() => {
    const login = JSON.parse(localStorage.getItem('tandrel.userInfo')!)
    localStorage.setItem('tandrel.userInfo', JSON.stringify({ ...login, data: { ...login.data, app_version: 0 } }))
    location.hash = '/pages/project/joinList'
  })
  await page.reload()
  await top.getByText('云栖苑').click()
  await expect(top.getByRole('tab')).toHaveCount(0)
  await expect(top.locator('.card', { hasText: 'MV-2107' })).toContainText('离线')
  await expect(top.getByText('离场设备')).toBeVisible()
})

test('output is looked up by days and by building, and exported as it is shown', async ({ page, server, signIn, top }) => {
  await signIn(manager)
  await top.getByText('产量查询').click()
  await top.getByText('按时间查询').click()
  await expect(top.locator('.van-cell', { hasText: '云栖苑' })).toContainText('总产量：27.8')
  await top.getByText('云栖苑').click()
  await expect(top.getByRole('row')).toHaveCount(5)
  await tap(top, '全部')
  await expect(top.getByRole('row')).toHaveCount(6)
  await tap(top, '提交')
  await expect(page.getByText('请选择日期!')).toBeVisible()
  const file = page.waitForEvent('download')
  await tap(top, '导出Excel')
  await file
  expect(server.sent('excel/yieldlist').at(-1)).toMatchObject({ params: { proname: '云栖苑A&B地块住宅', starttime: '\'\'', status: '1' } })

  await page.goBack()
  await page.goBack()
  await top.getByText('按楼号查询').click()
  await top.getByText('云栖苑').click()
  await expect(top.getByRole('row', { name: '1# 楼' })).toHaveText(['李大山1# 楼9.55', '黄国平1# 楼11.2'])
})

test('a device is registered once, and its owner is shown to whoever runs the service', async ({ server, signIn, top }) => {
  await signIn(manager, '/pages/equip/add/add')
  await tap(top, '确定')
  await expect(top.getByText('请输入项目编号')).toBeVisible()
  await fillIn(top, { 请输入设备编号: 'MV-3001' })
  await pick(top, '所属公司', '上海砺行建筑劳务有限公司')
  await pick(top, '设备类型', 'Mervolt')
  await top.getByRole('button', { name: '确定', exact: true }).dblclick()
  await expect(top.getByPlaceholder('请输入设备ID')).toBeVisible()
  expect(server.state.devices.filter(({ number }) => number === 'MV-3001')).toMatchObject([{ kind: 0 }])

  await signIn(operator)
  await top.getByText('设备管理').click()
  await top.getByText('设备列表').click()
  await top.getByText('上海砺行建筑劳务有限公司').click()
  await expect(top.getByRole('row', { name: 'MV-3001' })).toContainText('Mervolt')
})
