import type { Page } from '@playwright/test'
import encodeQR from 'qr'
import { codes } from '../server/features/siteEntry/businessCodes'
import { accounts, expect, test } from './app'
import { drag } from './fingers'

const { manager, worker } = accounts

const openScanner = (page: Page) => page.getByRole('button', { name: '扫一扫' }).click()

/** Holds a code before the phone. */
async function scan(page: Page, { text }: typeof codes.siteEntry) {
  await page.evaluate(text => { window.testAnswers.scan = { code: 0, data: { originalValue: text } } }, text)
  await openScanner(page)
}

test('a picture of the leader\'s code signs a worker in, with signature and position, and only once', async ({ page, server, signIn }) => {
  await signIn(worker)
  await openScanner(page)
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '选择二维码图片' }).click()
  const picture = Buffer.from(encodeQR(codes.signedTeamSignIn.text, 'gif', { scale: 8 }))
  await (await chooser).setFiles({ name: 'code.gif', mimeType: 'image/gif', buffer: picture })

  await expect(page.getByText('请签字确认打卡')).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('请先签字')).toBeVisible()
  const { x, y } = (await page.locator('canvas').boundingBox())!
  await drag(page, { from: [x + 40, y + 40], to: [x + 240, y + 90] })
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByText('签到成功')).toBeVisible()
  await expect(page.getByRole('button', { name: '签退 下班打卡' })).toBeVisible()
  const { signatureUrl, startedFrom } = server.state.signIns.at(-1)!
  expect(server.state.files.at(-1)).toMatchObject({ url: signatureUrl, type: 'image/png' })
  expect(startedFrom.latitude).toBeCloseTo(server.state.projects[0]!.position.latitude, 3)

  await scan(page, codes.teamSignIn)
  await expect(page.getByText('请先签退')).toBeVisible()
  expect(server.sent('v5/team-signed/addpost')).toHaveLength(1)
})

test('without position or network a sign-in fails with the reason, and the next one succeeds', async ({ page, server, signIn }) => {
  await signIn(worker)
  await page.evaluate(() => { window.testAnswers.position = { errMsg: 'getLocation:fail auth deny' } })
  await scan(page, codes.teamSignIn)
  await expect(page.getByText('获取定位失败，请检查系统定位是否开启或定位信号较弱')).toBeVisible()

  await page.evaluate(() => { delete window.testAnswers.position })
  server.fail('v5/team-signed/addpost', { isLost: true }, Infinity)
  await scan(page, codes.teamSignIn)
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()

  server.fail('v5/team-signed/addpost', { isLost: 'answer' })
  await scan(page, codes.teamSignIn)
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await scan(page, codes.teamSignIn)
  await expect(page.getByText('签到成功')).toBeVisible()
  await scan(page, codes.teamSignIn)
  await expect(page.getByText('请先签退')).toBeVisible()
})

test('a refusal for want of a signature that nobody asks for ends with its message', async ({ page, server, signIn }) => {
  await signIn(worker)
  server.fail('v5/team-signed/addpost', '请先手写签名再签到', Infinity)
  await scan(page, codes.teamSignIn)
  await expect(page.getByText('请先手写签名再签到')).toBeVisible()
  await expect.poll(() => server.sent('v5/team-signed/status').length).toBe(2)

  server.fail('v5/team-signed/addpost', '', 0)
  await scan(page, codes.teamSignIn)
  await expect(page.getByText('签到成功')).toBeVisible()
  expect(server.sent('v5/team-signed/addpost')).toHaveLength(2)
})

test.describe('on Android', () => {
  test.use({ phone: { platform: 'android', permissions: { ACCESS_FINE_LOCATION: 'allows' } } })

  test('the question for the position can be declined, and is asked again', async ({ page, signIn }) => {
    await signIn(worker)
    await scan(page, codes.teamSignIn)
    await page.getByRole('button', { name: '取消' }).click()
    await expect(page.getByText('获取定位失败')).toBeVisible()
    await scan(page, codes.teamSignIn)
    await page.getByRole('button', { name: '确定' }).click()
    await expect(page.getByText('签到成功')).toBeVisible()
  })
})

test('before the login, a code leads to its page or is refused', async ({ page, server }) => {
  await page.goto('/')
  await scan(page, codes.outdated)
  await expect(page.getByText('二维码无效或已过期')).toBeVisible()
  await scan(page, codes.teamSignIn)
  await expect(page.getByText('无效二维码')).toBeVisible()
  server.fail('v5/qr-business/resolve', { body: { status: 1000, data: { target_path: '/pages/later/later' } } })
  await scan(page, codes.invitation)
  await expect(page.getByText('当前版本打不开此页面，请更新后重试')).toBeVisible()
  await scan(page, codes.invitation)
  await expect(page.getByRole('heading', { name: 'TandrelAPP分享' })).toBeVisible()
})

test('an entry video ends after a minute, and is sent again when the network failed', async ({ page, server, signIn }) => {
  await page.clock.install()
  await signIn(manager)
  await scan(page, codes.entryVideo)
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '选择视频' }).click()
  await (await chooser).setFiles({ name: 'entry.mp4', mimeType: 'video/mp4', buffer: Buffer.alloc(0) })
  await expect(page.getByText('未获取到视频文件')).toBeVisible()

  await page.evaluate(() => {
    const canvas = document.createElement('canvas')
    const pen = canvas.getContext('2d')!
    setInterval(() => pen.fillRect(0, 0, 9, 9), 50)
    navigator.mediaDevices.getUserMedia = async () => canvas.captureStream(5)
  })
  server.fail('v5/labor-entry/upload-video', { isLost: true }, Infinity)
  await page.getByRole('button', { name: '重新录制' }).click()
  await page.getByRole('button', { name: '开始录制' }).click()
  await page.clock.runFor(60_000)
  await expect(page.getByText('上传失败，请检查网络')).toBeVisible()

  server.fail('v5/labor-entry/upload-video', '', 0)
  await page.getByRole('button', { name: '重新上传' }).click()
  await expect(page.getByText('上传成功')).toBeVisible()
  expect(server.state.siteEntries.some(({ video }) => video)).toBe(true)
})
