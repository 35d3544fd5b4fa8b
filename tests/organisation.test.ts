import type { Locator } from '@playwright/test'
import { accounts, expect, test } from './app'
import { choose } from './structure'
import { confirmButton } from './forms'

const { administrator, manager, applicant } = accounts
const PAGE = '/pages/person/structurev2/structure'

const row = (top: Locator, name: string | RegExp) => top.getByRole('treeitem', { name })

test('an administrator shapes the company, and the tree shows each step', async ({ page, server, signIn, top }) => {
  await signIn(administrator, PAGE)
  await choose(page, top, '材料设备部', '添加子岗位')
  const confirm = confirmButton(page)
  await confirm.click()
  await expect(page.getByText('请输入节点名称', { exact: true })).toBeVisible()
  await page.getByText('部门', { exact: true }).click()
  await page.getByPlaceholder('请输入节点名称').fill('测量组')
  server.fail('v5/org-self-node/node-add', '今天系统维护')
  await confirm.click()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await expect(page.getByPlaceholder('请输入节点名称')).toHaveValue('测量组')
  server.fail('v5/org-self-node/node-add', { isLost: 'answer' })
  await confirm.click()
  await expect(row(top, '测量组')).toHaveAttribute('aria-level', '3')
  await confirm.click()
  await expect(page.getByPlaceholder('请输入节点名称')).toBeHidden()
  await expect(row(top, '测量组')).toHaveCount(1)

  for (const [action, hint] of [['重命名', '请输入节点名称'], ['编辑节点', '请输入新名称']] as const) {
    await choose(page, top, '测量组', action)
    // The first name reached the server, and is taken back.
    server.fail('v5/org-self-node/node-add', { isLost: 'answer' })
    for (const name of ['测绘组', '测量组']) {
      await page.getByPlaceholder(hint).fill(name)
      await confirm.click()
      await expect.poll(() => server.state.nodes.at(-1)!.name).toBe(name)
    }
  }
  await choose(page, top, '测量组', '重命名')
  await page.getByPlaceholder('请输入节点名称').fill('测量中心')
  await confirm.click()
  // Still selected.
  await top.getByRole('button', { name: '升级' }).click()
  await expect(row(top, '测量中心')).toHaveAttribute('aria-level', '2')
  // Whoever sees the old order would move it once more.
  let answer = () => {}
  server.fail('v5/org-template-node/tree', { delay: new Promise<void>(resolve => { answer = resolve }) })
  await top.getByRole('button', { name: '上移' }).click()
  await expect.poll(() => server.sent('v5/org-self-node/up-down').length).toBe(1)
  await expect(top.getByRole('button', { name: '上移' }).click({ timeout: 1000 })).rejects.toThrow()
  answer()
  await expect(row(top, '测量中心')).toHaveAttribute('aria-posinset', '5')

  // She also heads the accounting, and goes on to.
  await row(top, '文员（许文静）').click()
  await top.getByRole('button', { name: '移动到' }).click()
  const target = page.getByRole('dialog').getByRole('treeitem', { name: '测量中心' })
  server.fail('v5/org-self-person/move', { isLost: 'answer' })
  await target.click()
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await target.click()
  await expect(page.getByText('是否要去编辑成员信息？')).toBeVisible()
  await page.getByRole('button', { name: '取消' }).click()
  await expect(row(top, '测量中心 (1人)')).toBeVisible()
  await expect(row(top, /会计（许文静）/)).toBeVisible()
})

test('somebody is found by name and dismissed, after the server has asked once more', async ({ page, server, signIn, top }) => {
  await signIn(administrator, `${PAGE}?project_id=${server.state.projects[0]!.id}`)
  await expect(row(top, /云栖苑项目部.*6人/)).toBeVisible()
  await row(top, /钢筋班/).getByRole('button', { name: '收起' }).click()
  await expect(row(top, /孙磊/)).toBeHidden()
  await top.getByPlaceholder('搜索成员、部门').fill(applicant.name)
  await expect(row(top, /木工班/)).toBeHidden()

  await choose(page, top, applicant.name, '解雇成员')
  const confirm = confirmButton(page)
  await confirm.click()
  await expect(page.getByText('孙磊还有待审批的申请')).toBeVisible()
  await page.getByRole('button', { name: '取消' }).click()
  await expect(row(top, /孙磊/)).toBeVisible()
  expect(server.sent('v5/org-self-person/dismiss').map(({ params }) => params.is_confirm)).toEqual([0])

  await choose(page, top, applicant.name, '解雇成员')
  await confirm.click()
  await expect(page.getByText('孙磊还有待审批的申请')).toBeVisible()
  await confirm.click()
  await expect(top.getByText('没有找到相关成员或部门')).toBeVisible()
  await top.getByPlaceholder('搜索成员、部门').fill('')
  await expect(row(top, /云栖苑项目部.*5人/)).toBeVisible()
  // As it was left before the search.
  await expect(row(top, /钢筋班/)).toHaveAttribute('aria-expanded', 'false')
  expect(await server.as(applicant.phone).post('user/loginpost', { mobile: applicant.phone, password: applicant.password, app_version: 2 }))
    .toMatchObject({ status: 1002 })
})

test('whoever is dismissed together with a department keeps it', async ({ page, server, signIn, top }) => {
  await signIn(administrator, `${PAGE}?project_id=${server.state.projects[0]!.id}`)
  await top.getByPlaceholder('搜索成员、部门').fill(applicant.name)
  await expect(row(top, /木工班/)).toBeHidden()
  await choose(page, top, '主体结构施工队', '编辑节点')
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('tab', { name: '解雇成员/删除部门' }).click()
  // What the search leaves out stands there, too.
  await expect(dialog.getByRole('button', { name: /^木工班/ })).toBeVisible()
  const [crew, member] = [/^钢筋班/, /^孙磊/].map(name => dialog.getByRole('button', { name }))
  await crew!.click()
  await member!.click()
  await crew!.click()
  await expect(member!).toBeHidden()
  await crew!.click()
  await expect(member!).toHaveAttribute('aria-pressed', 'false')
  await member!.click()

  const confirm = confirmButton(page)
  await confirm.click()
  await expect(page.getByText('确定要解雇孙磊，删除钢筋班吗？')).toBeVisible()
  await confirm.click()
  await expect(page.getByText('孙磊还有待审批的申请')).toBeVisible()
  await confirm.click()
  await expect(page.getByText('部门下有人离职，相关部门已保留')).toBeVisible()
  await top.getByPlaceholder('搜索成员、部门').fill('')
  await expect(row(top, /孙磊/)).toBeHidden()
  await expect(row(top, /钢筋班/)).toBeVisible()
})

test('on site a manager adds a crew with its trade, until the right is taken back', async ({ page, server, signIn, top }) => {
  await signIn(manager, PAGE)
  await expect(row(top, /财务部/)).toBeVisible()
  await expect(top.getByRole('button', { name: '财务部的更多操作' })).toBeHidden()

  await top.getByRole('tab', { name: '项目组织架构' }).click()
  await choose(page, top, applicant.name, '添加成员')
  await expect(top.getByLabel('部门', { exact: true })).toHaveValue('钢筋班')
  await page.goBack()
  await row(top, /木工班/).click()
  await top.getByRole('button', { name: '添加子部门' }).click()
  await page.getByPlaceholder('请输入节点名称').fill('木工一班')
  await page.getByRole('button', { name: '班', exact: true }).click()
  await page.getByRole('button', { name: '请选择工种' }).click()
  await page.getByRole('option', { name: '木工' }).click()
  await confirmButton(page).click()
  await expect(row(top, '木工一班')).toHaveAttribute('aria-level', '4')
  expect(server.state.nodes.at(-1)).toMatchObject({ teamKind: 'class', workTypes: ['木工'], nodeType: 1 })

  server.state.grants = []
  await top.getByRole('button', { name: '上移' }).click()
  await expect(page.getByText('您没有编辑项目组织架构的权限')).toBeVisible()
  await expect(row(top, /木工班/)).toHaveAttribute('aria-posinset', '2')
})
