import { accounts, expect, test, throughBackground } from './app'
import { confirmButton } from './forms'

const { administrator, manager, foreman, applicant } = accounts

test('a manager finds somebody by name and gives them another project', async ({ page, server, signIn, top }) => {
  const ownProjects = async () => {
    const { data } = await server.as(foreman.phone).get<{ Name: string }[]>('materialdealapply/getall')
    return data.map(({ Name }) => Name)
  }
  const [housing, tunnel, school] = server.state.projects.map(({ name }) => name)
  expect(await ownProjects()).toEqual([housing])

  await signIn(manager, '/pages/person/list/list')
  await expect(top.getByText('共2人').first()).toBeVisible()
  await top.getByPlaceholder('请输入搜索内容').fill(foreman.name)
  await top.getByText(foreman.name).click()
  await expect(top.getByText(foreman.phone)).toBeVisible()
  await top.getByText('项目权限').click()

  server.fail('materialdealapply/getall', '今天系统维护')
  await top.getByRole('button', { name: '编辑' }).click()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  // Without the projects to choose from there is no choice, which would take all away.
  await expect(top.getByRole('button', { name: '完成' })).toBeHidden()
  await top.getByRole('button', { name: '编辑' }).dblclick()
  await expect(top.getByRole('option', { name: housing })).toHaveAttribute('aria-selected', 'true')
  await top.getByRole('option', { name: tunnel }).click()
  await expect(top.getByRole('option', { name: tunnel })).toHaveAttribute('aria-selected', 'true')
  // A colleague gives them a third one, of which the page hears while the phone was laid aside.
  const { id } = server.state.users.find(({ phone }) => phone === foreman.phone)!
  server.state.identities.find(({ userId }) => userId === id)!.projectIds = [0, 2].map(place => server.state.projects[place]!.id)
  const again = page.waitForResponse(/getuserproject/)
  await throughBackground(page)
  await (await again).finished()
  await page.context().setOffline(true)
  await top.getByRole('button', { name: '完成' }).click()
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await page.context().setOffline(false)
  await top.getByRole('button', { name: '完成' }).dblclick()
  await expect(page.getByText('设置成功')).toBeVisible()
  await expect(top.getByText(tunnel!)).toBeVisible()
  expect(server.sent('userproject/addproject')).toHaveLength(1)
  expect(await ownProjects()).toEqual([housing, tunnel, school])
})

test('somebody is dismissed after the server has asked once more, and taken back', async ({ page, server, signIn, top }) => {
  const login = () => server.as(applicant.phone)
    .post('user/loginpost', { mobile: applicant.phone, password: applicant.password, app_version: 2 })
  await signIn(manager, '/pages/person/userlist/userlist')
  await expect(top.getByText(foreman.name)).toBeVisible()
  await top.getByRole('button', { name: '批量解雇' }).click()
  await expect(page.getByText('请至少选择一名员工进行批量解雇')).toBeVisible()
  await top.getByPlaceholder('请输入关键字').fill(applicant.name)
  await expect(top.getByText(foreman.name)).toBeHidden()

  await top.getByRole('button', { name: '解雇', exact: true }).click()
  await expect(page.getByText('确定要解雇 孙磊 吗？')).toBeVisible()
  await confirmButton(page).click()
  await expect(page.getByText('孙磊还有待审批的申请')).toBeVisible()
  await page.getByRole('button', { name: '取消' }).click()
  expect(await login()).toMatchObject({ status: 1000 })

  await top.getByText(applicant.name).click()
  await top.getByRole('button', { name: '批量解雇' }).click()
  await expect(page.getByText('确定要解雇选中的 1 名员工吗？')).toBeVisible()
  await confirmButton(page).click()
  await expect(page.getByText('孙磊还有待审批的申请')).toBeVisible()
  await confirmButton(page).click()
  await expect(top.getByText('已离职')).toBeVisible()
  await expect(top.getByRole('button', { name: '解雇', exact: true })).toBeHidden()
  expect(await login()).toMatchObject({ status: 1002 })

  await signIn(manager, '/pages/person/list/list')
  await top.getByRole('tab', { name: '离职' }).click()
  await top.getByText('钢筋班').click()
  await top.getByText(applicant.name).click()
  await top.getByRole('button', { name: '更多' }).click()
  await page.getByText('复职').click()
  await confirmButton(page).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(top.getByRole('tab', { name: '离职' })).toBeVisible()
  await expect(top.getByText('钢筋班')).toBeHidden()
  expect(await login()).toMatchObject({ status: 1000 })
})

test('who may not change somebody is refused, and sees what really holds', async ({ page, server, signIn, top }) => {
  await signIn(manager, '/pages/person/list/list')
  await top.getByText('财务部').click()
  await top.getByText('许文静').click()
  await top.getByText('项目权限').click()
  await top.getByRole('button', { name: '编辑' }).click()
  await top.getByRole('option', { name: '全选' }).click()
  await top.getByRole('button', { name: '完成' }).click()
  const refusal = page.getByText('您没有编辑企业组织架构的权限')
  await expect(refusal).toBeVisible()
  await expect(top.getByText('暂无项目')).toBeVisible()

  await page.goBack()
  await expect(refusal).toBeHidden()
  await top.getByRole('button', { name: '更多' }).click()
  await page.getByText('解聘').click()
  await confirmButton(page).click()
  await expect(refusal).toBeVisible()
  await page.goBack()
  await expect(top.getByText('许文静')).toBeVisible()

  await signIn(administrator, '/pages/person/list/list')
  await top.getByText('财务部').click()
  await top.getByText('罗志强').click()
  const right = top.getByRole('checkbox', { name: '权限指定' })
  server.fail('user/modifyauth', '今天系统维护')
  await right.click()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await expect(right).not.toBeChecked()
  await right.click()
  await expect(page.getByText('已授予权限')).toBeVisible()
  await expect(right).toBeChecked()
})

test('legal persons are picked, share the projects, and hand on the default', async ({ page, signIn, top }) => {
  await signIn(administrator, '/pages/person/legal/legal')
  const card = (name: string) => top.locator('section', { hasText: '手机号' }).filter({ hasText: name })
  const add = async (name: string) => {
    await top.getByRole('button', { name: '添加法人' }).click()
    await top.getByPlaceholder('搜索成员、部门').fill(name)
    // Only then nothing moves any more.
    await expect(top.getByRole('treeitem').last()).toContainText(name)
    await top.getByRole('treeitem', { name }).first().click()
  }
  await add('罗志强')
  await expect(page.getByText('已添加：罗志强')).toBeVisible()
  await expect(top.getByText('共 2 位')).toBeVisible()
  await add('罗志强')
  await expect(page.getByText('该人员已是企业法人')).toBeVisible()

  await card('罗志强').getByRole('button', { name: '指定项目' }).click()
  await top.getByRole('option', { name: /胜辛路.*公司默认法人：陈志远/ }).click()
  await top.getByRole('button', { name: '保存指定' }).click()
  await expect(card('罗志强')).toContainText('胜辛路综合管廊（二期）')

  await expect(card('陈志远')).toContainText('默认法人')
  await card('陈志远').getByRole('button', { name: '删除' }).click()
  await expect(page.getByText('确认删除「陈志远」？其已指定的项目将一并取消。')).toBeVisible()
  await confirmButton(page).click()
  await expect(card('陈志远')).toBeHidden()
  await expect(card('罗志强')).toContainText('默认法人')
})
