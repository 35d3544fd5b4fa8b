import { accounts, expect, test } from './app'
import { tapAgain } from './fingers'
import { tap } from './forms'

test('a company is let in, and its service stopped', async ({ page, server, signIn, top }) => {
  await signIn(accounts.operator, '/pages/user/approval/groupArv')
  const company = server.state.companies.find(({ kind, review }) => kind === 1 && !review)!
  await top.getByText(company.name).click()
  await expect(top.getByText(company.code)).toBeVisible()
  await page.goBack()
  await tap(top, '同意')
  await page.getByText('此操作不可恢复，确认要同意吗？').waitFor()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(top.getByText('暂无数据')).toBeVisible()
  await top.getByRole('tab', { name: '已审核' }).click()
  await tapAgain(page, top.locator('.card', { hasText: company.name }).getByRole('button', { name: '停止服务' }), { every: 600 })
  await expect(top.getByRole('button', { name: '开启服务' })).toBeVisible()
  expect(company.isStopped).toBe(true)
  expect(await server.as(accounts.administrator.phone).get('company/checklist', { status: 1 })).toMatchObject({ status: 1001 })

  await top.locator('.card', { hasText: '上海澄垣建设工程有限公司' }).getByRole('button', { name: '详情' }).click()
  await expect(top.getByText('91310114MA1GXK7T3B')).toBeVisible()
  await tap(top, '用户')
  await top.locator('.card', { hasText: '周敏' }).click()
  await expect(top.getByText('访问模块').first()).toBeVisible()
})
