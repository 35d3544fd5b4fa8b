import JSZip from 'jszip'
import { readFile } from 'node:fs/promises'
import { toGps } from '../server/map'
import { TIME } from '../server/state'
import { accounts, expect, test } from './app'
import { closeDone, confirmButton, fillIn, pick, row, tap } from './forms'
import { countLines, enlargeLetters } from './letters'

const { administrator, worker } = accounts

test('somebody signs in where they stand, and is told what to do outside', async ({ page, server, signIn, top }) => {
  server.state.signIns = []
  await page.context().setGeolocation(toGps(server.state.companies[0]!.office!.position))
  await signIn(worker, '/pages/user/signIn/signIn')
  await expect(row(top, '签到地点')).toContainText('上海澄垣建设工程有限公司')
  await tap(top, '提交')
  await expect(top.getByText('请选择工作内容')).toBeVisible()

  await tap(top, '自定义')
  await page.getByPlaceholder('请输入工作内容').fill('样板间')
  server.fail('v2/signed/addUserWorkType', '今天系统维护')
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(page.getByPlaceholder('请输入工作内容')).toHaveValue('样板间')
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(page.getByText('操作成功')).toBeVisible()
  await top.getByPlaceholder('请输入工作说明').fill('三层')
  await top.getByText('样板间', { exact: true }).click()
  await expect(top.getByPlaceholder('请输入工作说明')).toHaveValue('三层，样板间')

  await pick(top, '签到地点', '云栖苑')
  await tap(top, '提交')
  await expect(page.getByText('当前位置在此项目签到范围之外，无法签到')).toBeVisible()
  await page.getByRole('button', { name: '确认' }).click()
  await top.getByText('现场施工', { exact: true }).click()
  await top.getByText('工序', { exact: true }).click()
  for (const option of ['主体结构', '钢筋绑扎', '混凝土浇筑']) await top.getByRole('option', { name: option }).click()
  await tap(top, '确定')
  await top.getByPlaceholder('请输入工作说明').fill('外出买料')
  server.fail('v5/signed/addpost', { isLost: 'answer' })
  await tap(top, '提交')
  await page.getByRole('button', { name: '继续签到' }).click()
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await tap(top, '提交')
  await expect(page.getByText('签到成功')).toBeVisible()
  expect(server.state.signIns).toMatchObject([{ isAnomaly: true, workRemark: '样板间，现场施工，外出买料', workPlace: '钢筋绑扎,混凝土浇筑' }])

  const from = { longitude: 0, latitude: 0 }
  server.state.signIns[0]!.end = { at: server.state.now().format(TIME), from, isTransfer: false, isOutOfRange: false }
  server.state.companies[0]!.office = undefined
  await signIn(worker, '/pages/user/signIn/signIn')
  await expect(top.getByText('样板间', { exact: true })).toBeVisible()
  await pick(top, '签到地点', '上海澄垣')
  server.fail('v5/signed/addpost', { delay: 1500 })
  await tap(top, '提交')
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await page.getByText('您今天已签到过，是否再次签到？').waitFor()
  await page.getByRole('button', { name: '确定' }).dblclick()
  await expect(page.getByText('签到成功')).toBeVisible()
  expect(server.state.signIns).toHaveLength(2)
})

test('whoever goes back while the sign-in is still being checked stays where they are, and isn\'t signed in', async ({
  page, server, signIn, top,
}) => {
  await signIn(worker)
  await expect(top.getByText(`Hi、${worker.name}`)).toBeVisible()
  await page.evaluate(() => { location.hash = '/pages/user/signIn/signIn' })
  await expect(row(top, '签到地点')).toContainText('云栖苑')
  await top.getByText('现场施工', { exact: true }).click()
  let answer = () => {}
  server.fail('v2/signed/currentDayCheckSigned', { delay: new Promise<void>(resolve => { answer = resolve }) })
  await tap(top, '提交')
  await expect.poll(() => server.sent('v2/signed/currentDayCheckSigned').length).toBe(1)
  await page.goBack()
  const checked = page.waitForResponse(/currentDayCheckSigned/)
  answer()
  await (await checked).finished()
  await top.getByRole('button', { name: '编辑' }).click()
  await expect(top.getByLabel('姓名')).toHaveValue(worker.name)
  await expect(page.getByText('您今天已签到过，是否再次签到？')).toBeHidden()
})

test('the app goes on when somebody leaves a form that still waits for its approvers', async ({ page, server, signIn, top }) => {
  server.state.signIns = []
  server.fail('v5/org-try-flow/approver', { delay: 2000 })
  await page.context().setGeolocation(toGps(server.state.companies[0]!.office!.position))
  await signIn(worker)
  const open = top.getByRole('button', { name: '签到 上班打卡', exact: true })
  await open.click()
  await expect(row(top, '签到地点')).toContainText('上海澄垣')
  await top.getByText('办公室工作', { exact: true }).click()
  const answer = page.waitForResponse(/org-try-flow/)
  await tap(top, '提交')
  await page.goBack()
  await answer
  await open.click()
  await expect(row(top, '签到地点')).toContainText('上海澄垣')
  expect(server.state.signIns).toEqual([])
})

test('a forgotten day is asked for, changed, withdrawn and asked for again', async ({ page, server, signIn, top }) => {
  const { personId } = server.state.users.find(({ phone }) => phone === worker.phone)!
  delete server.state.signIns.filter(signIn => signIn.personId === personId).at(-1)!.end
  await signIn(worker, '/pages/user/patch/patch')
  await expect(row(top, '签到地点')).toContainText('云栖苑')
  await pick(top, '签到地点', '上海澄垣')
  await top.getByText('现场施工', { exact: true }).click()
  await fillIn(top, { 请填写补卡原因: '手机没电' })
  server.fail('v5/signedmend/add', '今天系统维护')
  await tap(top, '提交')
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await page.reload()
  await expect(row(top, '签到地点')).toContainText('上海澄垣')
  await expect(top.getByPlaceholder('请填写补卡原因')).toHaveValue('手机没电')
  await tap(top, '提交')
  await closeDone(page, '返回')

  const request = server.state.requests.at(-1)!
  const deletedSince = 999
  Object.assign(request.facts as object, { contentIds: [42, deletedSince] })
  await signIn(worker, '/pages/user/patch/patchList')
  await top.getByText('全天补卡').first().click()
  await expect(page).toHaveURL(/patchArvDetailv2/)
  await expect(top.getByText('上海澄垣')).toBeVisible()
  await page.goBack()
  await tap(top, '修改')
  await expect(row(top, '签到地点')).toContainText('上海澄垣')
  await top.getByText('未签退补卡').click()
  await expect(row(top, '开始时间')).toBeHidden()
  await tap(top, '确定修改')
  await closeDone(page, '返回')
  expect(request.facts).toMatchObject({ type: 1, contentIds: [42] })
  await expect(top.getByText('签退补卡').first()).toBeVisible()
  await tap(top, '催办')
  await expect(page.getByText('催办成功')).toBeVisible()
  await tap(top, '撤销')
  await page.getByText('确定要撤销这条补卡申请吗？').waitFor()
  await page.getByRole('button', { name: '确定', exact: true }).click()
  await expect(top.getByText('已撤销')).toBeVisible()
  expect(server.state.requests.filter(({ kind, isOlder }) => kind.name === '补卡' && !isOlder)).toHaveLength(1)
})

test('a project gets its place, and everybody signs in there', async ({ page, server, signIn, top }) => {
  const [, tunnel] = server.state.projects
  tunnel!.position = { longitude: 0, latitude: 0 }
  await signIn(administrator, '/pages/coordinate/coordinateAdd')
  await expect(top.getByPlaceholder('点击选择位置')).toHaveValue(/嘉定区/)
  await pick(top, '打卡地点', '胜辛路')
  await fillIn(top, { 请输入打卡范围: '120' })
  await tap(top, '确定')
  await closeDone(page)
  expect(tunnel).toMatchObject({ signRange: 120, address: expect.stringContaining('嘉定区') })
  expect(tunnel!.position.latitude).toBeCloseTo(server.state.projects[0]!.position.latitude, 3)

  await signIn(administrator, '/pages/officelocation/originalLocation')
  server.fail('project/modify', '今天系统维护')
  await row(top, '项目名称').click()
  await top.getByRole('option', { name: '胜辛路' }).click()
  await expect(row(top, '项目名称')).toContainText('请选择项目')
  await pick(top, '项目名称', '胜辛路')
  await expect(top.getByPlaceholder('点击选择打卡地点')).toHaveValue(/嘉定区/)
  await tap(top, '新建')
  await fillIn(top, { 请输入项目名称: '城北办事处' })
  await row(top, '打卡地点').click()
  await page.locator('[aria-label="地图"]').click({ position: { x: 60, y: 60 } })
  await confirmButton(page).click()
  await expect(top.getByText('选择位置')).toBeHidden()
  await tap(top, '确定')
  await expect(page.getByText('请输入打卡范围').first()).toBeVisible()
  await fillIn(top, { 请输入打卡范围: '80' })
  await tap(top, '确定')
  await closeDone(page)
  expect(server.state.projects.at(-1)).toMatchObject({ name: '城北办事处', signRange: 80 })
})

test('the table of a month and its file tell the hours of the crew', async ({ page, server, signIn, top }) => {
  const minutes = server.state.signIns.filter(({ end, leaderPersonId }) => end && leaderPersonId)
    .filter(({ startedAt }) => startedAt.startsWith(server.state.now().format('YYYY-MM')))
    .reduce((sum, { startedAt, end }) => sum + (Date.parse(end!.at) - Date.parse(startedAt)) / 60000, 0)
  await signIn(administrator, '/pages/search/allSearch')
  await top.getByText('木工班').click()
  await expect(top.getByText(String(minutes), { exact: true })).toBeVisible()
  const file = page.waitForEvent('download')
  await tap(top, '导出')
  const sheet = await JSZip.loadAsync(await readFile(await (await file).path()))
  expect(await sheet.file('xl/worksheets/sheet1.xml')!.async('string')).toContain(`<v>${minutes}</v>`)
  await top.getByText(accounts.guest.name).click()
  await expect(top.getByRole('button', { name: '√' }).first()).toBeVisible()

  // A month that didn't come must not look like one without sign-ins.
  server.fail('v5/signed/mysigned', '今天系统维护')
  await top.getByLabel('上个月').click()
  await tap(top, '重新加载')
  await expect(top.getByText('加载失败')).toBeHidden()
})

test('a table that was narrowed to a site\'s people shows others once the site is left out', async ({ signIn, top }) => {
  await signIn(administrator, '/pages/search/allSearch')
  await top.getByText('筛选').click()
  await tap(top, '木工班')
  await tap(top, '确认')
  const office = top.getByRole('button', { name: '总经办' })
  await expect(office).toBeHidden()
  await top.getByRole('switch').click()
  await expect(office).toBeVisible()
})

test('a phone\'s large letters break no time in somebody\'s sheet', async ({ page, signIn, top }) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await signIn(worker, '/pages/search/oneSearchTable')
  await enlargeLetters(page)
  expect(await countLines(top.getByRole('cell', { name: /^\d\d:\d\d$/ }).first())).toBe(1)
})
