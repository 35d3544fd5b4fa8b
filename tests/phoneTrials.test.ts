import { expect, test } from './app'

test.use({ phone: { actions: [] } })

test('the location test shows the position on a map, and keeps it when the next reading fails', async ({ page, server }) => {
  const { longitude, latitude } = server.state.projects[0]!.position
  await page.goto('/#/pages/dev/getLocation')
  await page.getByRole('button', { name: '开始获取' }).click()
  const rows = page.locator('.card')
  await expect(rows).toContainText(`GCJ02 经度${longitude.toFixed(8)}`)
  await expect(rows).toContainText(`GCJ02 纬度${latitude.toFixed(8)}`)
  const map = page.getByRole('img', { name: '地图' })
  await expect(map.locator('path')).toHaveCount(2)

  await page.evaluate(() => { window.testAnswers.position = { errMsg: 'getLocation:fail 无法定位' } })
  await page.getByRole('button', { name: '开始获取' }).click()
  await expect(page.getByText('getLocation:fail 无法定位')).toBeVisible()
  await expect(rows).toContainText(`GCJ02 经度${longitude.toFixed(8)}`)
  await expect(map).toBeVisible()
})

test('the scanner test shows what the scanner answered, and copies the content', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.goto('/#/pages/dev/scanKitTest')
  const scan = async (answer: typeof window.testAnswers.scan) => {
    await page.evaluate(answer => { window.testAnswers.scan = answer }, answer)
    await page.getByRole('button', { name: '开始扫码' }).click()
  }
  await scan({ code: 499 })
  await expect(page.getByText('code499')).toBeVisible()
  await page.getByRole('button', { name: '复制内容' }).click()
  await expect(page.getByRole('status').getByText('没有可复制的内容')).toBeVisible()

  await scan({ code: 0, data: { originalValue: '班组 3#' } })
  await expect(page.getByText('内容班组 3#')).toBeVisible()
  await page.getByRole('button', { name: '复制内容' }).click()
  await expect(page.getByRole('status').getByText('已复制')).toBeVisible()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('班组 3#')
})
