import { codes } from '../server/features/siteEntry/businessCodes'
import { accounts, expect, test } from './app'
import { answer, card, drawSignature, fillInForm, phone, scan, sign } from './entry'
import { closeDone, confirmButton, fillIn, pick, pickDate, press, row, tap } from './forms'

const { manager, foreman, financier } = accounts
const newcomer = { phone, name: '韩立冬', password: 'first-day', shows: '' }

test.use({ phone: { files: [card] } })

test('a newcomer comes from the code at the gate to the first payslip, past a forgotten sign-out', async ({
  page, server, signIn, top,
}) => {
  // It opens the app seven times.
  test.slow()
  await page.goto('/')
  await scan(page, top)
  await fillInForm(top)
  await top.getByText('普工').click()
  await tap(top, '提交')
  await press(top, '确认信息无误')
  await sign(page, top)
  await tap(top, '确定')
  await tap(top, '去考试')
  await answer(top, ['2. 错'], ['A. 安全帽'], ['A. 安全带', 'B. 防滑鞋', 'D. 安全绳'], ['A. 走专用梯道'], ['1. 对'])
  await expect(top.getByText('恭喜您，考试通过！')).toBeVisible()
  const entry = server.state.siteEntries.at(-1)!

  const openMessage = async (text: string) => {
    await top.getByRole('tab', { name: '消息' }).click()
    await top.getByText(text).click()
  }
  await signIn(manager, '/pages/notice/index/index')
  await openMessage(`${newcomer.name}的入职申请`)
  await tap(top, '通过')
  await tap(top, '*点击手写签名')
  await drawSignature(page, top)
  await confirmButton(page).click()
  await expect(page.getByText('操作成功')).toBeVisible()

  await page.goto('/favicon.svg')
  await page.evaluate(() => [localStorage, sessionStorage].forEach(storage => storage.clear()))
  await page.goto(`/#/pages/user/login/sanCodeReg/confirmInfo?mode=view&from=result&entry_id=${entry.id}`)
  await expect(top.getByText('没有密码时先点“忘记密码”')).toBeVisible()
  await tap(top, '返回首页')
  await page.getByRole('button', { name: '忘记密码' }).click()
  await expect(page.getByRole('heading', { name: '忘记密码' })).toBeVisible()
  const { password } = newcomer
  await fillIn(top, { 请输入手机号: phone, 请输入密码: password, 请再次输入密码: password })
  await tap(top, '获取验证码')
  await expect(page.getByText('验证码已发送')).toBeVisible()
  await fillIn(top, { 请输入验证码: server.smsCode(phone)! })
  await tap(top, '确认')
  await expect(top.getByText('记住密码')).toBeVisible()
  await fillIn(top, { 请输入手机号: phone, 请输入密码: password })
  await tap(top, '登录')
  await tap(top, '同意')

  await expect(page.getByRole('button', { name: '签到 上班打卡', exact: true })).toBeVisible()
  await page.evaluate(text => { window.testAnswers.scan = { code: 0, data: { originalValue: text } } }, codes.signedTeamSignIn.text)
  await page.getByRole('button', { name: '扫一扫' }).click()
  await drawSignature(page, top)
  await expect(page.getByText('签到成功')).toBeVisible()
  const shift = server.state.signIns.at(-1)!
  expect(shift.leaderPersonId).toBe(server.state.users.find(({ phone }) => phone === foreman.phone)!.personId)

  // A night passes.
  const yesterday = server.state.ago(1).slice(0, 10)
  const person = server.state.persons.find(({ id }) => id === entry.personId)!
  shift.startedAt = entry.registeredAt = person.joinedAt = `${yesterday} 07:05:00`
  await signIn(newcomer)
  await page.getByRole('button', { name: '通知中心' }).click()
  await openMessage(`您${yesterday}没有签退，请补卡`)
  await expect(row(top, '签退时间')).toContainText(`${yesterday} 17:30`)
  await top.getByText('现场施工', { exact: true }).click()
  await fillIn(top, { 请填写补卡原因: '下班时手机没电' })
  await tap(top, '提交')
  await closeDone(page, '返回')
  await signIn(foreman, '/pages/user/approval/patchArv')
  await tap(top.locator('.card', { hasText: newcomer.name }), '同意')
  await tap(top, '确定')
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(shift.end!.at).toBe(`${yesterday} 17:30:00`)

  await signIn(financier, '/pages/wages/wagesCcount')
  await pick(top, '薪资组', '日薪')
  await row(top, '参与人员').click()
  await top.getByRole('option', { name: newcomer.name }).click()
  await tap(top, '确定')
  await pickDate(top, '截止日期')
  await tap(top, '提交')
  await closeDone(page)
  const run = top.locator('.card').first()
  await run.getByRole('button', { name: '发送工资条' }).click()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(run).toContainText('已发送')

  await signIn(newcomer)
  await top.getByText('工资查看').click()
  await top.getByText('工资条').click()
  await expect(top.getByRole('row', { name: newcomer.name })).toContainText('380')
  await signIn(newcomer, '/pages/agreement/agreement')
  await expect(top.locator('.card', { hasText: '劳动合同' })).toContainText('已生效')
})
