import { accounts, expect, test } from './app'
import { compose } from './fingers'
import { confirmButton } from './forms'

test('options are added, renamed, picked and deleted', async ({ page }) => {
  await page.goto('/#/pages/dev/selectCrud')
  const card = (title: string) => page.locator('.card', { hasText: title })
  const name = page.getByPlaceholder('请输入')
  const confirm = page.getByRole('button', { name: '确定' })

  await page.getByRole('button', { name: '打开选择器' }).click()
  await page.getByRole('button', { name: '添加' }).click()
  await name.fill('  ')
  await confirm.click()
  await expect(page.getByRole('dialog').getByText('请输入', { exact: true })).toBeVisible()
  await name.fill(' 选项四 ')
  await confirm.click()
  await expect(page.getByText('添加成功')).toBeVisible()

  await page.getByRole('button', { name: '编辑选项二' }).click()
  await expect(name).toHaveValue('选项二')
  await name.fill('木工')
  await confirm.click()
  await expect(page.getByText('编辑成功')).toBeVisible()

  await page.getByRole('button', { name: '删除选项一' }).click()
  await expect(page.getByText('确定删除「选项一」吗？')).toBeVisible()
  await confirm.click()
  await expect(page.getByText('删除成功')).toBeVisible()
  await expect(card('当前选中')).toContainText('未选择')

  await page.getByRole('option', { name: '选项四' }).click()
  await expect(card('当前选中')).toContainText('选项四（4）')
  await expect(card('选项列表')).toHaveText('选项列表木工（2）选项三（3）选项四（4）')
})

test('a list of thousands holds only the rows in sight, and finds the others', async ({ page }) => {
  await page.goto('/#/pages/dev/devIndex')
  await page.getByRole('button', { name: '滨江新城' }).first().click()
  const options = page.getByRole('option')
  const expectFew = async () => {
    await expect(options.first()).toBeVisible()
    expect(await options.count()).toBeLessThan(60)
  }
  await expectFew()

  // Keyboards put a blank behind a word that is picked from their suggestions.
  await page.getByPlaceholder('请输入关键词').fill('4998 ')
  await expect(options).toHaveText(['4998号楼'])
  await options.click()
  await expect(options.first()).toBeHidden()
  await page.getByRole('button', { name: '4998号楼' }).click()
  await expectFew()
  // The tap ends the word that is searched for, and means the row that it touches.
  await page.getByPlaceholder('请输入关键词').tap()
  await compose(page, '99')
  await options.getByText('4号楼', { exact: true }).tap()
  await expect(page.getByRole('button', { name: '4号楼' })).toBeVisible()
})

test('the back key closes what was opened last and leaves the page only then', async ({ page }) => {
  await page.goto('/#/pages/dev/devIndex')
  await page.getByText('Select 增删改测试').click()
  await page.getByRole('button', { name: '打开选择器' }).click()
  await page.getByRole('button', { name: '添加' }).click()
  const input = page.getByPlaceholder('请输入', { exact: true })
  const options = page.getByRole('listbox')

  await expect(input).toBeVisible()
  await page.goBack()
  await expect(input).toBeHidden()
  await expect(options).toBeVisible()
  await page.goBack()
  await expect(options).toBeHidden()
  await expect(page.getByText('功能开关')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('定位测试')).toBeVisible()
})

test('Escape closes what was opened last, and the focus returns to its opener', async ({ page }) => {
  await page.goto('/#/pages/dev/selectCrud')
  const opener = page.getByRole('button', { name: '打开选择器' })
  const add = page.getByRole('button', { name: '添加' })
  await opener.press('Enter')
  await expect(page.getByRole('dialog')).toBeFocused()
  await add.press('Enter')
  await page.getByPlaceholder('请输入').press('Escape')
  await expect(add).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(add).toBeHidden()
  await expect(opener).toBeFocused()
})

test('a reason is required before the dialog confirms', async ({ page }) => {
  await page.goto('/#/pages/dev/devIndex')
  await page.getByText('填写原因').click()
  const reason = page.getByPlaceholder('请简洁说明一下拒绝原因')
  await confirmButton(page).click()
  await expect(page.locator('.van-field__error-message')).toHaveText('请简洁说明一下拒绝原因')
  await reason.fill('资料不全')
  await confirmButton(page).click()
  await expect(reason).toBeHidden()
  await expect(page.getByRole('status').getByText('资料不全')).toBeVisible()
})

test('tags are chosen singly, or several at once', async ({ page }) => {
  await page.goto('/#/pages/dev/devIndex')
  const [single, several] = [page.locator('.tags').first(), page.locator('.tags').last()]
  const chosen = { pressed: true } as const

  await single.getByRole('button', { name: '焊工' }).click()
  await single.getByRole('button', { name: '焊工' }).click()
  await expect(single.getByRole('button', chosen)).toHaveText(['焊工'])
  await several.getByRole('button', { name: '木工' }).click()
  await expect(several.getByRole('button', chosen)).toHaveText(['木工', '电工'])
  await several.getByRole('button', { name: '电工' }).click()
  await expect(several.getByRole('button', chosen)).toHaveText(['木工'])
})

test('a time field starts at its value and writes what the wheel says', async ({ page }) => {
  await page.goto('/#/pages/dev/devIndex')
  await page.getByRole('button', { name: '08:30' }).click()
  const wheel = page.locator('.van-picker')
  await expect(wheel.locator('.van-picker-column__item--selected')).toHaveText(['08时', '30分'])
  await wheel.getByText('09时').click()
  await wheel.getByText('31分').click()
  await wheel.getByRole('button', { name: '确认' }).click()
  await expect(page.getByRole('button', { name: '09:31' })).toBeVisible()
})

test('a stored text keeps its look when it is edited, though the editor came at the second try only', async ({ page }) => {
  await page.route(/richText.*\.js/, route => route.abort(), { times: 1 })
  await page.goto('/#/pages/dev/devIndex')
  const card = page.locator('.card', { hasText: '富文本' })
  await expect(page.getByText('编辑器加载失败')).toBeVisible()
  await card.getByText('三层楼板').first().click()
  await card.getByRole('textbox').getByText('三层楼板').click()
  await page.keyboard.type('A')

  const read = card.locator('.rich-text').last()
  await expect(read.getByRole('cell')).toHaveText([/A/, '36 m²'])
  await expect(read.locator('sup')).toHaveText('3')
  await expect(read.getByText('浇筑通知')).toHaveCSS('color', 'rgb(192, 0, 0)')
})

test('a long text stays above the buttons while it is typed, also on a page that is short without it', async ({ page, signIn, top }) => {
  await signIn(accounts.buyer, '/pages/supplier/register/register')
  const name = top.getByPlaceholder('请输入供应商名称')
  await name.click()
  // The keyboard opens.
  await page.setViewportSize({ width: 390, height: 450 })
  for (let lines = 0; lines < 16; lines++) await page.keyboard.insertText('上海砾石建材有限公司第一分公司')
  const buttons = (await top.getByRole('button', { name: '确定' }).boundingBox())!
  await expect.poll(async () => {
    const { y, height } = (await name.boundingBox())!
    return y + height
  }).toBeLessThan(buttons.y)
})

test('whoever has scrolled past a text is led back to it by the next key', async ({ page, signIn, top }) => {
  await page.setViewportSize({ width: 390, height: 450 })
  await signIn(accounts.foreman, '/pages/journal/index/index')
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  const text = top.getByPlaceholder('请输入工作内容')
  await text.fill('二层梁板')
  await top.locator('.body').first().evaluate(body => { body.scrollTop = body.scrollHeight })
  await expect(text).not.toBeInViewport()
  await page.keyboard.press('Backspace')
  await expect(text).toBeInViewport()
})
