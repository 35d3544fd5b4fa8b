import { accounts, expect, test, throughBackground } from './app'

const { manager, worker, administrator } = accounts

const pushTo = (address: string) =>
  dispatchEvent(new CustomEvent('phone:pushTapped', { detail: { redirect_url: address } }))

test('a form that is saved leaves, also under a page that was opened over it meanwhile', async ({ page, server, signIn, top }) => {
  await signIn(worker)
  await page.getByRole('button', { name: '编辑' }).click()
  await page.getByRole('button', { name: '更多' }).click()
  await page.getByRole('button', { name: '意见反馈' }).click()
  await page.getByLabel('我要反馈').fill('水印照片的时间不对')
  let answer = () => {}
  server.fail('v2/app/serviceOrder/storeFeedback', { delay: new Promise<void>(resolve => { answer = resolve }) })
  await page.getByRole('button', { name: '提交' }).dblclick()
  await expect(page.getByText('加载中')).toBeVisible()

  await page.evaluate(pushTo, '/pages/user/version/version')
  await expect(top.getByRole('heading', { name: '版本更新' })).toBeVisible()
  await expect(page.getByText('加载中')).toBeHidden()
  answer()
  await expect(page.locator('section.page')).toHaveCount(3)
  await page.goBack()
  await expect(top.getByRole('heading', { name: '个人信息' })).toBeVisible()
  expect(server.sent('v2/app/serviceOrder/storeFeedback')).toHaveLength(1)
})

test('a question is asked on its own page only', async ({ page, signIn, top }) => {
  await signIn(administrator, '/pages/user/blacklist/blacklist')
  await top.getByText('冯二宝').click()
  await top.getByRole('button', { name: '更多' }).click()
  await page.getByText('移出黑名单').click()
  await expect(page.getByText('确定要将冯二宝移出黑名单吗？')).toBeVisible()
  await page.evaluate(pushTo, '/pages/user/version/version')
  await expect(top.getByRole('heading', { name: '版本更新' })).toBeVisible()
  await expect(page.getByText('确定要将冯二宝移出黑名单吗？')).toBeHidden()
  await page.goBack()
  await expect(page.getByText('确定要将冯二宝移出黑名单吗？')).toBeVisible()
})

test('a return from the background shows the page again', async ({ page, server, signIn, top }) => {
  await signIn(administrator, '/pages/user/blacklist/blacklist')
  await expect(top.getByText('冯二宝')).toBeVisible()
  server.state.blacklist.length = 0
  await throughBackground(page)
  await expect(top.getByText('暂无黑名单人员')).toBeVisible()
})

test('a page whose file is late lets the user wait, and try again when it does not come', async ({ page, signIn, top }) => {
  await signIn(manager)
  await page.getByRole('button', { name: '编辑' }).click()
  let fails = true
  await page.route(/version.*\.js/, async route => {
    await new Promise(resolve => setTimeout(resolve, 500))
    await (fails ? route.abort() : route.continue())
  })
  await top.getByText('版本更新').click()
  await expect(page.getByText('加载中')).toBeVisible()
  await expect(page.getByText('页面加载失败，请检查网络后重试')).toBeVisible()
  fails = false
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(top.getByRole('heading', { name: '版本更新' })).toBeVisible()
  await expect(page.locator('section.page')).toHaveCount(3)
})
