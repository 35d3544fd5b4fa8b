import { readFile } from 'node:fs/promises'
import type { Locator } from '@playwright/test'
import { accounts, expect, test } from './app'
import { choosePhotos } from './forms'

async function choose(top: Locator, name: string, buffer: Buffer) {
  const chooser = top.page().waitForEvent('filechooser')
  await top.getByRole('button', { name: '选择图片' }).click()
  await (await chooser).setFiles({ name, mimeType: 'image/jpeg', buffer })
}

test('rebars are counted on a photo, from home, and the chosen kind of objects is remembered', async ({ page, server, signIn, top }) => {
  await signIn(accounts.manager)
  await top.getByRole('button', { name: '智能点数' }).click()
  await choosePhotos(top, ['quick-entry'])
  await page.getByRole('button', { name: '使用照片' }).click()
  await expect(top.getByRole('heading', { name: '钢筋识别结果' })).toBeVisible()
  await expect(top.getByText(/^钢筋数量：\d+平均直径：22\.\d最小直径：22\.0最大直径：22\.4$/)).toBeVisible()
  await page.reload()
  await top.getByRole('button', { name: '查看大图' }).click()
  const marked = page.getByRole('dialog', { name: '图片预览' }).locator('img')
  await expect.poll(() => marked.evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBe(1280)
  await marked.click()

  await top.getByRole('button', { name: '返回' }).last().click()
  await top.getByRole('button', { name: '钢筋' }).click()
  await top.getByRole('option', { name: '木方' }).click()
  await page.reload()
  await expect(top.getByRole('button', { name: '木方' })).toBeVisible()
  server.fail('xfile/upload', '照片看不清，请重拍')
  await choose(top, 'IMG_1.JPG', await readFile('server/files/adverts/quick-entry.jpg'))
  await page.getByRole('button', { name: '使用照片' }).click()
  await expect(page.getByText('照片看不清，请重拍')).toBeVisible()
  await choosePhotos(top, ['quick-entry'])
  await page.getByRole('button', { name: '使用照片' }).click()
  await expect(top.getByText(/^木方数量：\d+$/)).toBeVisible()

  // Where nothing was found there is nothing to mark.
  await top.getByRole('button', { name: '返回' }).last().click()
  server.fail('v3/app/annotator/rebarReport', { body: { status: 1000, data: { total_rectangles: 0, show_diameter: 0 } } })
  await choosePhotos(top, ['quick-entry'])
  await page.getByRole('button', { name: '使用照片' }).click()
  await expect(top.getByText('木方数量：0')).toBeVisible()
})

test('only a JPEG of up to 2 MB is sent', async ({ page, server, signIn, top }) => {
  await signIn(accounts.manager, '/pages/rebarReport/RebarReport')
  await expect(top.getByRole('button', { name: '钢筋' })).toBeVisible()
  // What the phone can't draw goes as it is.
  const most = 2_097_152
  await choose(top, 'a.png', Buffer.alloc(most + 1, 'x'))
  await expect(page.getByText('不支持jpg/jpeg以外的图片格式')).toBeVisible()
  await choose(top, 'a.jpg', Buffer.alloc(most + 1, 'x'))
  await expect(page.getByText('图片不能超过 2MB')).toBeVisible()
  expect(server.sent('xfile/upload')).toHaveLength(0)
  // A marked picture of this size takes long to come.
  server.fail('v3/app/annotator/rebarReport', { body: { status: 1000, data: { total_rectangles: 0, show_diameter: 0 } } })
  await choose(top, 'a.jpg', Buffer.alloc(most, 'x'))
  await expect(top.getByRole('heading', { name: '钢筋识别结果' })).toBeVisible()
})
