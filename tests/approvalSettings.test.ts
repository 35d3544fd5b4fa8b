import type { Locator, Page } from '@playwright/test'
import { accounts, expect, test, throughBackground } from './app'
import { fillIn, pick } from './forms'

const { administrator, worker } = accounts

const STRUCTURE = '/pages/person/structurev2/structure'

/** From the organisation on top to the flow of one type of request. */
async function openFlow(top: Locator, type: string) {
  await top.getByRole('button', { name: '审批流程设置' }).click()
  await top.getByText(type, { exact: true }).click()
}

const card = (top: Locator, text: string) => top.locator('.card').getByText(text)
const confirm = (page: Page) => page.getByRole('button', { name: '确定', exact: true }).last()

test('a resignation takes the way that an administrator has drawn and published', async ({ page, server, signIn, top }) => {
  await signIn(administrator, STRUCTURE)
  await openFlow(top, '离职')
  await top.getByRole('button', { name: '在直属领导后添加' }).click()
  await page.getByRole('button', { name: '审批节点' }).click()
  await page.getByPlaceholder('请输入节点名称').fill('  ')
  await confirm(page).click()
  await expect(page.getByText('请输入节点名称', { exact: true })).toBeVisible()
  await page.getByPlaceholder('请输入节点名称').fill('财务结算')
  server.fail('v5/org-try-node/insert', '今天系统维护')
  await confirm(page).click()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await confirm(page).dblclick()

  await top.getByRole('button', { name: '发布' }).click()
  await expect(page.getByText('财务结算还没有审批人')).toBeVisible()
  await page.getByRole('button', { name: '取消' }).click()
  await card(top, '财务结算(未设置)').click()
  await top.getByText('指定成员').click()
  await confirm(page).click()
  await expect(page.getByText('请选择成员')).toBeVisible()
  await top.getByRole('button', { name: '添加成员' }).click()
  const search = top.getByPlaceholder('搜索')
  await search.fill('志强')
  await top.getByRole('treeitem', { name: '罗志强' }).click()
  await search.fill('陈')
  await expect(top.getByRole('treeitem', { name: '罗志强' })).toBeHidden()
  await confirm(page).click()
  await throughBackground(page)
  await confirm(page).click()
  await expect(card(top, '财务结算(罗志强)')).toBeVisible()
  expect(server.sent('v5/org-try-node/insert')).toHaveLength(2)

  await top.getByRole('button', { name: '在财务结算后添加' }).click()
  await page.getByRole('button', { name: '抄送节点' }).click()
  await top.getByText('职位(单选)').click()
  await top.getByRole('button', { name: '添加职位' }).click()
  await top.getByRole('treeitem', { name: '会计' }).click()
  await confirm(page).click()
  await confirm(page).click()
  await expect(card(top, '指定职位(会计)')).toBeVisible()
  await top.getByRole('button', { name: '上移财务结算' }).click()
  await expect(top.getByRole('button', { name: '上移财务结算' })).toBeDisabled()
  await top.getByRole('button', { name: '发布' }).click()
  await expect(page.getByText('发布成功')).toBeVisible()
  await expect(top.getByRole('button', { name: '发布' })).toBeDisabled()

  await signIn(worker, '/pages/user/quit/quit')
  await expect(top.locator('.step .name')).toHaveText(['申请人', '审批人(财务结算)', '抄送人', '审批人(直属领导)', '审批人(人事审批)', '抄送人'])
  await expect(top.getByText('罗志强')).toBeVisible()
})

test('long leaves get a branch of their own in a project', async ({ page, server, signIn, top }) => {
  await signIn(administrator, `${STRUCTURE}?project_id=${server.state.projects[0]!.id}`)
  await openFlow(top, '请假')
  await card(top, '请假天数大于3天').click()
  await pick(top, '条件', '介于')
  const end = top.locator('.van-field', { hasText: '至' })
  await fillIn(end, { 请输入值: '2' })
  await confirm(page).click()
  await expect(top.getByText('不能小于起始值')).toBeVisible()
  await fillIn(end, { 请输入值: '10' })
  await confirm(page).click()
  await expect(card(top, '请假天数介于3-10天')).toBeVisible()

  await top.getByRole('button', { name: '增加条件分支' }).click()
  await confirm(page).click()
  await expect(top.getByText('请输入值')).toBeVisible()
  await pick(top, '条件', '大于等于')
  await fillIn(top, { 请输入值: '10.5' })
  await confirm(page).click()
  await expect(card(top, '请假天数大于等于10.5天')).toBeVisible()
  await top.getByRole('button', { name: '发布' }).click()
  await expect(top.getByRole('button', { name: '发布' })).toBeDisabled()
})

test('a flow that has not been loaded is never changed by way of what was shown before', async ({ page, server, signIn, top }) => {
  await signIn(administrator, STRUCTURE)
  await openFlow(top, '加班')
  await top.getByRole('button', { name: '改名直属领导' }).click()
  await page.getByPlaceholder('请输入节点名称').fill('班组长')
  server.fail('v5/org-temp-firm/process', '今天系统维护')
  await confirm(page).click()
  await expect(card(top, '直属领导')).toBeHidden()
  await top.getByRole('button', { name: '重新加载' }).click()
  await expect(card(top, '班组长')).toBeVisible()
  await expect(top.getByRole('button', { name: '发布' })).toBeEnabled()

  let answer = () => {}
  const delay = new Promise<void>(resolve => { answer = resolve })
  server.fail('v5/org-temp-firm/process', { delay, body: { status: 1001, message: '今天系统维护' } })
  await top.getByText('全部', { exact: true }).click()
  await top.getByRole('treeitem', { name: '工程部' }).click()
  await expect(card(top, '班组长')).toBeHidden()
  await expect(top.getByRole('button', { name: '发布' })).toBeDisabled()
  answer()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await expect(top.getByRole('button', { name: '生成流程' })).toBeHidden()
  await top.getByRole('button', { name: '重新加载' }).click()

  await top.getByRole('button', { name: '生成流程' }).click()
  await confirm(page).click()
  await top.getByRole('button', { name: '删除班组长' }).click()
  await confirm(page).click()
  await expect(card(top, '班组长')).toBeHidden()
  await top.getByRole('button', { name: '删除流程' }).click()
  await confirm(page).click()
  await expect(top.getByText('如需给当前部门设置自定义流程')).toBeVisible()
  await top.getByText('工程部', { exact: true }).click()
  await top.getByRole('treeitem', { name: '全部' }).click()
  await expect(card(top, '班组长')).toBeVisible()
})
