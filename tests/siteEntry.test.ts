import { expect, test, throughBackground } from './app'
import { answer, card, fillInForm, phone, photograph, scan, sign } from './entry'
import { drag, tapAgain } from './fingers'
import { press, tap } from './forms'

test.use({ phone: { files: [card] } })

/** Its lower right quarter is blue. */
const twoColours = `data:image/svg+xml,${encodeURIComponent(`
  <svg xmlns="http://www.w3.org/2000/svg" width="600" height="760"><path fill="red" d="M0 0h600v760H0Z"/><path fill="blue" d="M300 380h300v380H300Z"/></svg>
`)}`

test('of a photo that part is kept which was turned and moved into the frame', async ({ page, top }) => {
  await page.goto('/')
  await scan(page, top)
  await page.evaluate(photo => { window.testAnswers.files = [photo] }, twoColours)
  await tap(top, '点击拍摄身份证人像面')
  await page.getByRole('button', { name: '旋转' }).click()
  const { x, y, height } = (await page.locator('canvas').boundingBox())!
  await drag(page, { from: [x + 50, y + height - 5], to: [x + 50, y + 5] })
  await page.getByRole('button', { name: '使用照片' }).click()
  await expect(top.getByLabel('姓名')).toHaveValue('韩立冬')
  const kept = await top.getByRole('button', { name: '点击拍摄身份证人像面' }).locator('img').evaluate(async (picture: HTMLImageElement) => {
    await picture.decode()
    const pen = document.createElement('canvas').getContext('2d')!
    pen.drawImage(picture, -20, -165)
    const [red, , blue] = pen.getImageData(0, 0, 1, 1).data
    return { width: picture.naturalWidth, height: picture.naturalHeight, isThatPart: blue! > red! }
  })
  expect(kept).toEqual({ width: 600, height: 380, isThatPart: true })
})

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
  await photograph(top, '点击拍摄身份证国徽面')
  await expect(page.getByText('服务器返回错误-502')).toBeVisible()

  await page.reload()
  await expect(page.getByText('韩立冬的登记信息还没有提交，要继续填写吗？')).toBeVisible()
  await page.getByRole('button', { name: '继续填写' }).click()
  await expect(top.getByLabel('手机号')).toHaveValue(phone)
  await tap(top, '未上传成功，点击重试')
  await expect(top.getByText('点击重试')).toBeHidden()
  await tapAgain(page, top.getByRole('button', { name: '提交' }), { every: 400 })
  await expect(top.getByText('待签署')).toBeVisible()
  await press(top, '确认信息无误')

  await expect(top.locator('iframe').contentFrame().getByText('乙方到云栖苑A&B地块住宅从事普工工作')).toBeVisible()
  await sign(page, top)
  server.fail('v5/labor-entry/create', '今天系统维护')
  await tap(top, '确定')
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await page.route(/result.*\.js/, route => route.abort())
  await tap(top, '确定')
  await page.locator('.van-dialog', { hasText: '页面加载失败' }).getByRole('button', { name: '取消' }).click()
  await page.unroute(/result.*\.js/)
  await tap(top, '确定')
  await expect(top.getByText('信息提交成功')).toBeVisible()
  expect(server.sent('v5/labor-entry/create'), 'one refused, one accepted').toHaveLength(2)
  await tap(top, '去考试')

  await answer(top, ['1. 对'], ['A. 安全帽'])
  await tap(top, 'D. 安全绳')
  await page.reload()
  await expect(top.getByText('04/05题')).toBeVisible()
  server.fail('v5/labor-entry/exam-submit', { delay: 1000 })
  await answer(top, ['A. 走专用梯道'], ['2. 错'])
  await page.goBack()
  await expect(top.getByText('很遗憾，考试不合格！')).toBeVisible()
  await expect(page.getByText('信息提交成功'), 'the page below stays').toBeAttached()
  await tap(top, '重新考试')
  await top.getByRole('button', { name: '下一题' }).dblclick()
  await expect(top.getByText('02/05题')).toBeVisible()
  await tap(top, '上一题')
  await answer(top, ['2. 错'], ['A. 安全帽'], ['A. 安全带', 'B. 防滑鞋'], ['A. 走专用梯道'], ['1. 对'])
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
  await press(top, '确认信息无误')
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

  const { facts } = server.state.siteEntries.at(-1)!
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain(facts.id_number)
  await scan(page, top)
  await page.locator('.van-dialog', { hasText: '韩立冬' }).getByRole('button', { name: '登记其他人' }).click()
  await expect(top.getByLabel('姓名')).toHaveValue('')
})

test('the next worker on the phone has nothing to do with a registration whose answer was lost', async ({ page, server, top }) => {
  const register = async (idNumber: string, mobile = phone) => {
    await fillInForm(top)
    await top.getByLabel('身份证号').fill(idNumber)
    await top.getByLabel('手机号').fill(mobile)
    await tap(top, '提交')
    await press(top, '确认信息无误')
    await sign(page, top)
    await tap(top, '确定')
  }
  await page.goto('/')
  await scan(page, top)
  server.fail('v5/labor-entry/create', { isLost: 'answer' })
  await register('320681199002143517')
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await tap(top, '确定')
  await expect(page.getByText('上次提交没有收到结果')).toBeVisible()
  await page.goto('/')
  await page.reload()
  await scan(page, top)
  await page.getByRole('button', { name: '重新填写' }).click()
  await register('320681198503124411', '13911110043')
  await expect(top.getByText('信息提交成功')).toBeVisible()
})

test('after the exam everybody sees their own registration, whatever was sent from the phone before', async ({ page, server, top }) => {
  const { id, companyId, facts } = server.state.siteEntries[0]!
  await page.goto(`/#/pages/user/login/exam/result?passed=1&entry_id=${id}&company_id=${companyId}`)
  await tap(top, '返回首页')
  await expect(top.getByText(facts.id_number!)).toBeVisible()
})

test('whoever has passed goes on, though the answer that said so was lost', async ({ page, server, top }) => {
  const { id, companyId } = server.state.siteEntries.find(({ pending }) => pending === 1)!
  const created = JSON.stringify({ entry_id: id, company_id: companyId, next_step: 'exam' })
  await page.addInitScript(text => localStorage.setItem('tandrel.sanCodeReg_create', text), created)
  await page.goto('/#/pages/user/login/sanCodeReg/result')
  await tap(top, '去考试')
  server.fail('v5/labor-entry/exam-submit', { httpStatus: 502 })
  await answer(top, ['2. 错'], ['A. 安全帽'], ['A. 安全带', 'B. 防滑鞋', 'D. 安全绳'], ['A. 走专用梯道'], ['1. 对'])
  await expect(page.getByText('数据请求失败，请重试')).toBeVisible()
  await tap(top, '返回')
  await tap(top, '完成')
  await expect(top.getByText('审批中')).toBeVisible()
})
