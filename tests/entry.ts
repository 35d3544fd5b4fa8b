import type { Locator, Page } from '@playwright/test'
import { codes } from '../server/features/siteEntry/businessCodes'
import { expect } from './app'
import { drag } from './fingers'
import { press, tap } from './forms'

/** A picture of one point; the server reads the same from every card. */
export const card = 'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
export const phone = '13911110042'

export async function scan(page: Page, top: Locator, code = codes.siteEntry.text) {
  await page.evaluate(text => { window.testAnswers.scan = { code: 0, data: { originalValue: text } } }, code)
  await top.getByRole('button', { name: '扫一扫入职' }).click()
}

/** Takes a photo of a card and keeps what the frame shows. */
export async function photograph(top: Locator, name: string) {
  await tap(top, name)
  await top.page().getByRole('button', { name: '使用照片' }).click()
}

export async function fillInForm(top: Locator) {
  await photograph(top, '点击拍摄身份证人像面')
  await expect(top.getByLabel('姓名')).toHaveValue('韩立冬')
  await photograph(top, '点击拍摄身份证国徽面')
  await photograph(top, '拍摄银行卡')
  await expect(top.getByLabel('开户银行')).toHaveValue('中国建设银行')
  await top.getByLabel('手机号').fill(phone)
}

export async function drawSignature(page: Page, top: Locator) {
  // Until the pad has slid in.
  await top.locator('canvas').hover()
  const { x, y } = (await top.locator('canvas').boundingBox())!
  await drag(page, { from: [x + 40, y + 40], to: [x + 240, y + 90] })
  await tap(top, '确认')
}

export async function sign(page: Page, top: Locator) {
  await tap(top, '确认签署合同')
  await drawSignature(page, top)
  await expect(top.getByAltText('您的签名')).toBeVisible()
}

/** Answers the paper from the question on the screen on. */
export async function answer(top: Locator, ...answers: string[][]) {
  for (const options of answers) {
    for (const option of options) await press(top, option)
    await top.getByRole('button', { name: /下一题|交卷/ }).click()
  }
}
