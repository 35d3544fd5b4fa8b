import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { expect, test } from './app'

const ADDRESS = 'worklog/pictureaddpost'
const photos = ['safety-month', 'stock-taking'].map(name => `server/files/adverts/${name}.jpg`)

async function pick(page: Page, files: string[] | { name: string; mimeType: string; buffer: Buffer }[]) {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '选择图片' }).click()
  await (await chooser).setFiles(files)
}

test('a refused photo stays until a retry brings it up, and takes a caption then', async ({ page, server }) => {
  await page.goto('/#/pages/dev/uploadTest')
  server.fail(ADDRESS, '照片看不清，请重拍')
  await pick(page, photos)
  await expect(page.getByText('照片看不清，请重拍').first()).toBeVisible()
  await expect(page.getByRole('button', { name: '点击输入说明' })).toHaveCount(1)

  await page.getByRole('button', { name: '点击重试' }).click()
  await expect(page.getByRole('button', { name: '点击输入说明' })).toHaveCount(2)
  expect(server.sent(ADDRESS)).toHaveLength(3)

  await page.getByRole('button', { name: '点击输入说明' }).first().click()
  await page.getByPlaceholder('请输入图片说明').fill('东侧基坑')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('button', { name: '东侧基坑' })).toBeVisible()
})

test('a photo removed during its upload makes way for the next', async ({ page, server }) => {
  await page.goto('/#/pages/dev/uploadTest')
  server.fail(ADDRESS, { delay: new Promise(() => {}) })
  await pick(page, photos)
  await expect.poll(() => server.sent(ADDRESS).length).toBe(1)
  await expect(page.getByText('等待上传')).toBeVisible()

  await page.getByRole('button', { name: '删除第1项' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByRole('button', { name: '点击输入说明' })).toHaveCount(1)
  await expect(page.getByRole('button', { name: '查看第2项' })).toBeHidden()
})

test('a photo in the format of iPhones goes up as one that all can see', async ({ page, server }) => {
  await page.goto('/#/pages/dev/uploadTest')
  await pick(page, [{ name: 'IMG_1.HEIC', mimeType: 'image/heic', buffer: await readFile('server/files/adverts/quick-entry.jpg') }])
  await expect(page.getByRole('button', { name: '点击输入说明' })).toHaveCount(1)
  expect(server.sent(ADDRESS)).toHaveLength(1)
})

test('what can\'t be uploaded is named, and the rest is taken', async ({ page }) => {
  await page.goto('/#/pages/dev/uploadTest')
  await pick(page, [
    { name: 'a.heic', mimeType: 'image/heic', buffer: Buffer.from('x') },
    { name: 'b.jpg', mimeType: 'image/jpeg', buffer: Buffer.alloc(0) },
  ])
  await expect(page.getByText('不允许选择heic格式的文件')).toBeVisible()
  await expect(page.getByText('文件处理失败，请重试')).toBeVisible()
  await pick(page, photos.slice(0, 1))
  await expect(page.getByRole('button', { name: '点击输入说明' })).toHaveCount(1)
})
