import type { Locator, Page } from '@playwright/test'
import { accounts, expect, test, throughBackground } from './app'
import { fillIn, pick, row } from './forms'
import type { Server } from './signIn'

const { administrator, worker } = accounts

interface Phone {
  page: Page
  top: Locator
  server: Server
}

interface Person {
  phone: string
  name: string
  password: string
}

async function getCode({ page, top, server }: Phone, number: string) {
  await top.getByRole('button', { name: '获取验证码' }).click()
  await expect(page.getByText('验证码已发送')).toBeVisible()
  await fillIn(top, { 请输入验证码: server.smsCode(number)! })
}

async function fillInPerson(phone: Phone, person: Person) {
  const { phone: number, name, password } = person
  await fillIn(phone.top, { 请输入手机号: number, 请输入姓名: name, 请输入密码: password, 请确认密码: password })
  await getCode(phone, number)
  await phone.top.locator('.van-checkbox__icon').click()
}

const register = (top: Locator) => top.getByRole('button', { name: '注册', exact: true })

async function logIn(top: Locator, { phone, password }: { phone: string; password: string }) {
  await expect(top.getByText('记住密码')).toBeVisible()
  await fillIn(top, { 请输入手机号: phone, 请输入密码: password })
  await top.getByRole('button', { name: '登录', exact: true }).click()
}

/** Asked once on each phone. */
const agree = (top: Locator) => top.getByRole('button', { name: '同意', exact: true }).click()

/** Ends the registration of somebody who joins: they can log in, and wait to be taken on. */
async function registerEmployee(phone: Phone, employee: Person) {
  const { page, top } = phone
  await fillInPerson(phone, employee)
  await register(top).click()
  await logIn(top, employee)
  await agree(top)
  await expect(page.getByText('入职申请审核中')).toBeVisible()
}

test('a company registers once, and its administrator signs in', async ({ page, server, top }) => {
  const founder = { phone: '13911110001', name: '郑秋', password: 'sunny-day' }

  await page.goto('/')
  await page.getByRole('button', { name: '企业注册' }).click()
  // The complaint of the field that is left mustn't push the button away from under the finger.
  await top.getByPlaceholder('请输入信用代码').tap()
  await register(top).tap()
  await expect(top.getByText('请输入手机号', { exact: true })).toBeInViewport()
  await expect(top.getByText('请选择组织架构模板', { exact: true }).last()).toBeVisible()

  await pick(top, '组织架构模板', '劳务企业标准架构')
  await pick(top, '企业分类', '施工总承包')
  // A contractor may not use the template that was chosen before.
  await expect(row(top, '组织架构模板')).toContainText('请选择')
  await pick(top, '组织架构模板', '施工企业标准架构')
  await row(top, '专业分类').click()
  await top.getByText('机电安装').click()
  await top.getByRole('button', { name: '确定' }).click()
  await expect(top.getByLabel('专业分类')).toHaveValue('电气,暖通,智能化')
  await fillIn(top, { 请输入企业名称: '苏州新程建设有限公司', 请输入信用代码: '91320500MA1XC00001' })
  await fillInPerson({ page, top, server }, founder)
  expect(server.sent('v5/app/user/register')).toHaveLength(0)
  await register(top).dblclick()
  await logIn(top, founder)
  await agree(top)
  expect(server.sent('v5/app/user/register')).toHaveLength(1)
  expect(server.state.companies.at(-1)!.specialtyIds).toHaveLength(3)
  await expect(page.getByText(`Hi、${founder.name}`)).toBeVisible()
  await page.getByRole('button', { name: '编辑' }).click()
  await expect(top.getByLabel('企业名称')).toHaveValue('苏州新程建设有限公司')
})

test('an employee joins a company, after a list that did not come and another choice', async ({ page, server, top }) => {
  const employee = { phone: '13911110002', name: '何平', password: 'rainy-day' }
  const chooseDepartment = async () => {
    await row(top, '所在部门').click()
    await top.getByRole('treeitem').first().click()
  }
  await page.goto('/')
  // Whoever finds only then that they have no account yet gets on with one tap.
  await top.getByPlaceholder('请输入密码').tap()
  await page.getByRole('button', { name: '员工注册' }).tap()
  await row(top, '项目名称').getByRole('button').click()
  await expect(page.getByText('请先选择企业')).toBeVisible()

  server.fail('v5/project/project', '今天系统维护')
  await pick(top, '企业名称', '上海澄垣建设工程有限公司')
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await pick(top, '项目名称', '云栖苑')
  await chooseDepartment()
  await pick(top, '职位名称', '钢筋工')

  await pick(top, '企业名称', '上海砺行建筑劳务有限公司')
  await expect(row(top, '项目名称')).toContainText('请选择项目')
  await expect(row(top, '职位名称')).toContainText('请选择职位名称')
  await chooseDepartment()
  await pick(top, '职位名称', '工程师')
  // Whoever looks for the code among their messages may find the app started anew.
  await throughBackground(page)
  await page.reload()
  await registerEmployee({ page, top, server }, employee)
})

test('a department registers under its company, and an employee joins it', async ({ page, server, top }) => {
  const head = { phone: '13911110003', name: '沈洁', password: 'windy-day' }
  const employee = { phone: '13911110004', name: '方明', password: 'foggy-day' }
  await page.goto('/')
  await page.getByRole('button', { name: '其他注册' }).click()
  await page.getByText('部门注册').click()
  await pick(top, '企业名称', '上海澄垣建设工程有限公司')
  await fillIn(top, { 请输入部门名称: '隧道事业部' })
  await fillInPerson({ page, top, server }, head)
  server.fail('v5/app/user/register', { isLost: 'answer' })
  await register(top).click()
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await register(top).click()
  await expect(page.getByText('注册成功')).toBeVisible()
  expect(server.sent('v5/app/user/register')).toHaveLength(1)

  await top.getByRole('button', { name: '员工注册' }).click()
  await pick(top, '选择类型', '部门类')
  await pick(top, '部门名称', '隧道事业部')
  await expect(top.getByLabel('所在部门')).toHaveValue('隧道事业部')
  await pick(top, '项目名称', '云栖苑')
  await pick(top, '职位名称', '工程师')
  await registerEmployee({ page, top, server }, employee)
})

test('a forgotten password is set anew, whatever happens on the way, and the old one no longer works', async ({ page, server, top }) => {
  const password = 'new-password'
  await page.goto('/')
  await page.getByRole('button', { name: '忘记密码' }).click()
  await expect(page.getByRole('heading', { name: '忘记密码' })).toBeVisible()
  await fillIn(top, { 请输入手机号: worker.phone, 请输入密码: password, 请再次输入密码: 'another' })
  await getCode({ page, top, server }, worker.phone)
  await top.getByRole('button', { name: /秒后重发/ }).click()
  await expect(page.getByText('倒计时结束后再发送')).toBeVisible()

  const confirm = top.getByRole('button', { name: '确认' })
  await confirm.click()
  await expect(top.getByText('两次输入的密码不相等')).toBeVisible()
  expect(server.sent('user/forgetpasspost')).toHaveLength(0)

  await fillIn(top, { 请再次输入密码: password })
  for (const [trouble, message] of [['今天系统维护', '今天系统维护'], [{ isLost: true }, '请检查您的网络状况']] as const) {
    server.fail('user/forgetpasspost', trouble, Infinity)
    await confirm.click()
    await expect(page.getByText(message)).toBeVisible()
  }
  server.fail('user/forgetpasspost', { isLost: 'answer' })
  await confirm.click()
  const logsIn = () => server.as(worker.phone).post('user/loginpost', { mobile: worker.phone, password, app_version: 2 })
  await expect.poll(async () => (await logsIn()).status).toBe(1000)
  await expect(page.getByText('加载中')).toBeHidden()
  // The last key of the keyboard does the same.
  await top.getByPlaceholder('请输入验证码').press('Enter')

  await expect(page.getByText('修改密码成功')).toBeVisible()
  await logIn(top, worker)
  await agree(top)
  await expect(page.getByText('手机号或密码错误')).toBeVisible()
  await logIn(top, { ...worker, password })
  await expect(page.getByText(`Hi、${worker.name}`)).toBeVisible()
})

test('both agreements open wherever somebody agrees to them, and as plain web pages that run nothing', async ({
  page, server, signIn, top,
}) => {
  const agreements = [['《服务协议》', '服务协议'], ['《隐私政策》', '隐私政策']] as const
  const readBoth = async () => {
    for (const [link, title] of agreements) {
      await top.getByRole('button', { name: link }).click()
      await expect(top.getByRole('heading', { name: `Tandrel${title}` })).toBeVisible()
      await top.getByRole('button', { name: '返回' }).click()
    }
  }
  await page.goto('/')
  await readBoth()
  await signIn(administrator)
  await page.getByRole('button', { name: '编辑' }).click()
  await readBoth()

  const content = '<p>第一条</p><img src="x" onerror="document.title = \'ran\'"><p>最后一条</p>'
  for (const [file, kind, title] of [['userAgree', 'service', '服务协议'], ['userPrivacy', 'private', '隐私政策']]) {
    server.fail(`agreement/show/${kind}`, { body: { status: 1000, data: { content } } })
    await page.goto(`/hybrid/html/${file}.html`)
    await expect(page.getByText('最后一条')).toBeVisible()
    await expect(page).toHaveTitle(title!)
  }
})
