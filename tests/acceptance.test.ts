import type { Locator, Page } from '@playwright/test'
import { accounts, expect, test } from './app'
import { choosePhotos, fillIn, pick, row } from './forms'

const { manager } = accounts

const tap = (top: Locator, name: string) => top.getByRole('button', { name, exact: true }).click()
const part = (top: Locator, name: string) => top.getByRole('checkbox', { name, exact: true })
const document = (top: Locator, name: string) => top.locator('.van-cell', { hasText: name }).last()

async function submit(page: Page, top: Locator) {
  await tap(top, '确定')
  await page.locator('.van-dialog').getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('提交完成')).toBeVisible()
}

test('a document that was filled in for parts of a floor is accepted for them, wherever one comes back to it', async ({
  page, server, signIn, top,
}) => {
  await signIn(manager, '/pages/production/accept')
  await tap(top, '选择验收部位')
  await expect(page.getByText('请先选择归档地区')).toBeVisible()
  await pick(top, '项目名称', '云栖苑')
  await expect(row(top, '归档地区')).toContainText('上海市')
  await tap(top, '选择验收部位')
  await top.getByText('1号楼').click()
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
  const [record] = server.state.formRecords
  expect(record).toMatchObject({ partName: '1号楼/2层/1施工段至2施工段', regionId: 310000, processIds: [734, 735] })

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
  await top.getByText('检验批', { exact: true }).click()
  await expect(document(top, '梁钢筋安装').getByRole('button', { name: '验收' })).toBeVisible()
  await top.getByRole('button', { name: '历史验收' }).click()
  await top.getByRole('option', { name: record!.partName }).click()
  await top.getByText('检验批', { exact: true }).click()
  await expect(document(top, '梁钢筋安装').getByRole('button', { name: '查看导出' })).toBeVisible()
})

test('parts of two buildings are never accepted together, nor what has been deleted or renamed', async ({ page, server, signIn, top }) => {
  await signIn(manager, '/pages/production/accept2')
  await pick(top, '项目名称', '胜辛路')
  await expect(row(top, '分部分项').locator('textarea')).toHaveValue('灌注桩排桩围护墙')
  await tap(top, '选择验收部位')
  await top.getByText('1区段').click()
  for (const name of ['1施工段', '2施工段', '3施工段']) await part(top, name).click()
  await top.getByText('2区段').click()
  await part(top, '1施工段').last().click()
  await expect(page.getByText('当前选择跨越层级部位，之前选择将被清空')).toBeVisible()
  await page.getByRole('button', { name: '取消' }).click()

  const line = (name: string) => top.locator('.van-cell', { hasText: name }).first()
  await line('2施工段').getByRole('button', { name: '删除' }).click()
  await page.locator('.van-dialog').getByRole('button', { name: '确定' }).click()
  await expect(part(top, '2施工段')).toHaveCount(1)
  await line('3施工段').getByRole('button', { name: '修改' }).click()
  await page.getByPlaceholder('请输入').fill('出口段')
  await page.locator('.van-dialog').getByRole('button', { name: '确定' }).click()
  await expect(part(top, '出口段')).toBeChecked()
  await tap(top, '确定')
  await expect(top.getByText('1施工段、出口段')).toBeVisible()
  const { id } = server.state.buildingNodes.find(({ value }) => value === '出口段')!
  await document(top, '钻孔灌注桩').getByRole('button', { name: '验收' }).click()
  await submit(page, top)
  expect(server.state.formRecords[0]).toMatchObject({ partName: '1区段/1施工段、出口段', partIds: expect.stringMatching(`,${id}$`) })
})

test('progress is reported part by part, with a new journal and one that exists', async ({ page, server, signIn, top }) => {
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
  await section.getByRole('checkbox').click()
  await expect(section.getByText('已完成')).toBeVisible()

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
  await page.locator('.van-dialog').getByRole('button', { name: '确定' }).click()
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
