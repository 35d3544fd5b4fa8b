import type { Locator, Page } from '@playwright/test'
import { codes } from '../server/features/businessCodes'
import { expect, test, throughBackground } from './app'
import { drag } from './fingers'

/** A picture of one point; the server reads the same from every card. */
const card = 'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
const phone = '13911110042'

test.use({ phone: { files: [card] } })

async function scan(page: Page, top: Locator) {
  await page.evaluate(text => { window.testAnswers.scan = { code: 0, data: { originalValue: text } } }, codes.siteEntry.text)
  await top.getByRole('button', { name: '扫一扫入职' }).click()
}

const tap = (top: Locator, name: string) => top.getByRole('button', { name, exact: true }).click()

async function fillInForm(top: Locator) {
  await tap(top, '点击拍摄身份证人像面')
  await expect(top.getByLabel('姓名')).toHaveValue('韩立冬')
  await tap(top, '点击拍摄身份证国徽面')
  await tap(top, '拍摄银行卡')
  await expect(top.getByLabel('开户银行')).toHaveValue('中国建设银行')
  await top.getByLabel('手机号').fill(phone)
}

async function sign(page: Page, top: Locator) {
  await tap(top, '确认签署合同')
  // Until the pad has slid in.
  await top.locator('canvas').hover()
  const { x, y } = (await top.locator('canvas').boundingBox())!
  await drag(page, { from: [x + 40, y + 40], to: [x + 240, y + 90] })
  await tap(top, '确认')
  await expect(top.getByAltText('您的签名')).toBeVisible()
}

/** Answers the paper from the question on the screen on. */
async function answer(top: Locator, ...answers: string[][]) {
  for (const options of answers) {
    for (const option of options) await tap(top, option)
    await top.getByRole('button', { name: /下一题|交卷/ }).click()
  }
}

test('a worker registers at the gate, passes the exam at the second attempt, and mends what was turned down', async ({
  page, server, top,
}) => {
  await page.goto('/')
  await scan(page, top)
  await tap(top, '提交')
  await expect(page.getByText('请拍摄身份证人像面')).toBeVisible()
  await fillInForm(top)
  await top.getByText('普工').click()
  server.fail('v5/idcard/recognize', { body: '', httpStatus: 502 })
  await tap(top, '点击拍摄身份证国徽面')
  await expect(page.getByText('服务器返回错误-502')).toBeVisible()

  await page.reload()
  await expect(page.getByText('韩立冬的登记信息还没有提交，要继续填写吗？')).toBeVisible()
  await page.getByRole('button', { name: '继续填写' }).click()
  await expect(top.getByLabel('手机号')).toHaveValue(phone)
  await tap(top, '未上传成功，点击重试')
  await expect(top.getByText('点击重试')).toBeHidden()
  await tap(top, '提交')
  await expect(top.getByText('待签署')).toBeVisible()
  await tap(top, '确认信息无误')

  await expect(top.locator('iframe').contentFrame().getByText('乙方到云栖苑A&B地块住宅从事普工工作')).toBeVisible()
  await sign(page, top)
  server.fail('v5/labor-entry/create', '今天系统维护')
  await tap(top, '确定')
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await tap(top, '确定')
  await expect(top.getByText('信息提交成功')).toBeVisible()
  await tap(top, '去考试')

  await answer(top, ['1. 对'], ['A. 安全帽'])
  await tap(top, 'D. 安全绳')
  await page.reload()
  await expect(top.getByText('04/05题')).toBeVisible()
  await answer(top, ['A. 走专用梯道'], ['2. 错'])
  await expect(top.getByText('很遗憾，考试不合格！')).toBeVisible()
  await tap(top, '重新考试')
  await answer(top, ['2. 错'], ['A. 安全帽'], ['D. 安全绳', 'A. 安全带', 'B. 防滑鞋'], ['A. 走专用梯道'], ['1. 对'])
  await expect(top.getByText('恭喜您，考试通过！')).toBeVisible()
  await tap(top, '查看答题详情')
  await expect(top.locator('iframe').contentFrame().getByText('安全考试答题卡（100分）')).toBeVisible()
  await tap(top, '返回')
  await tap(top, '返回首页')

  await expect(top.getByText('审批中')).toBeVisible()
  await expect(top.getByAltText('入场视频码')).toBeVisible()
  await tap(top, '预览合同')
  await expect(top.locator('iframe').contentFrame().getByText('乙方签字')).toBeVisible()
  await tap(top, '返回')

  server.decideEntry(phone, false, '住址不完整')
  await throughBackground(page)
  await expect(top.getByText('住址不完整')).toBeVisible()
  await tap(top, '编辑')
  await expect(top.getByRole('heading', { name: '编辑劳务班组信息' })).toBeVisible()
  await top.getByLabel('现住址').fill('云栖苑工地宿舍2栋305')
  await tap(top, '提交')
  await tap(top, '确认信息无误')
  await sign(page, top)
  await tap(top, '确定')
  await tap(top, '完成')
  await expect(top.getByText('审批中')).toBeVisible()
  await expect(top.getByText('云栖苑工地宿舍2栋305')).toBeVisible()

  server.decideEntry(phone, true)
  await throughBackground(page)
  await expect(top.getByText('审批通过')).toBeVisible()
  await tap(top, '返回')
  await expect(top.getByRole('button', { name: '扫一扫入职' })).toBeVisible()
  expect(server.state.siteEntries.filter(({ facts }) => facts.mobile === phone)).toHaveLength(1)
})
