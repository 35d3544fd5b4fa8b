import { expect, test } from './app'

test('the manual fills the page below its bar', async ({ page }) => {
  await page.goto('/#/pages/user/login/userManual')
  const frame = page.locator('iframe')
  const firstPage = frame.contentFrame().locator('section').first()
  await expect(firstPage).toContainText('使用手册')

  const bar = (await page.locator('header').boundingBox())!
  const area = (await frame.boundingBox())!
  expect(area.y).toBe(bar.height)
  expect(area.y + area.height).toBe(page.viewportSize()!.height)
  expect((await firstPage.boundingBox())!.width).toBeCloseTo(area.width, 0)
})

test.describe('a document that somebody else wrote', () => {
  test.use({ phone: { actions: [] } })

  test('opens web links outside the app, and runs and reaches nothing', async ({ page }) => {
    await page.route('**/yindaoshouce.docx', route => route.fulfill({ path: 'tests/files/contract.docx' }))
    await page.goto('/#/pages/user/login/userManual')
    const document = page.locator('iframe').contentFrame()
    for (const link of ['附件', '签字页', '合同说明']) await document.getByRole('link', { name: link }).click()

    await expect(document.getByText('乙方签字')).toBeInViewport()
    await expect.poll(() => page.evaluate(() => window.testAnswers.actions)).toEqual([
      { action: 'open', details: 'https://example.com/contract?a=1&b=2' },
    ])
    await expect(document.locator('iframe')).toHaveCount(0)
    await expect(document.locator('body').evaluate(() => localStorage.length)).rejects.toThrow('SecurityError')
  })

  test('can be read: its text runs at the width of the screen, and only wide tables are moved sideways', async ({ page }) => {
    await page.route('**/yindaoshouce.docx', route => route.fulfill({ path: 'tests/files/contract.docx' }))
    await page.goto('/#/pages/user/login/userManual')
    const document = page.locator('iframe').contentFrame()
    const isWider = (selector: string) =>
      document.locator(selector).evaluateAll(boxes => boxes.map(box => box.scrollWidth > box.clientWidth))
    await expect(document.getByText('第一条')).toHaveCSS('font-size', '14px')
    expect(await isWider('.table')).toEqual([true, false])
    expect(await isWider('#view, section')).toEqual([false, false, false])
  })

  test('keeps the pictures of a paragraph in one row', async ({ page }) => {
    await page.route('**/yindaoshouce.docx', route => route.fulfill({ path: 'tests/files/contract.docx' }))
    await page.goto('/#/pages/user/login/userManual')
    const document = page.locator('iframe').contentFrame()
    const places = (selector: string) => document.locator(selector).evaluateAll(pictures => pictures.map(picture => {
      const { top, width, height } = picture.getBoundingClientRect()
      return { top, ratio: width / height }
    }))
    await expect(document.locator('img')).toHaveCount(3)
    // Drawings of today's Word, and those of old documents.
    for (const selector of ['img', 'svg']) {
      const [first, ...others] = await places(selector)
      expect(first!.ratio).toBeCloseTo(1.5, 1)
      expect(others.every(({ top }) => top === first!.top)).toBe(true)
    }
  })
})

for (const [reason, answer] of [['文件下载失败', { status: 404 }], ['文件下载失败，请检查网络', null]] as const) {
  test(`a document that doesn't come says why: ${reason}`, async ({ page }) => {
    await page.route('**/yindaoshouce.docx', route => (answer ? route.fulfill(answer) : route.abort()))
    await page.goto('/#/pages/user/login/userManual')
    await expect(page.getByText(reason, { exact: true })).toBeVisible()
    await page.unroute('**/yindaoshouce.docx')
    await page.getByRole('button', { name: '重新加载' }).click()
    await expect(page.locator('iframe').contentFrame().getByText('使用手册').first()).toBeVisible()
  })
}

test('a file that is no Word document says so', async ({ page }) => {
  await page.route('**/yindaoshouce.docx', route => route.fulfill({ body: '…' }))
  await page.goto('/#/pages/user/login/userManual')
  await expect(page.locator('iframe').contentFrame().getByText('文档预览失败')).toBeVisible()
})

test.describe('a text with its layout from outside', () => {
  test.use({ phone: { actions: [] } })

  test('keeps its words, pictures and web links, and nothing that runs', async ({ page, server }) => {
    const content = `
      <p onclick="document.title = 'ran'">第一条 <b>安全</b></p>
      <img src="x.png" onerror="document.title = 'ran'"><script>document.title = 'ran'</script>
      <img alt="标志" src="static/img/share/72x72.png?v=1">
      <style>.page { display: none }</style>
      <a href="javascript:document.title = 'ran'">脚本</a> <a href="tel:110">电话</a> <a href="https://example.com/a?b=1&c=2">网页</a>`
    server.fail('agreement/show/service', { body: { status: 1000, message: '', data: { content } } })
    await page.goto('/#/pages/agree/userAgree/userAgree')
    await page.getByText('第一条 安全').click()
    for (const name of ['脚本', '电话', '网页']) await page.getByText(name, { exact: true }).click()

    await expect.poll(() => page.evaluate(() => window.testAnswers.actions)).toEqual([
      { action: 'open', details: 'https://example.com/a?b=1&c=2' },
    ])
    expect(await page.getByAltText('标志').evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBe(72)
    await expect(page).toHaveTitle('Tandrel')
  })
})

test.describe('a download', () => {
  test.use({ phone: { actions: [] } })

  test('is saved by its name and opened', async ({ page }) => {
    await page.goto('/#/components/vek/Download?url=/yindaoshouce.docx')
    await page.getByRole('button', { name: '确定' }).click()
    await expect(page.getByText('保存成功-yindaoshouce.docx', { exact: true })).toBeVisible()
    await expect.poll(() => page.evaluate(() => window.testAnswers.actions)).toMatchObject([
      { action: 'openFile', details: { path: expect.stringMatching(/^saved:.+yindaoshouce.docx$/) } },
    ])
  })
})
