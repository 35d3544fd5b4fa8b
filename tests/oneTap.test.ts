import type { Locator } from '@playwright/test'
import { accounts, expect, test } from './app'
import { tapAgain } from './fingers'
import { confirmButton, fillIn, tap } from './forms'
import { choose } from './structure'

const { administrator, applicant, financier, worker } = accounts

for (const by of ['finger', 'mouse']) {
  test(`a double tap by ${by} does one thing`, async ({ page }) => {
    await page.goto('/#/pages/dev/devIndex')
    const twice = (thing: Locator) => tapAgain(page, thing, { by })

    const options = page.getByRole('listbox')
    await twice(page.getByRole('button', { name: '滨江新城' }).first())
    await expect(options).toBeVisible()
    await twice(page.getByRole('option', { name: '18号楼' }))
    await expect(options).toBeHidden()
    await expect(page.getByRole('button', { name: '18号楼' })).toBeVisible()

    const menu = page.getByRole('button', { name: '下拉菜单' })
    await twice(menu)
    await twice(page.getByRole('menuitem', { name: '编辑' }))
    await expect(menu).toHaveText('下拉菜单（1次）')

    const done = page.getByText('提交成功')
    await twice(page.getByText('完成', { exact: true }))
    await expect(done).toBeVisible()
    await twice(page.getByRole('button', { name: '关闭' }))
    await expect(done).toBeHidden()

    await twice(page.getByText('Select 增删改测试'))
    await twice(page.getByRole('button', { name: '打开选择器' }))
    await twice(page.getByRole('button', { name: '删除选项二' }))
    await expect(page.getByText('确定删除「选项二」吗？')).toBeVisible()
    await expect(page.getByText('删除成功')).toBeHidden()
  })
}

test('quick taps on the same control all count, and so does one soon after a sheet has opened', async ({ page }) => {
  await page.goto('/#/pages/dev/devIndex')
  const stepper = page.locator('.van-stepper')
  await tapAgain(page, stepper.locator('.van-stepper__plus'), { times: 6, every: 80 })
  await expect(stepper.getByRole('spinbutton')).toHaveValue('7')

  await tapAgain(page, page.getByRole('button', { name: '滨江新城' }).first(), { every: 320 })
  await expect(page.getByRole('listbox')).toBeHidden()
})

test('what sends at once takes no tap under the finger until it can have been read', async ({ page, server, signIn, top }) => {
  await signIn(administrator, '/pages/person/legal/legal')
  const people = top.getByRole('treeitem')
  const add = top.getByRole('button', { name: '添加法人' })
  await expect(add).toBeEnabled()
  await tapAgain(page, add, { every: 600 })
  await expect(people.first()).toBeVisible()
  expect(server.sent('v5/company-legal/add')).toHaveLength(0)
  await people.filter({ hasText: '罗志强' }).first().click()
  await expect(page.getByText('已添加：罗志强')).toBeVisible()

  await signIn(administrator, `/pages/person/structurev2/structure?project_id=${server.state.projects[0]!.id}`)
  await choose(page, top, applicant.name, '解雇成员')
  const confirm = confirmButton(page)
  await tapAgain(page, confirm, { every: 600 })
  // The server's own question has come up where the first one was confirmed.
  await expect(page.getByText('孙磊还有待审批的申请')).toBeVisible()
  await confirm.click()
  await expect(top.getByText('孙磊')).toBeHidden()
})

test('a sheet that comes up beside the finger holds its button, not its options', async ({ signIn, top }) => {
  await signIn(worker, '/pages/user/signIn/signIn')
  await top.getByText('现场施工', { exact: true }).click()
  await top.getByRole('button', { name: '工序' }).click()
  await top.getByRole('option', { name: '装饰装修' }).click({ position: { x: 4, y: 20 } })
  await top.getByRole('option', { name: '墙面抹灰' }).click()
  await expect(top.getByText('已选1')).toBeVisible()
})

test('a page over the button that opened it sends nothing until it can have been read', async ({ page, server, signIn, top }) => {
  const { id } = server.state.settlements[0]!
  await signIn(financier, `/pages/project/capital/invoice?id=${id}`)
  const add = top.getByRole('button', { name: '新增发票' })
  await add.click()
  // What was begun stands there again, ready to be sent.
  await fillIn(top, { 请填写发票金额: '600' })
  await page.goBack()
  await tapAgain(page, add, { every: 600 })
  await expect(top.getByPlaceholder('请填写发票金额')).toHaveValue('600')
  expect(server.sent('projectsettlement/addinvoice')).toHaveLength(0)
  await tap(top, '确定')
  await expect(page.getByText('关闭', { exact: true })).toBeVisible()
})

test('a held Enter key asks one question and leaves it open', async ({ page }) => {
  await page.goto('/#/pages/dev/selectCrud')
  await page.getByRole('button', { name: '打开选择器' }).click()
  await page.getByRole('button', { name: '删除选项二' }).focus()
  for (let repeated = 0; repeated < 3; repeated++) await page.keyboard.down('Enter')
  await expect(page.getByText('确定删除「选项二」吗？')).toHaveCount(1)
})
