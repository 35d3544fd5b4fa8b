import type { Locator } from '@playwright/test'
import { accounts, expect, test, throughBackground } from './app'
import { confirmButton, fillIn, row } from './forms'
import { choose } from './structure'

const { administrator, manager, worker, stranger } = accounts
const STRUCTURE = '/pages/person/structurev2/structure'

async function turn(top: Locator, label: string, to: string) {
  await row(top, label).getByRole('button').click()
  await top.getByRole('dialog').getByText(to).click()
  await top.getByRole('button', { name: '确认' }).click()
  await expect(top.getByRole('dialog')).toBeHidden()
}

const item = (top: Locator, name: string) => top.getByRole('treeitem', { name, exact: true })

test('an administrator takes somebody on, with rights and working hours, who finds these at the next login', async ({
  page, server, signIn, top,
}) => {
  await signIn(administrator, STRUCTURE)
  const confirm = top.getByRole('button', { name: '确定' })

  await choose(page, top, '工程部', '添加成员')
  await fillIn(top, { 请输入或从通讯录中选择: stranger.name, 请输入手机号: '+86 138-0000 0009' })
  await confirm.click()
  await expect(top.getByText('请选择职位')).toBeVisible()
  await top.getByRole('button', { name: '工程师', exact: true }).click()
  await row(top, '直属领导').click()
  await page.getByRole('dialog').getByPlaceholder('搜索成员、部门').fill(manager.name)
  await expect(top.getByRole('treeitem', { name: /财务部/ })).toBeHidden()
  await top.getByRole('treeitem', { name: /周敏/ }).last().click()
  await confirmButton(page).click()
  await expect(row(top, '直属领导').getByRole('textbox')).toHaveValue(manager.name)
  await confirm.dblclick()
  await expect(page.getByText('操作成功')).toBeVisible()
  await expect(top.getByRole('treeitem', { name: `工程师（${stranger.name}）` })).toBeVisible()
  expect(server.sent('v5/org-self-person/add')).toHaveLength(1)

  await choose(page, top, stranger.name, '权限设置')
  for (const group of ['消息与审批', '考勤与薪酬', '项目与物资']) await item(top, group).getByRole('button', { name: '收起' }).click()
  await item(top, '审批流程配置').click()
  await expect(item(top, '组织架构')).toBeChecked()
  await item(top, '新建项目组织架构').click()
  await confirm.click()
  await expect(page.getByText('保存成功')).toBeVisible()

  await choose(page, top, '工程部', '考勤设置')
  await expect(top.getByText('合计工作时长:8小时')).toBeVisible()
  await expect(top.getByRole('button', { name: '删除' })).toBeHidden()
  await turn(top, '开始时间', '14时')
  await expect(page.getByText('休息开始时间必须早于结束时间')).toBeVisible()
  await expect(row(top, '开始时间')).toContainText('12:00')
  await turn(top, '下班时间', '18时')
  await top.getByRole('button', { name: '六' }).click()
  await confirm.click()
  await expect(page.getByText('保存成功')).toBeVisible()

  await choose(page, top, stranger.name, '编辑成员')
  await expect(row(top, '直属领导').getByRole('textbox')).toHaveValue(manager.name)
  await top.getByRole('button', { name: '预算员' }).click()
  await throughBackground(page)
  await confirm.click()
  await expect(top.getByRole('treeitem', { name: `预算员（${stranger.name}）` })).toBeVisible()

  await signIn(stranger)
  await expect(page.getByText('人员管理')).toBeVisible()
  await expect(page.getByText('工资管理')).toBeHidden()
  await signIn(stranger, STRUCTURE)
  await expect(top.getByRole('button', { name: '财务部的更多操作' })).toBeVisible()
  const { data } = await server.as(stranger.phone).get('user/getinfo')
  expect(data).toMatchObject({ dname: '工程部', attendance: { endtime: '18:30:00', days: '1,2,3,4,5,6', hour: 9 } })
})

test('contacts come from the phone, from a file where the phone keeps them to itself, or from among the employees', async ({
  page, signIn, top,
}) => {
  await signIn(administrator, STRUCTURE)
  await choose(page, top, '材料设备部', '添加成员')
  const source = top.getByRole('button', { name: '从通讯录或员工中选择' })
  await source.click()
  await page.getByRole('button', { name: '从通讯录选择' }).click()
  await expect(page.getByText('未读取到通讯录信息')).toBeVisible()
  await confirmButton(page).click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '去导入' }).click()
  const card = 'BEGIN:VCARD\nFN:何建军\nTEL:138-1234-0001\nTEL:13812340002\nEND:VCARD'
  await (await chooser).setFiles({ name: 'contacts.vcf', mimeType: 'text/vcard', buffer: Buffer.from(card) })
  await top.getByRole('option', { name: '何建军：13812340002' }).click()
  await expect(top.getByLabel('手机号')).toHaveValue('13812340002')

  // The file is there next time; what the phone itself has comes first.
  await page.evaluate(() => { window.testAnswers.contacts = [{ name: '丁一', phones: ['+86 139-1234-0003'] }] })
  await source.click()
  await page.getByRole('button', { name: '从通讯录选择' }).click()
  await top.getByRole('option').click()
  await expect(top.getByLabel('姓名')).toHaveValue('丁一')
  await expect(top.getByLabel('手机号')).toHaveValue('13912340003')

  await source.click()
  await page.getByRole('button', { name: '选择员工' }).click()
  await top.getByRole('option', { name: manager.name }).click()
  await expect(top.getByLabel('手机号')).toHaveValue(manager.phone)
})

test('positions are kept in the form, which a refusal corrects', async ({ page, server, signIn, top }) => {
  await signIn(administrator, STRUCTURE)
  await choose(page, top, '材料设备部', '添加成员')
  await fillIn(top, { 请输入或从通讯录中选择: stranger.name, 请输入手机号: stranger.phone })
  await top.getByText('任职者').click()

  const hold = (name: string) => top.getByRole('button', { name }).click({ delay: 600 })
  await hold('部门经理')
  await expect(page.getByText('当前职位是系统职位，无法操作')).toBeVisible()
  await top.getByRole('button', { name: '添加职位' }).click()
  await page.getByPlaceholder('请输入职位名称').fill('材料员')
  await confirmButton(page).click()
  await top.getByRole('button', { name: '材料员' }).click()
  await hold('材料员')
  await page.getByRole('button', { name: '重命名' }).click()
  await page.getByPlaceholder('请输入职位名称').fill('仓库管理员')
  await confirmButton(page).click()
  await expect(top.getByRole('button', { name: '仓库管理员', pressed: true })).toBeVisible()
  await hold('仓库管理员')
  await page.getByRole('button', { name: '删除' }).click()
  await confirmButton(page).click()
  await expect(top.getByRole('button', { name: '仓库管理员' })).toBeHidden()

  const confirm = top.getByRole('button', { name: '确定' })
  await confirm.click()
  await expect(top.getByText('请选择职位')).toBeVisible()
  await top.getByRole('button', { name: '资料员' }).click()
  const refusal = { status: 1001, message: '该部门已有任职者', data: { is_dept_leader: 0 } }
  server.fail('v5/org-self-person/add', { body: refusal })
  await confirm.click()
  await expect(page.getByText('该部门已有任职者')).toBeVisible()
  await expect(top.getByRole('radio', { name: '成员' })).toBeChecked()
  await confirm.click()
  await expect(top.getByRole('treeitem', { name: `资料员（${stranger.name}）` })).toBeVisible()
})

test('a superior whom the tree doesn\'t show stays who they are', async ({ page, server, signIn, top }) => {
  const { state } = server
  const at = (name: string) => state.seats.filter(({ nodeId }) => nodeId === state.nodes.find(node => node.name === name)!.id)
  const [member, superior] = [at('工程部').find(({ isLeader }) => !isLeader)!, at('木工班')[0]!]
  member.superiorId = superior.personId

  await signIn(administrator, STRUCTURE)
  await choose(page, top, worker.name, '编辑成员')
  await row(top, '直属领导').click()
  await confirmButton(page).click()
  await top.getByRole('button', { name: '资料员' }).click()
  await top.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(member).toMatchObject({ position: '资料员', superiorId: superior.personId })
})

for (const [entry, path, loaded] of [
  ['权限设置', 'v5/app-button-type/menu', '全选'],
  ['考勤设置', 'v5/attendance/node-info', '固定班制'],
] as const) {
  test(`${entry} that didn't load can't be saved over what is stored`, async ({ page, server, signIn, top }) => {
    await signIn(administrator, STRUCTURE)
    server.fail(path, '今天系统维护')
    await choose(page, top, '人力行政部', entry)
    await expect(top.getByText('今天系统维护')).toBeVisible()
    await expect(top.getByRole('button', { name: '确定' })).toBeDisabled()
    await top.getByRole('button', { name: '重新加载' }).click()
    await expect(top.getByText(loaded)).toBeVisible()
    await expect(top.getByRole('button', { name: '确定' })).toBeEnabled()
  })
}

test('whoever goes back during a slow save sees in the tree what has come of it', async ({ page, server, signIn, top }) => {
  await signIn(administrator, STRUCTURE)
  await choose(page, top, '材料设备部', '添加成员')
  await fillIn(top, { 请输入或从通讯录中选择: stranger.name, 请输入手机号: stranger.phone })
  await top.getByRole('button', { name: '部门经理' }).click()
  let answer = () => {}
  server.fail('v5/org-self-person/add', { delay: new Promise<void>(resolve => { answer = resolve }) })
  await page.getByRole('button', { name: '确定' }).last().click()
  await expect.poll(() => server.sent('v5/org-self-person/add')).toHaveLength(1)
  await page.goBack()
  await expect(top.getByRole('treeitem', { name: '材料设备部' })).toBeVisible()
  answer()
  await expect(top.getByRole('treeitem', { name: stranger.name })).toBeVisible()
})

test('whoever writes the next member into a form whose answer was lost renames nobody', async ({ page, server, signIn, top }) => {
  await signIn(administrator, STRUCTURE)
  await choose(page, top, '工程部', '添加成员')
  const add = async (name: string, phone: string) => {
    await fillIn(top, { 请输入或从通讯录中选择: name, 请输入手机号: phone })
    await top.getByRole('button', { name: '确定' }).click()
  }
  await top.getByRole('button', { name: '工程师', exact: true }).click()
  server.fail('v5/org-self-person/add', { isLost: 'answer' })
  await add('方志华', '13800001111')
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await add('陶小军', '13800002222')
  await page.getByText('另外提交一份').click()
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(server.state.users.slice(-2)).toMatchObject([{ name: '方志华', phone: '13800001111' }, { name: '陶小军', phone: '13800002222' }])
})
