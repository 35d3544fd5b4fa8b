import type { Locator, Page } from '@playwright/test'
import { drawSignature } from './entry'
import { confirmButton, fillIn, row, tap } from './forms'
import { accounts, expect, test, type Phone } from './phone'

const { administrator, foreman, manager, worker } = accounts
const photo = (name: string) => `server/files/adverts/${name}.jpg`

async function logIn(page: Page, top: Locator, { phone, password, name }: typeof worker) {
  await fillIn(top, { 请输入手机号: phone, 请输入密码: password })
  await tap(top, '登录')
  const agreement = page.getByRole('button', { name: '同意', exact: true })
  const home = page.getByText(`Hi、${name}`)
  await expect(agreement.or(home)).toBeVisible()
  if (await agreement.isVisible()) await agreement.click()
  await expect(home).toBeVisible()
}

/** Adds a picture in a way that the phone offers. */
async function take(top: Locator, native: Phone, way: string, file: string) {
  native.picks.push([file])
  await top.getByRole('button', { name: '选择图片' }).click()
  await top.page().getByText(way, { exact: true }).click()
}

for (const kind of ['android', 'ios'] as const) {
  test.describe(kind, () => {
    test.use({ kind })

    test('a talk goes up with its recording, photo and film, and nothing of it or its writer stays behind', async ({
      page, native, top, server,
    }) => {
      await page.goto('/')
      await logIn(page, top, foreman)
      await top.getByText('工作日志').click()
      await top.getByRole('option', { name: 'A地块2#楼' }).click()
      // It belongs to where the phone is.
      await expect(top.getByText('多云')).toBeVisible()
      await tap(top, '班前教育')
      await top.getByRole('button', { name: '点击录音' }).click()
      await expect(top.getByText('录音中 00:01')).toBeVisible()
      await tap(top, '停止')
      await expect(top.getByPlaceholder('识别结果可编辑')).toHaveValue(/系好安全带/)
      await take(top, native, '拍照', photo('safety-month'))
      await expect(top.getByRole('button', { name: '点击输入说明' })).toHaveCount(1)
      await take(top, native, '录像', 'film.mp4')
      await expect(top.getByRole('button', { name: '点击输入说明' })).toHaveCount(2)
      await tap(top, '提交')
      await expect.poll(() => server.state.journals.at(-1)!.texts.talk_content).toMatch(/系好安全带/)
      expect(server.state.files.slice(-3).map(({ type }) => type)).toEqual(['audio/mp4', 'image/jpeg', 'video/mp4'])
      await expect.poll(native.files).toEqual([])

      // The system ended the app while its user took a photo and spoke.
      native.picks.push([photo('safety-month')])
      await page.evaluate(async () => {
        await window.Capacitor.nativePromise('Camera', 'takePhoto')
        await window.Capacitor.nativePromise('CapacitorAudioRecorder', 'stopRecording')
      })
      // An iPhone makes a copy of a film that is chosen.
      native.picks.push(['film.mp4'])
      await page.evaluate(() => window.Capacitor.nativePromise('Camera', 'chooseFromGallery', { limit: 1 }))
      expect(native.files()).toHaveLength(kind === 'ios' ? 3 : 2)
      await page.goto('/#/pages/user/login/login')
      await logIn(page, top, worker)
      expect(native.files()).toEqual([])
    })
  })
}

test('a claim goes out with its signature', async ({ page, signIn, top, server }) => {
  await signIn(worker, '/pages/cost/cost')
  for (const [label, option] of [['费用类别', '交通费'], ['凭证类别', '收据']] as const) {
    await row(top, label).click()
    await top.getByText(option, { exact: true }).click()
  }
  await top.getByRole('button', { name: '增加明细' }).click()
  await fillIn(top, { 请输入品名: '出租车', 请输入数量: '1', 请输入单价: '46.5' })
  await tap(top, '确定')
  await tap(top, '*点击手写签名')
  await drawSignature(page, top)
  await expect(top.getByAltText('手写签名')).toBeVisible()
  await tap(top, '提交')
  await expect(page.getByText('关闭', { exact: true })).toBeVisible()
  const signature = server.sent().map(({ params }) => params.file as File).filter(Boolean).at(-1)!
  expect([signature.name, signature.type]).toEqual(['file.png', 'image/png'])
})

test('a construction form keeps its photo, and an export opens in the phone\'s viewer', async ({ native, signIn, top, server, page }) => {
  const { formDocuments, formRecords, projects } = server.state
  const info = {
    inspection_part_name: '1#楼/三层', inspection_part_id: '5', province_id: 1, part_tag_id: [],
    project_id: projects[0]!.id, acceptance_document_id: formDocuments[0]!.id, app_target_url: '/pages/formTemplates/customForms',
  }
  await signIn(manager, `/pages/production/exports2?info=${encodeURIComponent(JSON.stringify(info))}`)
  await top.getByRole('button', { name: '添加' }).click()
  await top.getByRole('button', { name: 'C9 照片' }).click()
  // The phone hasn't been asked for its camera yet.
  native.granted.delete('CAMERA')
  native.picks.push([photo('quick-entry')])
  await top.getByRole('button', { name: '选择图片' }).click()
  await expect(page.getByText('需要访问您的相机')).toBeVisible()
  await confirmButton(page).click()
  await page.getByText('拍照', { exact: true }).click()
  await tap(top, '关闭')
  await expect(top.getByRole('button', { name: 'C9 照片' }).locator('img')).toBeVisible()
  await tap(top, '确定')
  await confirmButton(page).click()
  await expect(top.getByText('1#楼/三层')).toBeVisible()
  expect(formRecords.at(-1)!.content).toMatchObject({ jianyanpi: { C9: { fileList: [{ xfileid: expect.any(Number) }] } } })

  await signIn(administrator, '/pages/project/capital/seeCapital')
  await tap(top, '导出报表')
  await expect.poll(() => native.opened).toEqual([expect.stringMatching(/\.xlsx$/)])
})

test('a photo goes up from where an older phone keeps it, and a full phone says why it doesn\'t', async ({ page, native, signIn, top }) => {
  native.version = 29
  native.granted.add('READ_EXTERNAL_STORAGE')
  await signIn(worker, '/pages/cost/cost')
  await take(top, native, '从相册选择', photo('stock-taking'))
  await expect(top.getByRole('button', { name: '删除第1项' })).toBeVisible()

  native.isFull = true
  await take(top, native, '从相册选择', photo('quick-entry'))
  await expect(page.getByText('手机存储空间不足，请清理后重试')).toBeVisible()
  const retry = top.getByRole('button', { name: '点击重试' })
  await expect(retry).toBeVisible()
  native.isFull = false
  await retry.click()
  await expect(retry).toBeHidden()
})

test('a full phone says so also when an export or a recording fails', async ({ page, native, signIn, top }) => {
  const reason = page.getByText('手机存储空间不足，请清理后重试')
  await signIn(administrator, '/pages/project/capital/seeCapital')
  native.isFull = true
  await tap(top, '导出报表')
  await expect(reason).toBeVisible()

  native.isFull = false
  await signIn(foreman, '/pages/journal/index/index')
  await top.getByRole('option', { name: 'A地块2#楼' }).click()
  await tap(top, '班前教育')
  await top.getByRole('button', { name: '点击录音' }).click()
  native.isFull = true
  await tap(top, '停止')
  await expect(reason).toBeVisible()
})

test('a picture that was saved from the app stays in the album once it has been sent', async ({ page, native, signIn, top }) => {
  // It has no newer way to choose photos: they are handed over where they lie.
  native.version = 29
  await signIn(manager, '/pages/user/teamSign/teamSign')
  await expect(top.getByAltText('考勤码')).toBeVisible()
  await tap(top, '保存二维码')
  await expect(page.getByText('二维码已保存到相册')).toBeVisible()
  const [picture] = native.saved
  await signIn(worker, '/pages/cost/cost')
  await take(top, native, '从相册选择', picture!)
  await expect(top.getByRole('button', { name: '删除第1项' })).toBeVisible()
  await tap(top, '删除第1项')
  await confirmButton(page).press('Enter')
  await expect(top.getByRole('button', { name: '删除第1项' })).toBeHidden()
  await take(top, native, '从相册选择', picture!)
  await expect(top.getByRole('button', { name: '删除第1项' })).toBeVisible()
})

test('a message that comes while somebody works is shown, and sends them nowhere', async ({ native, signIn }) => {
  native.startBy('pushNotificationReceived', { title: '请假待审批', body: '', data: {} })
  await signIn(worker)
  await expect.poll(() => [native.notifications, native.settings]).toEqual([['请假待审批'], []])
})

test('the message that started the app opens its page once, however often the system starts it anew', async ({ page, native, signIn }) => {
  const notification = { id: '0:1', data: { redirect_url: '/pages/user/leave/leave' } }
  native.startBy('pushNotificationActionPerformed', { notification })
  await signIn(worker)
  await expect(page).toHaveURL(/leave/)
  await signIn(worker)
  await expect(page.getByText(`Hi、${worker.name}`)).toBeVisible()
  await page.waitForTimeout(1000)
  await expect(page).toHaveURL(/index$/)
})

test.describe('ios', () => {
  test.use({ kind: 'ios' })

  test('a message opens its page though an earlier one had its number', async ({ page, native, signIn }) => {
    for (const route of ['pages/user/leave/leave', 'pages/user/patch/patch']) {
      native.startBy('pushNotificationActionPerformed', { notification: { id: '1', data: { redirect_url: `/${route}` } } })
      await signIn(worker)
      await expect(page).toHaveURL(new RegExp(route))
    }
  })
})
