import { findChromium } from '../scripts/chromium'
import { accounts, expect, test } from './app'
import { choosePhotos, fillIn } from './forms'

test.use({
  permissions: ['geolocation', 'microphone'],
  launchOptions: {
    executablePath: findChromium(),
    args: ['--disable-gpu', '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
})

const FORM = '/pages/journal/index/index'

test('a day on site is written down in four journals, and an interruption loses nothing of it', async ({ page, server, signIn, top }) => {
  const last = () => server.state.journals.at(-1)!
  const kind = (name: string) => top.getByRole('button', { name, exact: true }).click()
  const send = async () => {
    const before = server.state.journals.length
    await top.getByRole('button', { name: '提交', exact: true }).click()
    await expect.poll(() => server.state.journals.length).toBe(before + 1)
  }
  await signIn(accounts.foreman, FORM)

  // Once an hour it asks where the work goes on.
  await top.getByRole('option', { name: 'A地块2#楼' }).click()
  await kind('班前教育')
  await top.getByRole('button', { name: '点击录音' }).click()
  await expect(top.getByText('录音中 00:01')).toBeVisible()
  await top.getByRole('button', { name: '停止' }).click()
  await expect(top.getByPlaceholder('识别结果可编辑')).toHaveValue(/系好安全带/)
  await choosePhotos(top, ['safety-month'])
  await expect(top.getByPlaceholder('请输入人数')).not.toHaveValue('')
  await page.waitForTimeout(600)

  await page.reload()
  await kind('班前教育')
  await expect(top.getByRole('button', { name: '查看第1项' })).toBeVisible()
  await expect(top.getByText('施工区域')).toBeVisible()
  await send()
  expect(last()).toMatchObject({
    type: 1, areaName: 'A地块2#楼', day: { name: '多云' }, texts: { talk_content: expect.stringContaining('系好安全带') },
    files: { pre_shift_audio: [{}], pre_shift_pic: [{}] }, headCount: expect.any(Number),
  })

  await signIn(accounts.foreman, FORM)
  await fillIn(top, { 请输入工作内容: '二层梁板钢筋绑扎' })
  await choosePhotos(top.locator('.card', { hasText: '工作内容' }), ['stock-taking', 'quick-entry'])
  for (const count of ['5', '3']) {
    await top.getByRole('button', { name: '是', exact: true }).click()
    await top.getByPlaceholder('请输入人数').last().fill(count)
    await top.getByRole('button', { name: '确定' }).click()
  }
  await expect(top.getByPlaceholder('请输入工作内容')).toHaveValue('二层梁板钢筋绑扎\n人员统计：5人+3人=共8人')
  await send()

  await signIn(accounts.foreman, FORM)
  await kind('今日验收')
  await top.getByRole('button', { name: '提交', exact: true }).click()
  await expect(page.getByText('请输入验收记录')).toBeVisible()
  await fillIn(top, { 请输入验收记录: '钢筋间距符合要求' })
  await choosePhotos(top, ['stock-taking'])
  await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
  await send()

  await signIn(accounts.foreman, FORM)
  await kind('进度上报')
  await fillIn(top, { 请输入进度详细说明: '二层完成' })
  await choosePhotos(top, ['stock-taking'])
  await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
  await send()

  // Its author changes the last one.
  await signIn(accounts.foreman, `${FORM}?id=${last().id}`)
  await fillIn(top, { 请输入进度详细说明: '二层完成，明日浇筑' })
  await top.getByRole('button', { name: '提交', exact: true }).click()
  await expect.poll(() => last()).toMatchObject({ texts: { progress_description: '二层完成，明日浇筑' }, files: { progress_img: [{}] } })
})

test('a lost connection keeps a photo waiting, and it goes up once that is back', async ({ page, context, server, signIn, top }) => {
  await signIn(accounts.foreman, FORM)
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  await context.setOffline(true)
  await choosePhotos(top.locator('.card', { hasText: '完成情况' }), ['stock-taking'])
  await expect(top.getByRole('button', { name: '点击重试' })).toBeVisible()
  await fillIn(top, { 请输入完成情况: '八成' })
  await context.setOffline(false)
  await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
  expect(server.sent('worklog/pictureaddpost')).toHaveLength(1)
  await page.reload()
  await expect(top.getByPlaceholder('请输入完成情况')).toHaveValue('八成')
})
