import { accounts, expect, test } from './app'
import { tapAgain } from './fingers'
import { choosePhotos, fillIn, row } from './forms'

const { manager } = accounts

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
  await choosePhotos(top, ['quick-entry', 'quick-entry'])
  await fillIn(top, { 请输入拍摄人: '李大山' })
  await row(top, '验收时间').first().click()
  await top.getByRole('dialog').getByRole('button', { name: '确认' }).click()
  server.fail('project/addexaminedocuments', { isLost: 'answer' })
  await archive.click()
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  // Whoever is impatient archives nothing twice, and the next document gets a number of its own.
  await tapAgain(page, archive, { every: 600 })
  await expect(top.getByLabel('钢筋隐蔽工程资料编号')).toHaveValue('002')

  await top.getByRole('tab', { name: '归档历史' }).click()
  await expect(top.getByText('钢筋隐蔽工程 YB-GJ-001')).toBeVisible()
  await top.getByRole('button', { name: '填入表单' }).click()
  await page.locator('.van-dialog').getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('已填入“发起提交”')).toBeVisible()
  await top.getByRole('tab', { name: '发起提交' }).click()
  await top.getByText('钢筋隐蔽工程', { exact: true }).click()
  await fillIn(top, { 请输入施工单位负责人: '沈立' })
  await top.locator('.item').first().getByRole('button', { name: '删除' }).first().click()
  await page.locator('.van-dialog').getByRole('button', { name: '确定' }).click()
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
  await expect(top.getByText('钢筋隐蔽工程 YB-GJ-001')).toHaveCount(2)
  await top.getByText('全选').click()
  await top.getByRole('button', { name: '导出Excel' }).click()
  await expect(page.getByText('2个文件下载成功')).toBeVisible()
})

test('nothing is archived before the project has types', async ({ server, signIn, top }) => {
  const { id, name } = server.state.projects.find(({ name }) => name.includes('小学'))!
  await signIn(manager, `/pages/project/file/file?id=${id}&title=${name}`)
  await fillIn(top, { 请输入施工单位负责人: '周敏', 请输入分包单位负责人: '黄国平' })
  await top.getByRole('button', { name: '归档', exact: true }).click()
  await expect(top.locator('.van-field__error-message')).toHaveText(['请选择项目类型', '请输入详细位置'])
})
