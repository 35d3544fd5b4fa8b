import { accounts, expect, test } from './app'
import { row } from './forms'

const { manager } = accounts
const openPages = 'section.page'

test.describe('on Android', () => {
  test.use({ phone: { platform: 'android', shortcutPath: '/pages/share/share' } })

  test('a launcher shortcut opens its page once', async ({ page, signIn }) => {
    await signIn(manager)
    await expect(page.getByRole('heading', { name: 'TandrelAPP分享' })).toBeVisible()
    await expect(page.locator(openPages)).toHaveCount(1)

    await page.getByRole('button', { name: '返回首页' }).click()
    await expect(page.getByText(`Hi、${manager.name}`)).toBeVisible()
    await page.evaluate(() => {
      window.testAnswers.shortcutPath = '/pages/share/share'
      dispatchEvent(new CustomEvent('phone:newIntent'))
    })
    await expect(page.getByRole('heading', { name: 'TandrelAPP分享' })).toBeVisible()
    await expect(page.locator(openPages)).toHaveCount(2)
  })
})

test.describe('with a launch argument', () => {
  test.use({ phone: { platform: 'android', launchArguments: JSON.stringify({ query: '/pages/user/version/version' }) } })

  test('the page that it names opens on top, once', async ({ page, signIn }) => {
    await signIn(manager)
    await expect(page.getByRole('heading', { name: '版本更新' })).toBeVisible()
    await page.getByRole('button', { name: '返回' }).click()
    await expect(page.getByText(`Hi、${manager.name}`)).toBeVisible()
    await expect(page.locator(openPages)).toHaveCount(1)
  })
})

test('a tapped push message opens its page once', async ({ page, signIn }) => {
  await signIn(manager)
  await expect(page.getByText(`Hi、${manager.name}`)).toBeVisible()
  await page.evaluate(() => dispatchEvent(new CustomEvent('phone:pushTapped', { detail: { redirect_url: '/pages/user/mine/mine?id=9' } })))
  await expect(page.getByRole('heading', { name: '个人信息' })).toBeVisible()
  await expect(page.locator(openPages)).toHaveCount(2)
})

test('whoever no longer wants a page that loads goes back at once', async ({ page, signIn, server, top }) => {
  server.fail('v2/dayoff/examinelist', { delay: 60_000 })
  await signIn(manager, '/pages/user/approval/leaveArv')
  await expect(page.getByText('加载中...')).toBeVisible()
  await top.getByRole('button', { name: '返回' }).click()
  await expect(top.getByText(`Hi、${manager.name}`)).toBeVisible()
  await expect(page.getByText('加载中...')).toBeHidden()
})

test('the browser goes back and forward page by page, and a page that is not there opens nothing', async ({ page, signIn }) => {
  await signIn(manager)
  await page.getByRole('button', { name: '编辑' }).click()
  await page.getByText('版本更新').click()
  await expect(page.getByRole('heading', { name: '版本更新' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('heading', { name: '个人信息' })).toBeVisible()
  await page.goForward()
  await expect(page.getByRole('heading', { name: '版本更新' })).toBeVisible()
  await page.reload()
  await expect(page.getByRole('heading', { name: '版本更新' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('heading', { name: '个人信息' })).toBeVisible()
  await page.goBack()
  await expect(page.getByText(`Hi、${manager.name}`)).toBeVisible()

  await page.evaluate(() => dispatchEvent(new CustomEvent('phone:pushTapped', { detail: { redirect_url: '/pages/of/tomorrow' } })))
  await expect(page.getByText('当前版本打不开此页面，请更新后重试')).toBeVisible()
  await expect(page.locator(openPages)).toHaveCount(1)
  await expect(page).toHaveURL(/index\/index$/)
})

test('a page that a bookmark opens without its record says so and leads home', async ({ page, signIn, top, faults }) => {
  for (const route of ['person/structurev2/addUser', 'equip/product/product']) {
    await signIn(manager, `/pages/${route}`)
    await expect(top.getByText('页面打不开，请返回重试')).toBeVisible()
    expect(faults.splice(0)).toHaveLength(1)
    await top.getByRole('button', { name: '返回' }).click()
    await expect(page.getByText(`Hi、${manager.name}`)).toBeVisible()
  }
})

test('in a browser, back closes what is open over a bookmarked form, and only then leads home', async ({ page, signIn, top }) => {
  await signIn(manager, '/pages/user/mine/mine')
  await top.getByLabel('姓名').fill('周小敏')
  await row(top, '性别').click()
  await expect(page.getByRole('option', { name: '保密' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('option', { name: '保密' })).toBeHidden()
  await expect(top.getByLabel('姓名')).toHaveValue('周小敏')
  await page.goBack()
  await expect(page.getByText(`Hi、${manager.name}`)).toBeVisible()
})

test('a record reaches its page without standing in the address, also through a reload', async ({ page, signIn, top }) => {
  const person = encodeURIComponent(JSON.stringify({ userid: '32058619901231441x' }))
  await signIn(manager, `/pages/user/blacklist/blackAdd?data=${person}&from=list`)
  const number = top.getByPlaceholder('请输入身份证号')
  await expect(number).toHaveValue('32058619901231441x')
  await expect(page).toHaveURL(/blackAdd\?from=list$/)
  await page.reload()
  await expect(number).toHaveValue('32058619901231441x')
  await page.goBack()
  await expect(page.getByText(`Hi、${manager.name}`)).toBeVisible()
})
