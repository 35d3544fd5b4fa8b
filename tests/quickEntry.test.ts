import { wordFile } from '../server/word'
import { accounts, expect, test, throughBackground } from './app'
import { answer, card, fillInForm, phone, scan, sign } from './entry'
import { confirmButton, pick, press, row, tap } from './forms'

const { manager } = accounts
test.use({ phone: { files: [card] } })

test('a manager plans an exam and shows a code, by which a worker joins the team of their trade', async ({ page, server, signIn, top }) => {
  await signIn(manager, '/pages/user/entrymanage/entrySafetyManagement')
  await tap(top, '配置考试方案')
  await tap(top, '上传新试卷')
  await tap(top, '选择文件并提交')
  await expect(page.getByText('请输入合格分数线')).toBeVisible()
  await top.getByPlaceholder('请输入合格分数线').fill('60')
  await top.getByText('钢筋工', { exact: true }).click()
  await tap(top, '木工')
  await page.evaluate(() => { delete window.testAnswers.files })
  const chooser = page.waitForEvent('filechooser')
  await tap(top, '选择文件并提交')
  const papers = await chooser
  // Back from choosing a file, the page asks for the plan again; that answer comes late and doesn't know the new paper.
  const planList = 'v5/exam/entry-plan-list'
  const body = await server.as(manager.phone).post(planList, server.sent(planList).at(-1)!.params)
  let arrive = () => {}
  server.fail(planList, { delay: new Promise<void>(resolve => { arrive = resolve }), body })
  await throughBackground(page)
  await papers.setFiles({
    name: '木工安全考试.docx',
    mimeType: 'application/msword',
    buffer: Buffer.from(await wordFile('木工安全考试', ['1. 圆盘锯可以不装护罩使用。', '答案：错', '2. 木料应堆放在哪里？', 'A. 通道上', 'B. 指定场地', '答案：B'])),
  })
  await expect(top.getByText('木工安全考试')).toBeVisible()
  arrive()
  await expect(page.getByText('加载中...')).toBeHidden()
  await expect(top.getByText('总分 100')).toBeVisible()

  server.fail('v5/quick-entry/org-preview', { delay: 1000 })
  await signIn(manager, '/pages/user/quickentry/quickEntry')
  await expect(top.getByRole('button', { name: '生成中...' })).toBeDisabled()
  await expect(top.getByText('钢筋工、混凝土工 工种未设置入场安全考试')).toBeVisible()
  await expect(top.getByAltText('入职二维码')).toBeVisible()
  const codes = () => server.state.businessCodes.filter(({ endsAt }) => endsAt)
  expect(codes().map(({ value }) => JSON.parse(value))).toMatchObject([{ targets: [{}, {}, {}] }])
  // Workers go on scanning it when the manager comes back to the page.
  server.fail('v5/qr-business/generate', { delay: 1000 })
  await throughBackground(page)
  await expect(top.getByRole('button', { name: '生成中...' })).toBeVisible()
  await expect(top.getByAltText('入职二维码')).toBeVisible()
  await expect(top.getByRole('button', { name: '刷新二维码' })).toBeVisible()
  server.fail('v5/labor-specialty/save-work-types', '今天系统维护')
  await row(top, '工种').first().click()
  await top.getByRole('option', { name: '混凝土工' }).click()
  await confirmButton(page).click()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await expect(top.getByAltText('入职二维码')).toBeVisible()
  const chosen = { wage_config: [{ name: '钢筋工' }, { name: '木工' }], targets: [{}, {}] }
  await expect.poll(() => JSON.parse(codes().at(-1)!.value) as object).toMatchObject(chosen)
  const before = codes().length
  await page.reload()
  await expect.poll(() => codes().slice(before).map(({ value }) => JSON.parse(value) as object).at(-1)).toMatchObject(chosen)
  await top.getByPlaceholder('请输入岗位日薪').fill('380元')
  await expect(top.getByAltText('入职二维码')).toBeVisible()
  const made = codes().length
  server.fail('v5/qr-business/generate', { delay: 1500 })
  await tap(top, '自定义')
  await top.getByPlaceholder('请输入自定义岗位名称').fill('木工学徒')
  await expect(top.getByText('云栖苑A&B地块住宅项目-木工学徒-入场登记')).toBeVisible()
  expect(codes().length).toBeGreaterThan(made)
  const { text, value } = codes().at(-1)!
  expect(JSON.parse(value)).toMatchObject({ position_name: '木工学徒', wage: '380', wage_editable: 1, targets: [{}, {}] })

  await page.evaluate(() => localStorage.clear())
  await page.goto('/')
  await scan(page, top, text)
  await fillInForm(top)
  await top.getByText('木工', { exact: true }).click()
  await top.getByLabel('日薪').fill('390')
  await tap(top, '提交')
  await expect(top.getByText('日薪超过最大值，请调整')).toBeVisible()
  await top.getByLabel('日薪').fill('350')
  await tap(top, '提交')
  await press(top, '确认信息无误')
  await sign(page, top)
  await tap(top, '确定')
  await tap(top, '去考试')
  await answer(top, ['2. 错'], ['B. 指定场地'])
  await expect(top.getByText('恭喜您，考试通过！')).toBeVisible()
  await tap(top, '返回首页')
  await expect(top.getByText('审批中')).toBeVisible()
  server.decideEntry(phone, true)
  await throughBackground(page)
  await expect(top.getByText('审批通过')).toBeVisible()

  const { personId } = server.state.siteEntries.at(-1)!
  const { nodeId } = server.state.seats.find(seat => seat.personId === personId)!
  expect(server.state.nodes.find(({ id }) => id === nodeId)).toMatchObject({ name: '木工班' })
})

test('a paper that is chosen once more keeps its trades', async ({ page, server, signIn, top }) => {
  await signIn(manager, '/pages/user/entrymanage/entrySafetyManagement')
  await tap(top, '配置考试方案')
  await tap(top, '木工')
  await tap(top, '确定')
  await expect(top.getByText('总分 100')).toBeVisible()
  const trades = () => server.state.examPlans.map(({ workTypeIds }) => workTypeIds.length)
  expect(trades()).toEqual([2])
  await expect(top.getByText('试卷来源')).toBeHidden()
  await tap(top, '配置考试方案')
  await tap(top, '确定')
  await expect(page.getByText('配置成功')).toBeVisible()
  expect(trades()).toEqual([2])

  // Until the plan of another project has come, nothing of this one can be changed, and nothing is said about that.
  server.fail('v5/exam/entry-plan-list', { delay: new Promise(() => {}) })
  await top.getByText('切换').click()
  await top.getByRole('option').last().click()
  await expect(top.getByText('总分 100')).toBeHidden()
  await expect(top.getByText(/\d 份|还未配置/)).toBeHidden()
})

test('a template is copied and deleted once, though the answers get lost', async ({ page, server, signIn, top }) => {
  await signIn(manager, '/pages/user/quickentry/quickEntry')
  const count = () => server.state.labourTemplates.length
  const before = count()
  await row(top, '用工模版').click()
  await top.getByText('从公司其他项目选择模版').click()
  await top.getByText('请选择用工模版').click()
  await top.getByRole('option').first().click()
  server.fail('v5/labor-specialty/apply-from-project', { isLost: 'answer' })
  await tap(top, '确认复制')
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await tap(top, '确认复制')
  await expect(page.getByText('已复制到当前项目')).toBeVisible()
  expect(count()).toBe(before + 1)

  await expect(top.getByText('使用公司其他项目模版')).toBeHidden()
  await row(top, '用工模版').click()
  server.fail('v5/labor-specialty/del', { isLost: 'answer' })
  await top.getByRole('button', { name: /^删除/ }).last().click()
  await confirmButton(page).click()
  await expect(page.getByText('删除成功')).toBeVisible()
  expect(count()).toBe(before)
})

test('a project takes over the templates of the platform and of other projects, and says who approves', async ({
  page, server, signIn, top,
}) => {
  server.state.labourWorkTypes = []
  server.fail('v5/quick-entry/org-preview', '今天系统维护')
  await signIn(manager, '/pages/user/quickentry/quickEntry')
  await expect(top.getByText('加载失败，点击重试')).toBeVisible()
  await tap(top, '生成二维码')
  await expect(page.getByText('入职班组加载失败，请先点击重试')).toBeVisible()
  await top.getByText('加载失败，点击重试').click()
  await expect(top.getByRole('button', { name: /^入职班组/ })).toContainText('钢筋工')
  await row(top, '用工模版').click()
  await top.getByText('使用平台通用模版').click()
  await top.getByText('请选择通用模版').click()
  await expect(top.getByText('尚未上传劳务合同，暂不可用')).toBeVisible()
  await top.getByRole('option', { name: '通用劳务合同（日薪）' }).click()
  server.fail('v5/labor-specialty/apply-generic', '今天系统维护')
  await tap(top, '确认套用')
  await expect(page.getByText('今天系统维护')).toBeVisible()
  server.fail('v5/labor-specialty/apply-generic', { delay: 500 })
  await tap(top, '确认套用')
  await page.keyboard.press('Escape')
  await expect(row(top, '用工模版')).toContainText('通用劳务合同（日薪）')
  await pick(top, '选择项目', '云栖苑A&B地块住宅')
  await expect(row(top, '用工模版')).toContainText('通用劳务合同（日薪）')
  const tick = async (...trades: string[]) => {
    await row(top, '工种').first().click()
    for (const name of trades) await top.getByRole('option', { name }).click()
    await confirmButton(page).click()
  }
  // A colleague chose one of them meanwhile.
  server.state.add(server.state.labourWorkTypes, { companyId: server.state.labourTemplates[0]!.companyId, name: '瓦工' })
  await tick('瓦工', '木工')
  await expect(top.getByAltText('入职二维码')).toBeVisible()
  // What was taken away with a lost answer may come back.
  server.fail('v5/labor-specialty/save-work-types', { isLost: 'answer' })
  await tick('木工')
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await tick('木工')
  await expect.poll(() => server.state.labourTemplates.at(-1)!.workTypes.map(({ name }) => name)).toEqual(['瓦工', '木工'])
  // Another colleague adds one to the template itself.
  const colleagues = server.state.add(server.state.labourWorkTypes, { companyId: server.state.labourTemplates[0]!.companyId, name: '油漆工' })
  server.state.labourTemplates.at(-1)!.workTypes.unshift(colleagues)
  server.fail('v5/labor-specialty/save-work-types', { delay: 1500 })
  await tick('木工')
  await tick('木工')

  await top.getByRole('button', { name: /^审批/ }).click()
  await top.getByText('添加审批节点').click()
  await top.getByLabel('节点名称').fill('项目经理')
  await top.getByRole('button', { name: '选人' }).last().click()
  await expect(top.getByText('李大山（工人）')).toBeVisible()
  await top.getByPlaceholder('搜索成员、部门').fill('陈志远')
  await expect(top.getByText('李大山（工人）')).toBeHidden()
  await top.getByText('陈志远（超级管理员）').click()
  server.fail('v5/labor-specialty/approval-flow-save', { delay: 500 })
  await tap(top, '保存')
  await page.keyboard.press('Escape')
  await expect(top.getByText('直属上级-队长-法人-项目经理')).toBeVisible()
  expect(server.state.labourTemplates.at(-1)).toMatchObject({
    workTypes: [{ name: '油漆工' }, { name: '瓦工' }, { name: '木工' }],
    approvers: [{}, {}, {}, { name: '项目经理' }],
  })
  // The office takes a trade away.
  server.state.labourTemplates.at(-1)!.workTypes.pop()
  await page.reload()
  await expect(row(top, '工种').first()).toContainText('瓦工')
  await expect(row(top, '工种').first()).not.toContainText('木工')

  await row(top, '选择项目').click()
  await top.getByRole('option', { name: '上海澄垣建设工程有限公司' }).click()
  await tap(top, '自定义')
  await expect(top.getByText('入职班组')).toBeHidden()
  await tap(top, '班长')
  await expect(top.getByText('上海澄垣建设工程有限公司项目-班长-入场登记')).toBeVisible()
})
