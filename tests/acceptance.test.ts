import type { Locator, Page } from '@playwright/test'
import { accounts, expect, test } from './app'
import { choosePhotos, confirmButton, fillIn, pick, row, tap } from './forms'

const { manager } = accounts

const part = (top: Locator, name: string) => top.getByRole('checkbox', { name, exact: true })
const document = (top: Locator, name: string) => top.locator('.van-cell', { hasText: name }).last()

async function submit(page: Page, top: Locator) {
  await tap(top, '确定')
  await confirmButton(page).click()
  await expect(page.getByText('提交完成')).toBeVisible()
}

test('a document that was filled in for parts of a floor is accepted for them, wherever one comes back to it', async ({
  page, server, signIn, top,
}) => {
  server.state.formRecords = []
  await signIn(manager, '/pages/production/accept')
  await expect(row(top, '归档地区')).toContainText('上海市')
  await tap(top, '选择验收部位')
  await top.getByText('1号楼', { exact: true }).click()
  await top.getByText('2层', { exact: true }).click()
  for (const name of ['2施工段', '1施工段']) await part(top, name).click()
  server.fail('v3/app/project/acceptancePart', '今天系统维护')
  await tap(top, '确定')
  await top.getByRole('button', { name: '重新加载' }).click()
  await expect(top.getByText('1施工段至2施工段')).toBeVisible()

  await top.getByText('查看施工流程').click()
  await top.getByRole('option', { name: '钢筋' }).click()
  await top.getByText('检验批', { exact: true }).click()
  await document(top, '梁钢筋安装').getByRole('button', { name: '验收' }).click()
  await submit(page, top)
  await expect(document(top, '梁钢筋安装').getByRole('button', { name: '查看导出' })).toBeVisible()
  await expect(document(top, '板钢筋安装').getByRole('button', { name: '验收' })).toBeVisible()
  const record = server.state.formRecords.at(-1)
  expect(record).toMatchObject({ partName: '1号楼/2层/1施工段至2施工段', regionId: 310000, processIds: [734, 735] })
  const { id: documentId } = server.state.formDocuments.find(({ name }) => name.startsWith('板钢筋安装'))!
  server.state.formRecords.push({ ...record!, id: server.state.newId(), documentId })
  await document(top, '板钢筋安装').getByRole('button', { name: '验收' }).click()
  await expect(page.getByText('质量验收记录已有人验收')).toBeVisible()
  await page.locator('.van-dialog').getByRole('button', { name: '取消' }).click()
  server.state.formRecords.pop()

  await signIn(manager, '/pages/production/accept2')
  await expect(top.getByText('1施工段至2施工段')).toBeVisible()
  await expect(row(top, '分部分项').locator('textarea')).toHaveValue('钢筋')
  await top.getByText('检验批', { exact: true }).click()
  await document(top, '梁钢筋安装').getByRole('button', { name: '查看导出' }).click()
  await expect(top.getByText(record!.partName)).toBeVisible()
  await page.goBack()

  // What is accepted already is chosen again only on purpose.
  await tap(top, '选择验收部位')
  await expect(part(top, '1施工段')).toBeChecked()
  await tap(top, '清空')
  await part(top, '1施工段').click()
  await expect(part(top, '1施工段')).not.toBeChecked()
  await part(top, '1施工段').click({ delay: 600 })
  await expect(part(top, '1施工段')).toBeChecked()
  await tap(top, '确定')
  await expect(document(top, '梁钢筋安装').getByRole('button', { name: '验收' })).toBeVisible()
  await top.getByRole('button', { name: '历史验收' }).click()
  await top.getByRole('option', { name: record!.partName }).click()
  await expect(document(top, '梁钢筋安装').getByRole('button', { name: '查看导出' })).toBeVisible()

  // It stays when its process isn't planned any more.
  const { id } = server.state.buildingNodes.find(({ level }) => level === 1)!
  const rows = [[724, 733], [726, 736]].map(([item, process]) =>
    ({ part_id: 0, part_two_id: 0, part_third_id: item!, part_tag_id: [process!] }))
  server.state.filings = [{ id, specificationId: 1, rows }]
  await signIn(manager, '/pages/production/accept')
  await top.getByText('检验批', { exact: true }).click()
  await expect(document(top, '梁钢筋安装').getByRole('button', { name: '查看导出' })).toBeVisible()
})

test('parts of two buildings are never accepted together, nor what has been deleted or renamed', async ({
  page, context, server, signIn, top,
}) => {
  await signIn(manager, '/pages/production/accept2')
  await pick(top, '项目名称', '胜辛路')
  await expect(row(top, '分部分项').locator('textarea')).toHaveValue('灌注桩排桩围护墙')
  await tap(top, '选择验收部位')
  await top.getByText('1区段').click()
  for (const name of ['1施工段', '2施工段', '3施工段']) await part(top, name).click()
  await top.getByText('2区段').click()
  await part(top, '1施工段').nth(1).click()
  await expect(page.getByText('当前选择跨越层级部位，之前选择将被清空')).toBeVisible()
  await page.getByRole('button', { name: '取消' }).click()

  const line = (name: string) => top.locator('.van-cell', { hasText: name }).first()
  await line('2施工段').getByRole('button', { name: '删除' }).click()
  await confirmButton(page).click()
  await expect(part(top, '2施工段')).toHaveCount(1)
  await line('3施工段').getByRole('button', { name: '修改' }).click()
  await page.getByPlaceholder('请输入').fill('出口段')
  await context.setOffline(true)
  await confirmButton(page).click()
  await expect(top.getByRole('button', { name: '重新加载' })).toBeAttached()
  await context.setOffline(false)
  await confirmButton(page).click()
  await expect(part(top, '出口段')).toBeChecked()
  await tap(top, '确定')
  await expect(top.getByText('1施工段、出口段')).toBeVisible()
  const { id } = server.state.buildingNodes.find(({ value }) => value === '出口段')!
  await document(top, '钻孔灌注桩').getByRole('button', { name: '验收' }).click()
  await submit(page, top)
  expect(server.state.formRecords.at(-1)).toMatchObject({ partName: '1区段/1施工段、出口段', partIds: expect.stringMatching(`,${id}$`) })
})

test('progress is reported part by part, with a new journal and one that exists', async ({ page, server, signIn, top }) => {
  server.state.progressReports = []
  await signIn(manager, '/pages/production/progress')
  await pick(top, '项目名称', '云栖苑')
  await expect(top.getByText('当前部位：1号楼/地下1层')).toBeVisible()
  await top.getByText('选择部位').click()
  await part(top, '2层').click()
  const section = top.getByRole('row', { name: '1施工段' })
  server.fail('v2/app/projectTaskReport/employUpReport', '今天系统维护')
  await section.getByRole('checkbox').click()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await expect(section.getByText('未完成')).toBeVisible()
  // What was ticked is taken back before the rows have come anew.
  server.fail('v3/app/project/ajaxBuildingMajorType', { delay: new Promise(() => {}) })
  for (const state of ['已完成', '未完成', '已完成']) {
    await section.getByRole('checkbox').click()
    await expect(section.getByText(state)).toBeVisible()
  }
  await expect.poll(() => server.state.progressReports.map(({ isFinished }) => isFinished)).toEqual([true, false, true])

  await section.getByRole('button', { name: '新建' }).first().click()
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  await tap(top, '进度上报')
  await fillIn(top, { 请输入进度详细说明: '一段浇筑完成' })
  await choosePhotos(top, ['stock-taking'])
  await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
  await tap(top, '提交')
  await section.getByRole('button', { name: '导入' }).first().click()
  await expect(top.getByText('一段浇筑完成')).toBeVisible()
  await tap(top, '添 加')
  await top.getByText('黄国平').click()
  await top.getByText('2026年12月').last().click()
  await top.getByRole('option', { name: '二层梁板钢筋完成' }).click()
  await expect(top.locator('.card', { hasText: '二层梁板钢筋完成' })).toBeVisible()
  await top.locator('.card', { hasText: '一段浇筑完成' }).getByRole('button', { name: '删除' }).click()
  await confirmButton(page).click()
  await expect(top.locator('.card', { hasText: '一段浇筑完成' })).toBeHidden()
  expect(server.state.journals.filter(({ partIds }) => partIds.length)).toHaveLength(1)

  await page.goBack()
  await section.getByRole('button', { name: '新建' }).last().click()
  await top.getByLabel('B2', { exact: true }).click()
  await top.getByLabel('B2', { exact: true }).fill('改用早强混凝土')
  await submit(page, top)
  await section.getByRole('button', { name: '导入' }).last().click()
  await expect(top.getByText('改用早强混凝土')).toBeVisible()

  // The office goes on where the site has reported last.
  await signIn(manager, '/pages/production/progress')
  await expect(top.getByText('当前部位：1号楼/2层')).toBeVisible()
  await expect(section.getByText('已完成')).toBeVisible()
})

test('nobody accepts a part in the wrong region, a second time by mistake, or before its project is archived', async ({
  page, server, signIn, top,
}) => {
  const { buildingNodes, projects } = server.state
  const [first, second] = buildingNodes.filter(({ level, projectId }) => level === 1 && projectId === projects[0]!.id)
  Object.assign(second!, { regionId: 320000 })
  server.fail('v3/app/projectAcceptanceData/history', '今天系统维护')
  await signIn(manager, '/pages/production/accept2')
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await tap(top, '选择验收部位')
  await expect(top.getByText('(已验收,长按选择)')).toBeVisible()
  await top.locator('.van-cell', { hasText: `${first!.value}号楼` }).getByRole('button', { name: '删除' }).click()
  await expect(page.getByText(`该部位已有验收资料，确认要删除${first!.value}号楼吗？`)).toBeVisible()
  await page.locator('.van-dialog').getByRole('button', { name: '取消' }).click()
  await tap(top, '确定')
  const current = top.locator('.card', { hasText: '当前部位' })
  await expect(current).toContainText(`${first!.value}号楼`)
  await pick(top, '归档地区', '江苏省')
  await expect(current).toContainText('请选择')

  const { id } = projects[1]!
  for (const node of buildingNodes) if (node.projectId === id) node.regionId = undefined
  await signIn(manager, `/pages/production/accept?id=${id}&title=`)
  await page.getByRole('button', { name: '取消' }).click()
  await row(top, '归档地区').click()
  await page.getByRole('button', { name: '前往配置' }).click()
  await expect(top.getByText('选择楼宇')).toBeVisible()
})

test('a part that was just ticked stays finished while older rows are still coming', async ({ page, server, signIn, top }) => {
  server.state.progressReports = []
  const rowsOf = 'v3/app/project/ajaxBuildingMajorType'
  const later = () => {
    let go!: () => void
    return { delay: new Promise<void>(resolve => { go = resolve }), go: () => go() }
  }
  await signIn(manager, '/pages/production/progress')
  await pick(top, '项目名称', '云栖苑')
  const tick = (name: string) => top.getByRole('row', { name }).getByRole('checkbox').click()
  await expect(top.getByRole('row', { name: '1施工段' })).toBeVisible()

  const [rows, saving, asked] = [later(), later(), server.sent(rowsOf).length]
  server.fail(rowsOf, rows)
  await tick('1施工段')
  await expect.poll(() => server.sent(rowsOf).length).toBeGreaterThan(asked)
  server.fail('v2/app/projectTaskReport/employUpReport', saving)
  await tick('2施工段')
  const answer = page.waitForResponse(response => response.url().includes(rowsOf))
  rows.go()
  await answer
  await page.waitForTimeout(300)
  await expect(top.getByRole('row', { name: '2施工段' }).getByText('已完成')).toBeVisible({ timeout: 1 })
  saving.go()
})

test('the part that comes next is in sight beside the last one, however high the building is', async ({ server, signIn, top }) => {
  const { buildingNodes, formRecords } = server.state
  const { id: parentId, projectId } = buildingNodes.find(({ level }) => level === 1)!
  for (let floor = 4; floor < 30; floor++) {
    const { id } = server.state.add(buildingNodes, { projectId, parentId, level: 2, value: `${floor}` })
    for (const value of ['1', '2']) server.state.add(buildingNodes, { projectId, parentId: id, level: 3, value })
  }
  const [last] = buildingNodes.slice(-2)
  Object.assign(formRecords.at(-1)!, { partIds: `${last!.id}`, partName: '1号楼/29层/1施工段' })
  await signIn(manager, '/pages/production/accept2')
  await tap(top, '选择验收部位')
  await expect(part(top, '2施工段')).toBeInViewport()
})

test('a building is archived with what is done to it, and accepted by that', async ({ page, server, signIn, top }) => {
  server.state.formRecords = []
  const { id } = server.state.projects[0]!
  await signIn(manager, `/pages/building/archiveList?id=${id}&title=云栖苑&cate_id=61`)
  const building = top.locator('.card', { hasText: '2号楼' })
  await building.getByRole('button', { name: '删除' }).click()
  await confirmButton(page).click()
  await expect(building.getByText('未设置归档地区')).toBeVisible()

  await tap(top, '设置归档')
  await expect(row(top, '归档地区')).toContainText('上海市')
  await row(top, '楼号').click()
  await top.getByRole('option', { name: '2号楼' }).click()
  await tap(top.getByRole('dialog'), '确定')
  await row(top, '子分部工程名称').click()
  await expect(page.getByText('请先选择分部工程名称')).toBeVisible()
  await row(top, '分部工程名称').first().click()
  await top.getByRole('option', { name: '主体结构' }).click()
  await pick(top, '子分部工程名称', '混凝土结构')
  await pick(top, '分项工程名称', '钢筋')
  // The same choice again keeps what was chosen below it.
  await pick(top, '归档地区', '上海市')
  await pick(top, '规范', '上海市建筑工程资料管理标准')
  await row(top, '施工流程').click()
  await top.getByRole('option', { name: '钢筋安装' }).click()
  await tap(top, '全选')
  await tap(top.getByRole('dialog'), '确定')
  await expect(top.getByRole('dialog')).toBeHidden()
  await page.goBack()
  await tap(top, '设置归档')
  await expect(row(top, '分项工程名称')).toContainText('钢筋')
  await tap(top, '确定')
  await expect(page.getByText('新增完成')).toBeVisible()
  expect(server.state.filings).toEqual([expect.objectContaining({ rows: [expect.objectContaining({ part_tag_id: [735, 734] })] })])

  await signIn(manager, `/pages/building/archiveList?id=${id}&title=云栖苑&cate_id=61`)
  await building.getByRole('button', { name: '编辑' }).click()
  await expect(row(top, '分项工程名称')).toContainText('钢筋')
  await top.getByRole('button', { name: '添加分项' }).click()
  await tap(top, '确定')
  await expect(top.getByText('请选择施工流程').last()).toBeVisible()
  await top.locator('.card', { hasText: '分项2' }).getByRole('button', { name: '删除' }).click()
  await confirmButton(page).click()
  await tap(top, '确定')
  await expect(page.getByText('编辑完成')).toBeVisible()

  await signIn(manager, '/pages/production/accept')
  await tap(top, '选择验收部位')
  await top.getByText('2号楼', { exact: true }).click()
  await top.getByText('1层', { exact: true }).click()
  await part(top, '1施工段').click()
  await tap(top, '确定')
  await expect(document(top, '钢筋加工')).toBeVisible()
  await expect(top.getByText('查看施工流程')).toBeHidden()
})

test('an older page files buildings under a type of work, then their floors and sections', async ({ page, server, signIn, top }) => {
  const { id } = server.state.projects[0]!
  await signIn(manager, `/pages/building/building?id=${id}&title=云栖苑`)
  await row(top, '项目类型').first().click()
  await top.getByRole('option', { name: '桩基工程' }).click()
  await tap(top.getByRole('dialog'), '确定')
  await pick(top, '归档地区', '上海市')
  await row(top, '楼号').click()
  await top.getByRole('option', { name: '2' }).click()
  await tap(top.getByRole('dialog'), '确定')
  await expect(top.getByRole('dialog')).toBeHidden()
  await tap(top, '确定')
  await page.getByRole('button', { name: '查看楼宇' }).click()

  await top.getByText('2号楼').click()
  await top.getByText('添加楼层').click()
  await expect(row(top, '楼号')).toContainText('2')
  await row(top, '楼层').click()
  await top.getByText('添加', { exact: true }).click()
  await page.getByPlaceholder('请输入').fill('12')
  await confirmButton(page).click()
  await top.getByRole('option', { name: '12' }).click()
  await expect(top.locator('.bottom-sheet')).toBeHidden()
  await row(top, '施工段').click()
  for (const name of ['2', '1']) await top.getByRole('option', { name }).click()
  await tap(top.getByRole('dialog'), '确定')
  await expect(top.getByRole('dialog')).toBeHidden()
  await tap(top, '确定')
  await page.getByRole('button', { name: '关闭' }).click()
  await top.getByText('12层').click()
  await top.locator('.van-cell', { hasText: '1施工段' }).getByRole('button', { name: '删除' }).click()
  await expect(page.getByText('确认要删除1施工段吗？')).toBeVisible()
  await confirmButton(page).click()
  await expect(top.getByText('1施工段')).toBeHidden()
  await expect(top.getByText('2施工段')).toBeVisible()
})
