import { accounts, expect, test } from './app'
import { tapAgain } from './fingers'
import { confirmButton, fillIn, press, row, sendPhotos } from './forms'

const { administrator, manager } = accounts

test('what was accepted is archived with its photos, taken up again for the next part, and exported', async ({
  page, server, signIn, top,
}) => {
  const { projects } = server.state
  await signIn(manager, '/pages/project/file/fileProList')
  await top.getByText(projects[0]!.name).click()
  const part = top.getByLabel('楼号/楼层/施工段')
  await expect(part).toHaveValue('1号楼/地下1层/1施工段')

  await part.click()
  await top.getByRole('checkbox', { name: '2施工段' }).first().click()
  await expect(part).toHaveValue('1号楼/地下1层/2施工段')
  await top.getByPlaceholder('请输入详细位置').click()
  await top.getByRole('dialog').getByRole('textbox').fill('1-5轴/A-C轴')
  await top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(top.getByPlaceholder('请输入详细位置')).toHaveValue('1-5轴/A-C轴')
  await fillIn(top, { 请输入施工单位负责人: '周敏', 请输入分包单位负责人: '黄国平' })

  await top.getByText('钢筋隐蔽工程').click()
  const archive = top.getByRole('button', { name: '归档', exact: true })
  await archive.click()
  await expect(page.getByText('钢筋隐蔽工程需要上传2张图片')).toBeVisible()
  await sendPhotos(top, ['quick-entry', 'quick-entry'])
  await fillIn(top, { 请输入拍摄人: '李大山' })
  await row(top, '验收时间').first().click()
  await press(top, '确认')
  server.fail('project/addexaminedocuments', { isLost: 'answer' })
  await archive.click()
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  // Whoever is impatient archives nothing twice, and the next document gets a number of its own.
  await tapAgain(page, archive, { every: 600 })
  await expect(top.getByLabel('钢筋隐蔽工程资料编号')).toHaveValue('002')

  await top.getByRole('tab', { name: '归档历史' }).click()
  await expect(top.getByText('钢筋隐蔽工程 YB-GJ-001')).toBeVisible()
  await top.getByRole('button', { name: '填入表单' }).click()
  await page.getByText('另存为新归档').click()
  await expect(page.getByText('已填入“发起提交”')).toBeVisible()
  await top.getByRole('tab', { name: '发起提交' }).click()
  await top.getByText('钢筋隐蔽工程', { exact: true }).click()
  await fillIn(top, { 请输入施工单位负责人: '沈立' })
  await top.locator('.item').first().getByRole('button', { name: '删除' }).first().click()
  await confirmButton(page).click()
  await top.getByText('从历史验收选择').click()
  await top.getByRole('checkbox', { name: '选择第1项' }).check()
  await top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await archive.click()
  await expect(page.getByText('添加成功')).toBeVisible()
  expect(server.state.archives).toMatchObject([
    { facts: { firm_b_username: '周敏' } },
    {
      facts: { firm_b_username: '沈立', axispos: '1-5轴/A-C轴' },
      documents: [{ photographer: '李大山', photoIds: [expect.any(Number), expect.any(Number)] }, {}],
    },
  ])

  await top.getByRole('tab', { name: '归档列表' }).click()
  await expect(top.getByText('钢筋隐蔽工程 YB-GJ-001')).toBeVisible()
  await expect(top.getByText('钢筋隐蔽工程 YB-GJ-002')).toBeVisible()
  await top.getByText('全选').click()
  await top.getByRole('button', { name: '导出Excel' }).click()
  await expect(page.getByText('2个文件下载成功')).toBeVisible()
})

test('two who archive at once get two numbers, and what is archived can be corrected', async ({ page, server, signIn, top }) => {
  const { id, name } = server.state.projects[0]!
  await signIn(manager, `/pages/project/file/file?id=${id}&title=${encodeURIComponent(name)}`)
  await expect(top.getByLabel('楼号/楼层/施工段')).toHaveValue('1号楼/地下1层/1施工段')
  await top.getByPlaceholder('请输入详细位置').click()
  await top.getByRole('dialog').getByRole('textbox').fill('1-5轴')
  await top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await fillIn(top, { 请输入施工单位负责人: '周敏', 请输入分包单位负责人: '黄国平' })
  await top.getByText('模板安装检验批', { exact: true }).click()
  await row(top, '验收时间').last().click()
  await press(top, '确认')
  const number = top.getByLabel('模板安装检验批资料编号')
  await expect(number).toHaveValue('001')
  const { status } = await server.as(administrator.phone).post('project/addexaminedocuments', {
    proid: id, typeid: 1, axispos: '6-9轴', is_check: [1], subtypeid: [12], filenameno: ['001'], acceptance_time: ['2026-12-15'],
    photousername: [null], xfileids: [''],
  })
  expect(status).toBe(1000)

  await top.getByRole('button', { name: '归档', exact: true }).click()
  await expect(page.getByText('添加成功')).toBeVisible()
  await top.getByRole('tab', { name: '归档历史' }).click()
  await top.locator('.card', { hasText: 'ZL-MB-002' }).getByRole('button', { name: '填入表单' }).click()
  await page.getByText('修改这条归档').click()
  await expect(page.getByText('已填入“发起提交”')).toBeVisible()
  await top.getByRole('tab', { name: '发起提交' }).click()
  await fillIn(top, { 请输入施工单位负责人: '沈立' })
  await number.fill('001')
  await top.getByRole('button', { name: '重新提交' }).click()
  await expect(page.getByText('资料编号ZL-MB-001已存在')).toBeVisible()
  await number.fill('002')
  server.state.archives[1]!.facts.firm_build_username = '黄国强'
  server.fail('project/examinedocuments', '今天系统维护')
  await top.getByRole('button', { name: '重新提交' }).click()
  await expect(page.getByText('重新提交成功')).toBeVisible()
  expect(server.state.archives[1]!.facts.firm_build_username).toBe('黄国强')
  await expect(number).toHaveValue('003')
  expect(server.state.archives.map(({ facts, documents }) => [facts.firm_b_username, documents.find(({ isTicked }) => isTicked)!.number]))
    .toEqual([['', '001'], ['沈立', '002']])

  // Whoever has changed their mind isn't held to the old one.
  await top.getByRole('tab', { name: '归档历史' }).click()
  await top.getByRole('button', { name: '填入表单' }).first().click()
  await page.getByText('修改这条归档').click()
  await top.getByRole('tab', { name: '发起提交' }).click()
  await top.getByRole('button', { name: '另存为新归档' }).click()
  await expect(top.getByRole('button', { name: '归档', exact: true })).toBeVisible()
  await expect(number).toHaveValue('003')
})

test('nothing is archived before the project has types', async ({ server, signIn, top }) => {
  const { id, name } = server.state.projects.find(({ name }) => name.includes('小学'))!
  await signIn(manager, `/pages/project/file/file?id=${id}&title=${name}`)
  await fillIn(top, { 请输入施工单位负责人: '周敏', 请输入分包单位负责人: '黄国平' })
  await top.getByRole('button', { name: '归档', exact: true }).click()
  await expect(top.locator('.van-field__error-message')).toHaveText(['请选择项目类型', '请输入详细位置'])
})
