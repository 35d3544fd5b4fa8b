import type { Locator } from '@playwright/test'
import { accounts, expect, test } from './app'
import { choosePhotos, confirmButton, fillIn, pick, row, tap } from './forms'

const { administrator, manager } = accounts
const name = '青溪里&A#3%楼'

const cell = (top: Locator, title: string) => top.locator('.van-cell', { hasText: title }).first()
async function chooseFirm(top: Locator, unit: string, firm: string) {
  await cell(top, unit).click()
  await top.getByRole('option', { name: firm }).click()
}

test('a project is set up with its units, people and buildings, and others go on with the same one', async ({
  page, server, signIn, top,
}) => {
  await signIn(administrator, '/pages/project/add/addAndEdit')
  await tap(top, '确定')
  await expect(top.getByText('请输入工程名称').last()).toBeVisible()
  await fillIn(top, { 请输入工程名称: name })
  await top.getByLabel('项目编号').fill('20250301')
  await pick(top, '归档地区', '上海市')
  await pick(top, '规范名称', '国家验收统一标准')
  await tap(top, '施工单位')
  await tap(top, '确定')
  await expect(page.getByText('请添加单位工程')).toBeVisible()

  await tap(top, '+新建单位工程')
  const sheet = top.getByRole('dialog')
  await fillIn(sheet, { '例如：1-3，5': '１－2', '例如：18': '2' })
  await sheet.getByLabel('地下层数').fill('1')
  await tap(sheet, '确定')
  await expect(top.getByText('楼号：1-2')).toBeVisible()
  await expect(sheet).toBeHidden()
  await tap(top, '确定')
  await expect(page.getByText('请选择施工单位')).toBeVisible()
  await chooseFirm(top, '点击选择施工单位', '上海筑衡建设集团有限公司')
  await tap(top, '确定')
  await expect(page.getByText('请添加施工单位的项目负责人')).toBeVisible()

  await cell(top, '项目负责人').click()
  await fillIn(top, { 请输入电话: '021-5888' })
  await page.goBack()
  await cell(top, '项目负责人').click()
  await expect(top.getByLabel('电话')).toHaveValue('021-5888')
  // The browser, or a phone that ends the app, loads everything again.
  await page.reload()
  await page.evaluate(() => { window.testAnswers.contacts = [{ name: '丁一', phones: ['021-5888 0003'] }] })
  await tap(top, '选择联系人')
  await top.getByRole('option', { name: '丁一' }).click()
  await tap(top, '确定')
  await expect(top.getByText('丁一 021-58880003')).toBeVisible()
  await top.getByLabel('占地半径').fill('0')
  await tap(top, '确定')
  await expect(top.getByText('占地半径不能小于1米')).toBeVisible()
  await top.getByLabel('占地半径').fill('500')

  await tap(top, '确定')
  await expect(page.getByText('项目编号已存在，请更换后重新提交')).toBeVisible()
  await top.getByLabel('项目编号').fill('20250399')
  server.fail('v3/app/project/addPost', { isLost: 'answer' })
  await top.getByRole('button', { name: '确定', exact: true }).dblclick()
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  server.fail('v5/org-project-node/archit', '今天系统维护')
  await tap(top, '确定')
  await expect(page.getByText('项目创建成功，组织架构关联失败')).toBeVisible()
  await page.getByRole('button', { name: '重试' }).click()
  await expect(page.getByText('项目创建成功，请去完善项目组织架构信息')).toBeVisible()
  expect(server.state.projects.filter(project => project.name === name)).toHaveLength(1)
  await page.getByRole('button', { name: '去完善' }).click()
  await expect(top.getByText(name).first()).toBeVisible()

  const { id } = server.state.projects.find(project => project.name === name)!
  await signIn(manager, '/pages/project/editList/editList')
  await top.getByPlaceholder('请输入项目名称').fill('青溪里')
  server.fail('v2/app/project/info', '今天系统维护')
  await top.getByText(name).click()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  // An empty form would overwrite the project.
  await expect(top.getByRole('button', { name: '确定' })).toBeHidden()
  await top.getByRole('button', { name: '重新加载' }).click()
  await expect(top.getByRole('button', { name: '确定' })).toBeDisabled()
  await chooseFirm(top, '检测单位', '上海恒测检测技术有限公司')
  await cell(top, '分包单位项目负责人').click()
  for (const leader of ['罗志强', '周敏']) await top.getByRole('option', { name: leader }).click()
  await confirmButton(page).click()
  await cell(top, '施工单位其他人员').click()
  await top.getByText('拍摄人', { exact: true }).click()
  await top.getByRole('option', { name: '唐雨' }).click()
  await confirmButton(page).click()
  await expect(top.getByRole('option', { name: '唐雨' })).toBeHidden()
  await expect(top.getByText('唐雨').first()).toBeVisible()
  await tap(top, '确定')
  await top.getByLabel('工程名称').fill('青溪里一标段')
  server.fail('v2/app/project/modifyPost', '今天系统维护')
  await tap(top, '确定')
  await expect(page.getByText('今天系统维护').last()).toBeVisible()
  await tap(top, '确定')
  await expect(page.getByText('修改成功')).toBeVisible()

  await signIn(manager, `/pages/project/edit/seeProject?id=${id}`)
  for (const text of [
    name, '青溪里一标段', '20250399', '丁一', '罗志强，周敏', '上海筑衡建设集团有限公司', '上海恒测检测技术有限公司',
  ]) {
    await expect(top.getByText(text, { exact: true }).first()).toBeVisible()
  }
  await top.getByText('施工单位其他人员').click()
  await expect(top.getByText('唐雨')).toBeVisible()
  await page.goBack()
  await top.getByText('楼号管理').click()
  await top.getByText('2号楼').click()
  await expect(top.getByText('地下1层')).toBeVisible()
  const { data } = await server.as(manager.phone).get<{ Name: string }[]>('materialdealapply/getall')
  expect(data.map(({ Name }) => Name)).toContain(name)
})

test('a project keeps its units while their form lacks something, and its people when only its name changes', async ({
  page, server, signIn, top,
}) => {
  const project = server.state.projects[0]!
  const { firms, contacts } = structuredClone(server.state.projectFiles.find(({ id }) => id === project.id)!)
  for (const operation of ['v3/app/project/commonParam', 'v2/projectsettlement/getfirm']) {
    server.fail(operation, '今天系统维护')
    await signIn(manager, `/pages/project/add/addAndEdit?id=${project.id}`)
    await expect(top.getByRole('button', { name: '重新加载' })).toBeVisible()
    await expect(top.getByRole('button', { name: '确定' })).toBeDisabled()
  }
  await top.getByRole('button', { name: '重新加载' }).click()
  await expect(top.getByText('周敏 13800000002')).toBeVisible()
  await fillIn(top, { 请输入工程名称: name })
  await top.getByText('沈立').click()
  // Whoever enters many finds the next one in sight.
  for (let more = 0; more < 4; more++) await top.getByRole('button', { name: '添加项目负责人' }).click()
  await expect(top.getByLabel('电话').last()).toBeInViewport({ ratio: 1 })
  await page.goBack()
  // Whoever has left goes, even if nobody takes their place.
  await top.getByText('沈立').click()
  await tap(top, '删除')
  await tap(top, '确定')
  await expect(top.getByText('沈立')).toBeHidden()
  await tap(top, '确定')
  await expect(page.getByText('编辑项目成功')).toBeVisible()
  expect(server.state.projects[0]!.name).toBe(name)
  expect(server.state.projectFiles.find(({ id }) => id === project.id)).toMatchObject({
    firms, contacts: contacts.filter(({ name }) => name !== '沈立'),
  })
})

for (const form of ['add/addAndEdit', 'edit/edit']) {
  test(`another status leaves a project its number and name as they are: ${form}`, async ({ page, server, signIn, top }) => {
    const project = server.state.projects[0]!
    const file = server.state.projectFiles.find(({ id }) => id === project.id)!
    const stored = { number: 'XM-2025/03A', name: '云栖苑A&B地块住宅'.repeat(11) }
    file.number = stored.number
    project.name = stored.name
    file.endsOn = '0000-00-00'
    await signIn(manager, `/pages/project/${form}?id=${project.id}`)
    await expect(top.getByText('请选择项目结束时间')).toBeVisible()
    await top.getByText('待收款项目').click()
    await tap(top, '确定')
    await expect(page.getByText(/编辑项目成功|修改成功/)).toBeVisible()
    expect({ number: file.number, name: project.name, status: file.status }).toEqual({ ...stored, status: 4 })
  })
}

test('what the own company does in a project can be looked at and changed later', async ({ page, server, signIn, top }) => {
  const project = server.state.projectFiles[0]!
  project.ownUnitId = 4
  project.specialtyIds = [401]
  project.contacts.push({ jobId: 41, name: '丁一', phone: '13912340003' })
  await signIn(manager, `/pages/project/add/addAndEdit?id=${project.id}`)
  await top.locator('.tag', { hasText: '分包单位' }).click()
  await expect(top.getByRole('option', { name: '土建', selected: true })).toBeVisible()
  await top.getByRole('option', { name: '建筑电气' }).click()
  await confirmButton(page).click()
  await expect(top.getByRole('dialog')).toBeHidden()
  await tap(top, '确定')
  await expect(page.getByText('编辑项目成功')).toBeVisible()
  expect(project.specialtyIds).toEqual([401, 403])
})

test('a firm keeps its logo under another name, and leaves the project when it becomes another unit', async ({
  page, server, signIn, top,
}) => {
  const firm = server.state.firms[0]!
  firm.logo = '/files/logo.png'
  await signIn(manager, `/pages/project/add/addAndEdit?id=${server.state.projects[0]!.id}`)
  await cell(top, firm.name).click()
  const change = top.getByRole('option', { name: firm.name }).getByRole('button', { name: '编辑' })
  await change.click()
  await page.getByPlaceholder('请输入单位名称').fill('云栖地产')
  await expect(top.getByText('点击重试')).toBeHidden()
  await confirmButton(page).click()
  await expect(cell(top, '云栖地产')).toContainText('切换单位')
  expect(firm).toMatchObject({ name: '云栖地产', logo: '/files/logo.png', kindId: 1 })

  await top.getByRole('option', { name: '云栖地产' }).getByRole('button', { name: '编辑' }).click()
  await page.getByRole('button', { name: '监理单位' }).last().click()
  await confirmButton(page).click()
  await expect(top.getByText('点击选择建设单位')).toBeVisible()
  await expect(top.getByText('沈立')).toBeHidden()
})

test('a firm is saved with its logo, also when that takes long to go up', async ({ page, server, signIn, top }) => {
  const firm = server.state.firms[0]!
  await signIn(manager, `/pages/project/add/addAndEdit?id=${server.state.projects[0]!.id}`)
  await cell(top, firm.name).click()
  await top.getByRole('option', { name: firm.name }).getByRole('button', { name: '编辑' }).click()
  let arrive = () => {}
  server.fail('xfile/upload', { delay: new Promise<void>(resolve => { arrive = resolve }) })
  await choosePhotos(top, ['quick-entry'], '上传logo')
  await expect.poll(() => server.sent('xfile/upload').length).toBe(1)
  await confirmButton(page).click()
  await expect(page.getByText('图片上传中，请稍候')).toBeVisible()
  const uploaded = page.waitForResponse(/xfile\/upload/)
  arrive()
  await (await uploaded).finished()
  await confirmButton(page).click()
  await expect.poll(() => firm.logo).toBeTruthy()
})

test('whoever is deleted from the other staff is sent with no project, and a lost answer adds nobody twice', async ({
  page, server, signIn, top,
}) => {
  const [gone] = server.state.otherStaff
  await signIn(manager, `/pages/project/edit/edit?id=${server.state.projects[0]!.id}`)
  await cell(top, '施工单位其他人员').click()
  await top.getByText('拍摄人', { exact: true }).click()
  await top.getByRole('button', { name: '添加拍摄人' }).click()
  await page.getByPlaceholder('请输入姓名').fill('丁一')
  server.fail('v2/app/projectPhotographer/store', { isLost: 'answer' })
  await confirmButton(page).click()
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await confirmButton(page).click()
  await expect(page.getByPlaceholder('请输入姓名')).toBeHidden()
  await expect(top.getByRole('option', { name: '丁一' })).toHaveCount(1)

  await top.getByRole('option', { name: gone!.name }).getByRole('button', { name: '删除' }).click()
  await confirmButton(page).click()
  await expect(top.getByRole('option', { name: gone!.name })).toBeHidden()
  await page.goBack()
  await page.goBack()
  await top.getByLabel('工程名称').fill('一标段')
  await tap(top, '确定')
  await expect(page.getByText('修改成功')).toBeVisible()
  expect(server.state.projectFiles[0]!.staffIds).toEqual([])
})

test('the buildings of a project grow, and lose what is deleted', async ({ page, server, signIn, top }) => {
  const { id } = server.state.projects[0]!
  await signIn(manager, `/pages/project/edit/floorEdit2?id=${id}`)
  server.fail('v2/app/project/ajaxBuildingAndFloorAndConstructParam', '今天系统维护')
  await top.getByText('1号楼').click()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await expect(top.getByText('添加楼层')).toBeHidden()
  await top.getByText('1号楼').click()
  await top.getByText('添加楼层').click()
  await expect(top.getByText('( 已含有 地下1层，1层，2层，3层 )')).toBeVisible()
  await tap(top, '确定')
  await expect(top.getByText('请输入楼层')).toBeVisible()
  await fillIn(top, { '例如：1-3，5': '3-4' })
  await tap(top, '确定')
  await expect(page.getByText('“3”已存在')).toBeVisible()
  await fillIn(top, { '例如：1-3，5': '4-5' })
  server.fail('v2/app/project/buildingAndFloorAndConstructParam', '今天系统维护')
  await tap(top, '确定')
  // Without the new floors, they would be added again.
  await expect(top.getByText('1号楼')).toBeHidden()
  await tap(top, '重新加载')
  await expect(top.getByText('5层', { exact: true })).toBeVisible()

  const floor = top.locator('.van-cell', { hasText: '5层' }).last()
  await floor.getByRole('button', { name: '修改', exact: true }).click()
  await page.getByPlaceholder('请输入').fill('避难层')
  await confirmButton(page).click()
  await expect(top.getByText('避难层', { exact: true })).toBeVisible()
  await top.locator('.van-cell', { hasText: '2号楼' }).getByRole('button', { name: '删除', exact: true }).click()
  await expect(page.getByText('确认要删除2号楼吗？')).toBeVisible()
  await confirmButton(page).click()
  await expect(top.getByText('2号楼')).toBeHidden()
  await expect(top.getByText('避难层', { exact: true })).toBeVisible()
})

test('the form of a new project begins with the last one, and refuses its name', async ({ page, server, signIn, top }) => {
  await signIn(administrator, '/pages/project/add/add')
  await expect(top.getByLabel('项目名称')).toHaveValue('胜辛路综合管廊（二期）')
  await expect(top.getByRole('button', { name: '确定' })).toBeDisabled()
  server.fail('project/getproname', { delay: new Promise(() => {}) })
  await fillIn(top, { 请输入项目名称: '胜辛路综合管廊（三期）' })
  await expect(top.getByRole('button', { name: '确定' })).toBeEnabled()
  server.fail('v3/app/project/ajaxProjectCategory', '今天系统维护')
  await row(top, '项目分类').click()
  await top.getByRole('option', { name: '房屋建筑工程' }).click()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await expect(row(top, '项目分类')).toContainText('市政管廊工程')
  await fillIn(top, { '例如：1-4': '1-2', '例如：6': '3' })
  // What is chosen already takes nothing away.
  await top.getByRole('radio', { name: '区段' }).click()
  await tap(top, '确定')
  await expect(page.getByText('新建成功,前往归档')).toBeVisible()
  expect(server.state.projects.at(-1)).toMatchObject({ name: '胜辛路综合管廊（三期）', signRange: 500 })
  await expect(top.getByText('未设置归档地区').first()).toBeVisible()
  await page.goBack()
  await expect(top.getByRole('button', { name: '确定' })).toBeDisabled()
})
