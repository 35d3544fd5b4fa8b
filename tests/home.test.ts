import { accounts, expect, test } from './app'

const { manager, worker, guest, examinee, applicant, newcomer, stranger } = accounts

test('switching the identity changes menu and record', async ({ page, server, signIn }) => {
  await signIn(manager)
  await page.getByText(`Hi、${manager.name}`).click()
  const other = page.locator('.project:not([aria-current=true])').first()
  const name = (await other.locator('.name').innerText()).trim()
  await other.click()
  await expect(page.getByText('切换成功')).toBeVisible()

  await page.getByText(`Hi、${manager.name}`).click()
  await expect(page.locator('.project[aria-current=true]')).toContainText(name)
  expect(server.sent('user/getinfo').length).toBeGreaterThan(1)
})

test('a worker signs in on the site and out again', async ({ page, signIn }) => {
  await signIn(worker)
  // The server signs people in who stand on their site.
  await page.getByRole('button', { name: '签退 下班打卡' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('下班打卡成功')).toBeVisible()
  await page.getByRole('button', { name: '我知道了' }).click()
  await expect(page.getByRole('button', { name: '签到 上班打卡', exact: true })).toBeVisible()
})

test('nobody signs out from far away', async ({ page, server, context, signIn }) => {
  await signIn(manager)
  await context.setGeolocation({ latitude: 31.9, longitude: 121.9 })
  await page.getByRole('button', { name: '签退 下班打卡' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('当前位置在此项目签退范围之外，无法签退')).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByRole('button', { name: '签退 下班打卡' })).toBeVisible()
  expect(server.sent('signed/modifypost')).toHaveLength(0)
})

test('a team sign-in ends with its hours', async ({ page, signIn }) => {
  await signIn(guest)
  await page.getByRole('button', { name: '签退 下班打卡' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText(/本次工时 .+（折合 .+ 工日）/)).toBeVisible()
})

for (const [account, text] of [
  [examinee, '待完成安全考试'],
  [applicant, '入职审批中'],
  [newcomer, '入职申请审核中'],
  [stranger, '您当前还没有公司，可以去创建公司或者加入公司后再进行操作'],
] as const) {
  test(`${account.name} sees: ${text}`, async ({ page, signIn }) => {
    await signIn(account)
    await expect(page.getByText(text)).toBeVisible()
    await expect(page.getByRole('button', { name: '请假' })).toBeHidden()
  })
}
