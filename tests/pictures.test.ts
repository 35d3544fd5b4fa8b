import { accounts, expect, test } from './app'
import { drag, tapAgain } from './fingers'

test('a finger or mouse turns the page, but moves a picture that a pinch has enlarged', async ({ page }) => {
  const list = ['safety-month', 'stock-taking'].map(name => ({ url: `/files/adverts/${name}.jpg`, remark: name }))
  await page.goto(`/#/pages/pre?current=0&list=${encodeURIComponent(JSON.stringify(list))}`)
  const [first, second] = [page.locator('.pager img').first(), page.getByText('stock-taking')]
  const width = async () => Math.round((await first.boundingBox())!.width)
  const swipe = () => drag(page, { from: [300, 420], to: [100, 420] })

  await expect(first).toBeInViewport()
  await drag(page, { from: [180, 420], to: [120, 420] }, { from: [220, 420], to: [280, 420] })
  expect(await width()).toBe(4 * 390)
  await swipe()
  await expect(second).not.toBeInViewport()

  await drag(page, { from: [50, 420], to: [190, 420] }, { from: [350, 420], to: [210, 420] })
  expect(await width()).toBe(390)
  await swipe()
  await expect(second).toBeInViewport()

  await page.mouse.move(100, 420)
  await page.mouse.down()
  await page.mouse.move(300, 420, { steps: 5 })
  await page.mouse.up()
  await expect(first).toBeInViewport()
})

test.describe('a picture on the whole screen', () => {
  test.use({ phone: { actions: [] } })

  test('is saved by a long press and closed by a tap', async ({ page, signIn }) => {
    await signIn(accounts.worker)
    await page.getByRole('button', { name: '头像' }).click()
    await tapAgain(page, page.getByText('查看大图'))
    const picture = page.getByRole('dialog', { name: '图片预览' })
    await picture.click({ delay: 600 })
    await page.getByText('保存图片').click()
    await expect(page.getByText('图片保存成功')).toBeVisible()
    await picture.click()
    await expect(picture).toBeHidden()
  })
})
