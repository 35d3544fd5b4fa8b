import type { Locator } from '@playwright/test'
import { accounts, expect, test } from './app'
import { drag } from './fingers'
import { choosePhotos, confirmButton, tap } from './forms'

const { manager } = accounts
const place = { inspection_part_name: '1#楼/三层 & 四层', inspection_part_id: '5', province_id: 1, part_tag_id: [] }

const cell = (top: Locator, position: string) => top.getByLabel(position, { exact: true })
async function type(top: Locator, position: string, text: string) {
  // There is a field only where somebody types.
  await cell(top, position).click()
  await cell(top, position).fill(text)
}

test('a form works out its samples and verdicts across its sheets, outlasts a reload and opens again as it was sent', async ({
  page, server, signIn, top,
}) => {
  const { formDocuments, formRecords, projects } = server.state
  const info = {
    ...place, project_id: projects[0]!.id, acceptance_document_id: formDocuments[0]!.id, app_target_url: '/pages/formTemplates/customForms',
  }
  await signIn(manager, `/pages/production/exports2?info=${encodeURIComponent(JSON.stringify(info))}`)
  await expect(top.getByText('列表为空')).toBeVisible()
  await top.getByRole('button', { name: '添加' }).click()

  await top.getByRole('button', { name: 'C4' }).click()
  await top.getByLabel('梁容量').fill('5000')
  await expect(page.getByText('同一楼层的梁为一批，不超过1000件。').last()).toBeVisible()
  await top.getByLabel('梁容量').fill('100')
  await top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(cell(top, 'F6')).toHaveText('全')
  await expect(cell(top, 'H7')).toHaveText('抽查10处，合格10处')
  await type(top, 'H7', '10/9')
  await expect(top.getByRole('button', { name: 'K7 不合格' })).toBeVisible()
  // Its number would say so again in words.
  await cell(top, 'G7').click()
  await type(top, 'I3', '2026年12月1日')
  await expect(cell(top, 'I12')).toHaveText('2026年12月08日')
  await top.getByRole('button', { name: 'C3' }).click()
  await top.getByRole('option', { name: 'GB 50666' }).click()
  await cell(top, 'G10').check()
  await expect(cell(top, 'C10')).not.toBeChecked()
  await top.getByRole('button', { name: 'C9 照片' }).click()
  let isUp!: () => void
  server.fail('workprocesslist/upload', { delay: new Promise<void>(resolve => { isUp = resolve }) })
  await choosePhotos(top, ['quick-entry'])
  await top.getByRole('button', { name: '关闭' }).click()
  // It goes up while other cells are filled in.
  await top.getByRole('button', { name: 'I3 选择' }).click()
  await top.getByRole('button', { name: '取消' }).click()
  await expect(top.getByText('1张未上传')).toBeVisible()
  isUp()
  await expect(top.getByRole('button', { name: 'C9 照片' }).locator('img')).toBeVisible()

  await type(top, 'C11', '间距')
  // The keyboard opens.
  const { width, height } = page.viewportSize()!
  await cell(top, 'C12').click()
  await page.setViewportSize({ width, height: height / 2 })
  await expect(cell(top, 'C12')).toBeInViewport({ ratio: 1 })
  await page.setViewportSize({ width, height })
  await cell(top, 'C11').click()
  await top.getByRole('button', { name: '更多' }).click()
  await top.getByRole('menuitem', { name: '特殊符号' }).click()
  await top.getByRole('tab', { name: '钢筋符号' }).click()
  await top.getByRole('button', { name: '\uE001' }).click()
  await top.getByRole('button', { name: '关闭' }).click()
  await top.getByText('专业工长').dblclick()
  await top.getByRole('dialog').getByRole('textbox').fill('质量员<b>')
  await top.getByRole('dialog').getByRole('button', { name: '确定' }).click()

  server.fail('v3/app/acceptanceDocument/getExcelDataLat', '今天系统维护')
  await top.getByRole('tab', { name: '原始记录' }).click()
  await top.getByRole('button', { name: '重新加载' }).click()
  await expect(cell(top, 'C2')).toHaveText('2026年12月01日')
  await expect(cell(top, 'I3')).toHaveText('10')
  await type(top, 'C3', '35')
  await expect(cell(top, 'I4')).toHaveText('4')
  await type(top, 'C6', '12')
  await cell(top, 'C6').blur()

  await page.waitForTimeout(600)
  await page.reload()
  await expect(top.getByText('质量员<b>')).toBeVisible()
  // The other sheet follows without being shown again.
  await type(top, 'I3', '2026年12月2日')
  server.fail('v3/app/acceptanceDocument/storeExcelData', '今天系统维护')
  for (let attempt = 0; attempt < 2; attempt++) {
    await top.getByRole('button', { name: '确定' }).click()
    await confirmButton(page).click()
    await expect(page.getByText(attempt ? '提交完成' : '今天系统维护')).toBeVisible()
  }

  await expect(top.getByText(place.inspection_part_name)).toBeVisible()
  expect(formRecords.filter(({ partIds }) => partIds === place.inspection_part_id)).toHaveLength(1)
  expect(formRecords.at(-1)!.content).toMatchObject({
    jianyanpi: {
      C4: '梁:100件', G7: 10, K7: '不合格', C10: false, G10: true, C11: '间距\uE001', C9: { fileList: [{ xfileid: expect.any(Number) }] },
    },
    yuanshijilu: { C2: '2026年12月02日 ', I4: 4, C6: '12', L5: false },
  })
  await top.getByRole('button', { name: '预览' }).click()
  await expect(top.getByText('梁:100件')).toBeVisible()
  await page.goBack()
  await top.getByRole('button', { name: '编辑' }).click()
  await expect(cell(top, 'H7')).toHaveText('10/9')
  await expect(top.getByText('质量员<b>')).toBeVisible()
  await expect(top.getByRole('button', { name: 'C9 照片，1张' })).toBeVisible()

  await type(top, 'H7', '10/10')
  await expect(top.getByRole('button', { name: 'K7 合格' })).toBeVisible()
  await top.getByRole('button', { name: '更多' }).click()
  await top.getByRole('menuitem', { name: '清除填写' }).click()
  await page.locator('.van-dialog').getByRole('button', { name: '清除' }).click()
  await expect(cell(top, 'H7')).toHaveText('10/9')
})

test('whoever changes a record undoes no correction of others, nor its own figures by a careless tap', async ({
  page, context, server, signIn, top,
}) => {
  const { documentId, projectId, partIds, content } = server.state.formRecords[0]!
  content.jianyanpi = { I2: '上海建工', C4: '梁:100件', G6: 10, H6: '抽查10处，合格10处', K6: '合格' }
  const info = {
    ...place, project_id: projectId, acceptance_document_id: documentId, inspection_part_id: partIds,
    app_target_url: '/pages/formTemplates/customForms',
  }
  await signIn(manager, `/pages/production/exports2?info=${encodeURIComponent(JSON.stringify(info))}`)
  await top.getByRole('button', { name: '编辑' }).first().click()
  await type(top, 'I2', '写错了')
  await page.goBack()
  await page.getByText('放弃修改').click()
  content.jianyanpi.I2 = '上海澄垣'
  await top.getByRole('button', { name: '编辑' }).first().click()
  await expect(cell(top, 'I2')).toHaveText('上海澄垣')

  await top.getByRole('button', { name: 'H6 选择' }).click()
  await top.getByRole('option', { name: '抽查10处，合格10处' }).click()
  await expect(cell(top, 'G6')).toHaveText('10')
  await type(top, 'H6', '10/9')
  await top.getByRole('button', { name: 'C4' }).click()
  await expect(top.getByLabel('梁容量')).toHaveValue('100')
  await top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await expect(top.getByRole('dialog')).toBeHidden()
  await expect(top.getByRole('button', { name: 'C4 梁:100件' })).toBeVisible()

  await context.setOffline(true)
  await top.getByRole('tab', { name: '原始记录' }).click()
  await expect(top.getByText('加载失败')).toBeVisible()
  await top.getByRole('tab', { name: '验收记录' }).click()
  await expect(cell(top, 'H6')).toHaveText('10/9')
})

test('two who fill in one form both keep what they have put in', async ({ page, server, signIn, top }) => {
  const [record] = server.state.formRecords
  const { documentId, projectId, partIds } = record!
  const colleague = (values: object) => Object.assign(record!.content.jianyanpi!, values)
  record!.content.jianyanpi = { I2: '上海建工', K6: '合格' }
  const info = {
    ...place, project_id: projectId, acceptance_document_id: documentId, inspection_part_id: partIds,
    app_target_url: '/pages/formTemplates/customForms',
  }
  const edit = () => top.getByRole('button', { name: '编辑' }).first().click()
  const submit = async () => {
    await tap(top, '确定')
    await confirmButton(page).click()
  }
  await signIn(manager, `/pages/production/exports2?info=${encodeURIComponent(JSON.stringify(info))}`)
  await edit()
  await type(top, 'H7', '10/9')
  colleague({ K6: '不合格', I2: '上海澄垣' })
  server.fail('v3/app/acceptanceDocument/storeExcelData', { isLost: 'answer' })
  await submit()
  await expect(top.getByRole('button', { name: 'K6 不合格' })).toBeVisible()
  await submit()
  await expect(page.getByText('提交完成')).toBeVisible()
  expect(record!.content.jianyanpi).toMatchObject({ K6: '不合格', I2: '上海澄垣', H7: '10/9' })

  await edit()
  await type(top, 'I2', '上海安亭')
  await tap(top, '返回')
  await page.getByText('保留修改').click()
  await edit()
  await expect(cell(top, 'I2')).toHaveText('上海安亭')
  colleague({ I2: '上海嘉定' })
  await submit()
  await expect(page.getByText('采用对方的修改')).toBeVisible()
  await expect(page.getByText('上海嘉定')).toBeVisible()
  await page.getByText('保留我的修改').click()
  await expect(page.getByText('提交完成')).toBeVisible()
  expect(record!.content.jianyanpi).toMatchObject({ I2: '上海安亭', K6: '不合格' })

  // Both measure the same line anew, and come to another conclusion.
  colleague({ G7: 10, H7: '10/8', K7: '不合格', C10: false, G10: false })
  await edit()
  await type(top, 'H7', '20/14')
  await cell(top, 'G10').check()
  colleague({ H7: '10/10', K7: '合格', C10: true })
  await submit()
  await expect(page.getByText('验收结论：同意隐蔽')).toBeVisible()
  await page.getByText('保留我的修改').click()
  await expect(page.getByText('提交完成')).toBeVisible()
  expect(record!.content.jianyanpi).toMatchObject({ G7: 20, H7: '20/14', K7: '不合格', C10: false, G10: true })
})

test('after a lost answer a form stands there once, with its correction, and holds up no other one', async ({
  page, server, signIn, top,
}) => {
  const { formDocuments, formRecords, projects } = server.state
  const open = (partIds: string) => {
    const info = { ...place, project_id: projects[0]!.id, acceptance_document_id: formDocuments[0]!.id, inspection_part_id: partIds }
    return signIn(manager, `/pages/formTemplates/customForms?info=${encodeURIComponent(JSON.stringify(info))}`)
  }
  const fillIn = async (partIds: string, text: string) => {
    await open(partIds)
    await expect(cell(top, 'C12')).toHaveText('')
    await type(top, 'C12', text)
  }
  const submit = async (answer: string) => {
    await top.getByRole('button', { name: '确定' }).click()
    await confirmButton(page).click()
    await expect(page.getByText(answer)).toBeVisible()
  }
  const sent = (partIds: string) => formRecords.filter(record => record.partIds === partIds).map(({ content }) => content.jianyanpi!.C12)
  const loseAnswer = () => server.fail('v3/app/acceptanceDocument/storeExcelData', { isLost: 'answer' })

  await fillIn('71', '周敏')
  loseAnswer()
  await submit('请检查您的网络状况')
  await type(top, 'C12', '李大山')
  await submit('和现在写的不一样')
  await page.getByText('修改上次提交的').click()
  await expect(page.getByText('提交完成')).toBeVisible()
  expect(sent('71')).toEqual(['李大山'])

  await fillIn('72', '周敏')
  loseAnswer()
  await submit('请检查您的网络状况')
  await fillIn('73', '周敏')
  await submit('提交完成')
  expect([sent('72'), sent('73')]).toEqual([['周敏'], ['周敏']])
  await open('72')
  await expect(page.getByText('上次的施工资料已提交成功')).toBeVisible()
  await expect(cell(top, 'C12')).toHaveText('')
})

test('two fingers make a sheet larger, and bring all of it into sight again', async ({ page, server, signIn, top }) => {
  const info = { ...place, project_id: server.state.projects[0]!.id, acceptance_document_id: server.state.formDocuments[0]!.id }
  await signIn(manager, `/pages/formTemplates/customForms?info=${encodeURIComponent(JSON.stringify(info))}`)
  const field = cell(top, 'F7')
  const widthOf = async () => Math.round((await field.boundingBox())!.width)
  await expect(top.getByRole('button', { name: 'K7' })).toBeInViewport({ ratio: 1 })
  const before = await widthOf()
  const { x, y } = (await field.boundingBox())!
  await drag(page, { from: [x - 40, y], to: [x - 100, y] }, { from: [x + 40, y], to: [x + 100, y] })
  await expect.poll(widthOf).toBeGreaterThan(2 * before)
  await expect(field).toBeInViewport({ ratio: 1 })
  await drag(page, { from: [x - 100, y], to: [x - 10, y] }, { from: [x + 100, y], to: [x + 10, y] })
  await expect.poll(widthOf).toBe(before)
})

test('who has seen how samples were taken is written down from the list of records', async ({ page, server, signIn, top }) => {
  const { documentId, projectId, partIds } = server.state.formRecords[0]!
  const info = { ...place, project_id: projectId, acceptance_document_id: documentId, inspection_part_id: partIds }
  await signIn(manager, `/pages/production/exports2?info=${encodeURIComponent(JSON.stringify(info))}`)
  await top.getByRole('button', { name: '见证记录' }).click()
  await top.getByRole('button', { name: '验收', exact: true }).click()

  await type(top, 'weight', '130')
  await cell(top, 'weight').blur()
  await expect(cell(top, 'samples')).toHaveText('3')
  await expect(cell(top, 'summary')).toHaveText('取样3组，送检3组')
  await top.getByRole('button', { name: 'steel HRB400 Φ20' }).click()
  await top.getByRole('option', { name: 'Φ12' }).click()
  await top.getByRole('textbox', { name: '请输入验收内容' }).or(top.locator('[contenteditable]')).fill('见证人在场')
  await top.getByRole('button', { name: 'photo 照片' }).click()
  await choosePhotos(top, ['quick-entry'])
  await top.getByRole('button', { name: '关闭' }).click()
  await top.getByRole('tab', { name: '送检信息' }).click()
  await type(top, 'laboratory', '上海建工检测')
  await top.getByRole('tab', { name: '见证记录' }).click()
  await expect(top.getByText('见证人在场')).toBeVisible()
  await top.getByRole('button', { name: '确定' }).click()
  await confirmButton(page).click()

  await expect(top.getByRole('button', { name: '下载' })).toBeVisible()
  expect(server.sent('v3/app/acceptanceDocument/storeWitnessRecordExcelData')).toMatchObject([{ params: {
    witness_record_index: 0,
    content: {
      jianzheng: {
        part: '三层梁、板', steel: 1, samples: 3, notes: '<p>见证人在场</p>', sealed: false, photo: { fileList: [{ xfileid: expect.any(Number) }] },
      },
      songjian: { laboratory: '上海建工检测' },
    },
  } }])
})
