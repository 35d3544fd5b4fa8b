import type { Page } from '@playwright/test'
import { accounts, expect, test, throughBackground } from './app'
import { choosePhotos, fillIn, pick, row, sendPhotos } from './forms'

const { administrator, manager, worker } = accounts

/** It is told for half a second only, which a busy computer may miss unless it has begun to look before. */
const seeSaved = (page: Page) => page.waitForFunction(() => document.body.innerText.includes('修改成功！'))

async function openMore(page: Page, entry: string) {
  await page.getByRole('button', { name: '编辑' }).click()
  await page.getByRole('button', { name: '更多' }).click()
  await page.getByRole('button', { name: entry }).click()
}

test('profile and avatar are changed and still there after signing in again', async ({ page, server, signIn, top }) => {
  await signIn(worker)
  await page.getByRole('button', { name: '编辑' }).click()
  const save = page.getByRole('button', { name: '保存' })
  await save.click()
  await expect(page.getByText('请选择地区').last()).toBeVisible()

  await page.getByLabel('身份证号').fill('32058619901231441x')
  await row(top, '地区').click()
  await page.getByText('江苏省').click()
  await page.getByRole('button', { name: '确认' }).click()
  await page.getByLabel('详细住址').fill('新成路500弄')
  await pick(top, '性别', '保密')
  await page.getByText('头像').click()
  await choosePhotos(page.locator('body'), ['safety-month'], '更换头像')
  await expect.poll(() => server.sent('user/userfacemodifypost').length).toBe(1)
  await Promise.all([seeSaved(page), save.dblclick()])
  await expect(save).toBeHidden()
  expect(server.sent('user/modifypost')).toHaveLength(1)

  await signIn(worker)
  await page.getByRole('button', { name: '编辑' }).click()
  await expect(row(top, '出生日期')).toContainText('1990-12-31')
  await expect(page.getByLabel('地区')).toHaveValue(/^江苏省-/)
  await expect(row(top, '性别')).toContainText('保密')
  await expect(page.getByAltText('头像').last()).toHaveAttribute('src', /uploads/)
})

test('what was changed in the profile stays, whatever else is looked at, and what was only looked at does too', async ({
  page, server, signIn, top,
}) => {
  server.fail('v5/user/info', { delay: 500 }, Infinity)
  await signIn(manager, '/pages/user/mine/mine')
  const name = page.getByLabel('姓名')
  await name.fill('周小敏')
  await name.press('Enter')
  await expect(name).not.toBeFocused()
  await pick(top, '性别', '保密')
  await page.getByText('头像').click()
  await choosePhotos(page.locator('body'), ['safety-month'], '更换头像')
  await expect(page.getByAltText('头像')).toHaveAttribute('src', /uploads/)
  await row(top, '地区').click()
  await page.getByRole('button', { name: '确认' }).click()

  await page.getByText('版本更新').click()
  await expect(page.getByRole('heading', { name: '版本更新' })).toBeVisible()
  await page.goBack()
  await throughBackground(page)
  await Promise.all([seeSaved(page), page.getByRole('button', { name: '保存' }).click()])
  expect(server.sent('user/modifypost')[0]!.params).toMatchObject({
    UserName: '周小敏', sex: 2, location: [{ id: '310000' }, { id: '310100' }, { id: '310114' }],
  })
})

test('the professional category is kept, and never overwritten by what could not be read', async ({ page, server, signIn, top }) => {
  const save = top.getByRole('button', { name: '确定' })
  const open = () => signIn(manager, '/pages/user/mine/setCategory')
  await open()
  await pick(top, '地区', '上海市')
  await pick(top, '工程类别', '房屋建筑工程')
  await pick(top, '规范', '上海市住宅工程质量验收规程')
  await page.getByText('分户验收').click()
  await save.click()
  await expect(page.getByText('设置成功')).toBeVisible()

  server.fail('v3/app/acceptanceDocument/getCategory', '今天系统维护', 2)
  await open()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await expect(row(top, '规范')).toContainText('上海市住宅工程质量验收规程')
  await expect(save).toBeDisabled()
  // The other pickers don't wait for the list that was refused.
  await pick(top, '工程类别', '市政基础设施工程')
  await pick(top, '工程类别', '房屋建筑工程')
  await expect(page.getByRole('treeitem', { name: '渗漏' })).toBeChecked()
  await expect(save).toBeEnabled()
})

test('a person is put on the blacklist with a photo, and taken off', async ({ page, server, signIn, top }) => {
  await signIn(administrator)
  await openMore(page, '黑名单')
  await page.getByRole('button', { name: '添加' }).click()
  const confirm = page.getByRole('button', { name: '确定' })
  await fillIn(top, {
    请输入姓名: '丁一', 请输入电话号: '13900000099', 请输入身份证号: '32058619901331441x', 请输入加入黑名单原因: '多次酒后上岗',
  })
  await confirm.click()
  await expect(page.getByText('身份证号不正确')).toBeVisible()
  await fillIn(top, { 请输入身份证号: '32058619901231441x' })

  let arrive = () => {}
  server.fail('xfile/upload', { delay: new Promise<void>(resolve => { arrive = resolve }) })
  await choosePhotos(top, ['safety-month'])
  await confirm.click()
  await expect(page.getByText('图片上传中，请稍候')).toBeVisible()
  expect(server.sent('blacklist/add')).toHaveLength(0)
  arrive()
  server.fail('blacklist/add', '今天系统维护')
  await expect(async () => {
    await confirm.click()
    await expect(page.getByText('今天系统维护')).toBeVisible({ timeout: 500 })
  }).toPass()
  await confirm.click()

  await page.getByText('丁一').click()
  await page.getByRole('button', { name: '查看第1张图片' }).click()
  await page.goBack()
  await page.getByRole('button', { name: '更多' }).last().click()
  await page.getByText('移出黑名单').click()
  await expect(page.getByText('确定要将丁一移出黑名单吗？')).toBeVisible()
  await confirm.last().click()
  await expect(page.getByText('移出黑名单成功')).toBeVisible()
  await expect(page.getByText('冯二宝')).toBeVisible()
  await expect(page.getByText('丁一')).toBeHidden()
})

test('feedback goes without a failed photo only when its writer agrees, and its reply is read', async ({ page, server, signIn, top }) => {
  await signIn(worker)
  await openMore(page, '意见反馈')
  const submit = page.getByRole('button', { name: '提交' })
  await submit.click()
  await expect(page.getByText('请输入反馈内容')).toBeVisible()

  await page.getByText('功能问题').click()
  await page.getByLabel('我要反馈').fill('水印照片的时间不对')
  server.fail('workprocesslist/upload', '照片看不清，请重拍')
  await sendPhotos(top, ['safety-month', 'stock-taking'])
  await expect(page.getByText('点击重试')).toBeVisible()
  await expect.poll(() => server.state.files.length).toBeGreaterThan(1)
  await submit.click()
  await expect(page.getByText('有1张图片未上传成功')).toBeVisible()
  await page.getByRole('button', { name: '取消' }).click()
  expect(server.sent('v2/app/serviceOrder/storeFeedback')).toHaveLength(0)
  await submit.click()
  await page.getByRole('button', { name: '仍然提交' }).click()
  await expect(page.getByText('提交成功')).toBeVisible()

  const feedback = server.state.feedback.at(-1)!
  expect(feedback.fileIds).toEqual([server.state.files.at(-1)!.id])
  await server.as(administrator.phone).post('v2/app/serviceOrder/upFeedback', { id: feedback.id, content: '请打开自动校时' })
  await expect(page.getByRole('heading', { name: '个人信息' })).toBeVisible()
  await page.getByRole('button', { name: '更多' }).click()
  await page.getByRole('button', { name: '意见反馈' }).click()
  await page.getByRole('button', { name: '我的反馈' }).click()
  await page.getByRole('button', { name: '查看' }).first().click()
  await expect(page.getByText('请打开自动校时')).toBeVisible()
})

test('an administrator answers feedback once', async ({ page, server, signIn }) => {
  await signIn(administrator)
  await openMore(page, '意见箱')
  await page.getByRole('button', { name: '查看' }).first().click()
  await page.getByRole('button', { name: '回复' }).click()
  const reply = page.getByPlaceholder('请输入内容')
  await reply.fill('已修复')
  server.fail('v2/app/serviceOrder/upFeedback', '今天系统维护')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  server.fail('v2/app/serviceOrder/feedbackInfo', { isLost: true })
  await page.getByRole('button', { name: '确定' }).click()
  await expect(reply).toBeHidden()
  await expect(page.getByText('已修复')).toBeVisible()
  await expect(page.getByRole('button', { name: '回复' })).toBeHidden()
})

test('a cancelled account leaves nothing on the phone', async ({ page, signIn }) => {
  await signIn(worker)
  await openMore(page, '注销账号')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('记住密码')).toBeVisible()
  const kept = await page.evaluate(() => JSON.stringify(localStorage))
  for (const secret of [worker.phone, worker.name, 'token']) expect(kept).not.toContain(secret)
})

test('a newer version is announced and described', async ({ page, server, signIn }) => {
  server.state.newestVersion = { code: 999, name: '9.9.9', info: '签到照片上传更稳定', downloadUrl: '' }
  await signIn(worker)
  await page.getByRole('button', { name: '编辑' }).click()
  await page.getByText('发现新版本').click()
  await expect(page.getByText('发现新版本：Tandrel 9.9.9')).toBeVisible()
  await expect(page.getByText('签到照片上传更稳定')).toBeVisible()
})

test.describe('on an iPhone', () => {
  test.use({ phone: { platform: 'ios', actions: [] } })

  test('somebody without a login shares the app and is led to the login page', async ({ page }) => {
    await page.goto('/#/pages/share/share')
    await expect(page.getByRole('button', { name: 'Android版下载' })).toBeHidden()
    await page.getByRole('button', { name: 'iPhone版下载' }).click()
    await expect(page.getByText('该机已下载此App!')).toBeVisible()
    await page.getByRole('button', { name: '分享', exact: true }).click()
    await page.getByText('朋友圈').click()
    await expect(page.getByText('分享成功')).toBeVisible()
    expect(await page.evaluate(() => window.testAnswers.actions)).toMatchObject([
      { action: 'shareLink', details: { scene: 'WXSceneTimeline', title: 'Tandrel-APP' } },
    ])
    await page.getByRole('button', { name: '返回首页' }).click()
    await expect(page.getByText('记住密码')).toBeVisible()
  })
})
