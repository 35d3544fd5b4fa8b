import { accounts, expect, test } from './app'

const { worker, foreman, manager, administrator } = accounts
const quit = '/pages/user/quit/quit'

test('a resignation goes the way that its form has shown, and a second one is told to wait', async ({ page, server, signIn, top }) => {
  await signIn(worker, quit)
  const submit = page.getByRole('button', { name: '提交' })
  await expect(top.getByText(foreman.name)).toBeVisible()
  await submit.click()
  await expect(top.getByText('请输入离职申请原因')).toBeVisible()
  await top.getByLabel('申请原因').fill('回老家照顾父母')
  // On a small phone the flow stands below what is in sight.
  await page.setViewportSize({ width: 360, height: 480 })
  await submit.click()
  await expect(page.getByText('请选择审批人').last()).toBeVisible()
  await expect(top.getByRole('button', { name: '请选择审批人' })).toBeInViewport()

  await top.getByRole('button', { name: '请选择审批人' }).click()
  await page.getByRole('option', { name: administrator.name }).click()
  await top.getByRole('button', { name: '请选择抄送人' }).click()
  await expect(page.getByRole('option', { name: administrator.name })).toBeHidden()
  await page.getByRole('option', { name: manager.name }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await submit.dblclick()
  await page.getByRole('dialog').filter({ hasText: '申请成功，等待审核' }).getByRole('button', { name: '确定' }).click()
  await expect(top.getByText('离职申请正在审核中')).toBeVisible()
  expect(server.sent('v2/app/user/dimissionPost')).toHaveLength(1)

  const request = server.state.requests.at(-1)
  const waitFor = async ({ phone }: typeof worker) =>
    (await server.as(phone).post<{ user_count: number }>('v5/approval/count')).data.user_count
  const decide = ({ phone }: typeof worker) =>
    server.as(phone).post('v5/org-try-record/status', { list: [{ ID: request!.id, try_recordid: request!.recordId }], status: 1 })
  const before = await waitFor(administrator)
  expect(await decide(administrator)).toMatchObject({ message: '该申请不由您审批' })
  await decide(foreman)
  expect(await waitFor(administrator)).toBe(before + 1)

  await signIn(worker, quit)
  await expect(top.getByText('离职申请正在审核中')).toBeVisible()
  await decide(administrator)
  await expect(signIn(worker)).rejects.toThrow('您已离职')
})

test('whether an application waits is never claimed without knowing it', async ({ server, signIn, top }) => {
  server.fail('user/dimissioncount', '今天系统维护')
  await signIn(worker, quit)
  await expect(top.getByText('今天系统维护')).toBeVisible()
  await top.getByRole('button', { name: '重新加载' }).click()
  await expect(top.getByLabel('申请原因')).toBeVisible()
})
