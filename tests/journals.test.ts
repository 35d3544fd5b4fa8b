import { findChromium } from '../scripts/chromium'
import { accounts, expect, test, throughBackground } from './app'
import { compose } from './fingers'
import { choosePhotos, fillIn, pick, row } from './forms'

test.use({
  permissions: ['geolocation', 'microphone'],
  launchOptions: {
    executablePath: findChromium(),
    args: ['--disable-gpu', '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
})

const FORM = '/pages/journal/index/index'

test('a day on site is written down in four journals, and an interruption loses nothing of it', async ({ page, server, signIn, top }) => {
  const last = () => server.state.journals.at(-1)!
  const kind = (name: string) => top.getByRole('button', { name }).click()
  const send = async () => {
    const before = server.state.journals.length
    await top.getByRole('button', { name: '提交', exact: true }).click()
    await expect.poll(() => server.state.journals.length).toBe(before + 1)
  }
  await signIn(accounts.foreman, FORM)

  // Once an hour it asks where the work goes on.
  await top.getByRole('option', { name: 'A地块2#楼' }).click()
  await kind('班前教育')
  await top.getByRole('button', { name: '点击录音' }).click()
  await expect(top.getByText('录音中 00:01')).toBeVisible()
  await top.getByRole('button', { name: '停止' }).click()
  await expect(top.getByPlaceholder('识别结果可编辑')).toHaveValue(/系好安全带/)
  await choosePhotos(top, ['safety-month'])
  await expect(top.getByPlaceholder('请输入人数')).not.toHaveValue('')
  await page.waitForTimeout(600)

  await page.reload()
  await kind('班前教育')
  await expect(top.getByRole('button', { name: '查看第1项' })).toBeVisible()
  await expect(top.getByText('施工区域')).toBeVisible()
  await send()
  expect(last()).toMatchObject({
    type: 1, areaName: 'A地块2#楼', day: { name: '多云' }, texts: { talk_content: expect.stringContaining('系好安全带') },
    files: { pre_shift_audio: [{}], pre_shift_pic: [{}] }, headCount: expect.any(Number),
  })

  await signIn(accounts.foreman, FORM)
  // Most take the photo first and write on behind what has been counted.
  await choosePhotos(top.locator('.card', { hasText: '工作内容' }), ['stock-taking', 'quick-entry'])
  for (const count of ['5', '3']) {
    await top.getByRole('button', { name: '是', exact: true }).click()
    await top.getByPlaceholder('请输入人数').last().fill(count)
    await top.getByRole('button', { name: '确定' }).click()
  }
  await top.getByPlaceholder('请输入工作内容').press('Control+End')
  await page.keyboard.type('二层梁板钢筋绑扎')
  await top.getByText('日期:').click()
  await expect(top.getByPlaceholder('请输入工作内容')).toHaveValue('二层梁板钢筋绑扎\n人员统计：5人+3人=共8人')
  await send()

  let tell = () => {}
  server.fail('worklog/getweather', { delay: new Promise<void>(resolve => { tell = resolve }) })
  await signIn(accounts.foreman, FORM)
  await expect(top.getByPlaceholder('请输入工作内容')).toHaveValue('')
  await top.getByRole('button', { name: '恢复上次提交内容' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(top.getByPlaceholder('请输入工作内容')).toHaveValue(/人员统计：5人\+3人=共8人$/)
  await top.getByRole('button', { name: '删除第2项' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(top.getByPlaceholder('请输入工作内容')).toHaveValue(/人员统计：共5人$/)
  await kind('今日验收')
  await top.getByRole('button', { name: '提交', exact: true }).click()
  await expect(page.getByText('请输入验收记录')).toBeVisible()
  await fillIn(top, { 请输入验收记录: '钢筋间距符合要求' })
  await choosePhotos(top, ['stock-taking'])
  await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
  // The weather may come later than all that.
  setTimeout(tell, 500)
  await send()
  expect(last().day.name).toBe('多云')

  await signIn(accounts.foreman, FORM)
  await kind('进度上报')
  await fillIn(top, { 请输入进度详细说明: '二层完成' })
  await choosePhotos(top, ['stock-taking'])
  await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
  await send()
  // Whoever has written two kinds goes on with the other one, also later.
  await expect(page.getByText('日常巡检还未提交')).toBeVisible()
  await expect(top.getByPlaceholder('请输入工作内容')).toHaveValue(/^二层梁板钢筋绑扎/)
  await page.reload()
  await kind('进度上报')
  await expect(top.getByPlaceholder('请输入进度详细说明')).toHaveValue('')
  await expect(top.getByRole('button', { name: '日常巡检 未提交' })).toBeVisible()

  // Its author changes the last one.
  await signIn(accounts.foreman, `${FORM}?id=${last().id}`)
  await top.getByText('展开天气信息').click()
  await top.getByPlaceholder('请填写').first().tap()
  await page.keyboard.press('Control+A')
  await compose(page, '－３')
  await fillIn(top, { 请输入进度详细说明: '二层完成，明日浇筑' })
  await top.getByRole('button', { name: '提交', exact: true }).click()
  await expect.poll(() => last()).toMatchObject({
    day: { min: '-3' }, texts: { progress_description: '二层完成，明日浇筑' }, files: { progress_img: [{}] },
  })
})

test('a quarterly report is made of journal pictures, read, changed and found by its month', async ({ page, server, signIn, top }) => {
  const last = () => server.state.workReports.at(-1)!
  const section = (name: string) => top.locator('.card', { hasText: name })
  const submit = () => top.getByRole('button', { name: '提交', exact: true }).click()
  await signIn(accounts.foreman, '/pages/report/index/index')

  await pick(top, '工程名称', '云栖苑')
  await expect(row(top, '接收人')).toContainText('周敏')
  await pick(top, '报告类型', '季报')
  await top.getByText('选择年份').click()
  await top.getByRole('button', { name: '确认' }).click()
  await submit()
  await expect(top.getByText('请选择报告周期')).toBeVisible()
  await top.getByText('请选择', { exact: true }).click()
  await top.getByRole('option', { name: '第4季度' }).click()
  for (const type of ['月报', '季报']) await pick(top, '报告类型', type)
  await expect(top.getByPlaceholder('开始时间')).toHaveValue('2026-10-01 - 2026-12-31')
  await fillIn(top, { 请输入报告内容: '主体结构施工至三层' })
  await section('报告内容').getByRole('button', { name: '选择图片' }).click()
  await top.getByRole('checkbox').first().click()
  await top.getByRole('button', { name: '确定' }).click()
  await expect(top.getByRole('checkbox')).toHaveCount(0)
  await top.getByRole('button', { name: '点击输入说明' }).click()
  await top.getByPlaceholder('请输入图片说明').fill('东侧墙柱')
  await top.getByRole('button', { name: '确定' }).click()
  await page.waitForTimeout(600)

  await page.reload()
  await expect(row(top, '报告周期')).toContainText('第4季度')
  await submit()
  await expect(top.getByText('2026年11月')).toBeVisible()
  expect(last()).toMatchObject({ type: 4, cycle: '2026', part: 4, pictures: { content: [{ caption: '东侧墙柱' }] } })

  await top.getByText('主体结构施工至三层').click()
  await expect(top.getByText('2026 第4季度')).toBeVisible()
  await expect(top.getByText('东侧墙柱')).toBeVisible()
  await top.getByRole('button', { name: '编辑' }).click()
  await fillIn(top, { 请输入存在问题: '砌体滞后一周' })
  await submit()
  await expect(top.getByText('砌体滞后一周')).toBeVisible()
  expect(last()).toMatchObject({ part: 4, texts: { content: '主体结构施工至三层' }, pictures: { content: [{ caption: '东侧墙柱' }] } })

  // Whoever leads the company finds it among those of its staff.
  last().writtenAt = '2026-11-30 17:00:00'
  await signIn(accounts.financier, '/pages/report/allList')
  await top.getByRole('tab', { name: '员工报告' }).click()
  await top.getByRole('button', { name: '钢筋班' }).click()
  await top.getByText('黄国平的报告').click()
  await top.getByText('2026年11月').click()
  await expect(top.getByText('主体结构施工至三层')).toBeVisible()
})

test('a report that moves to another project keeps the receivers who are there', async ({ page, server, signIn, top }) => {
  await signIn(accounts.manager)
  await top.getByText('工作报告').click()
  await pick(top, '工程名称', '胜辛路')
  await expect(top.getByRole('option')).toHaveCount(0)
  await page.goBack()
  await expect(top.getByText('今日要点')).toBeVisible()
  await top.getByText('工作报告').click()
  // Nothing was written yet: it begins where the user has signed in last.
  await expect(row(top, '工程名称')).toContainText('云栖苑')
  await expect(row(top, '接收人')).toContainText('周敏')
  await pick(top, '接收人', '罗志强')
  await expect(top.getByRole('option')).toHaveCount(0)
  await row(top, '抄送人').click()
  for (const name of ['罗志强', '黄国平']) await top.getByRole('option', { name }).click()
  await top.getByRole('button', { name: /^确[定认]/ }).click()
  await pick(top, '工程名称', '胜辛路')
  await expect(row(top, '接收人')).toContainText('罗志强')
  await row(top, '报告类型').click()
  await top.getByRole('option', { name: '年报' }).last().click()
  await top.getByText('选择年份').click()
  await top.getByRole('button', { name: '确认' }).click()
  await top.getByRole('button', { name: '提交', exact: true }).click()
  await expect(top.getByText('无报告内容')).toBeVisible()
  const { receiverId, copyIds } = server.state.workReports.at(-1)!
  expect(copyIds).toEqual([receiverId])
  expect(server.sent('workreport/getyearmonet')).toHaveLength(0)
})

test('a lost connection keeps a photo waiting, and it goes up once that is back', async ({ page, context, server, signIn, top }) => {
  await signIn(accounts.foreman, FORM)
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  await context.setOffline(true)
  await choosePhotos(top.locator('.card', { hasText: '完成情况' }), ['stock-taking'])
  await expect(top.getByRole('button', { name: '点击重试' })).toBeVisible()
  await top.getByPlaceholder('请输入完成情况').fill('八成')
  await context.setOffline(false)
  await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
  expect(server.sent('worklog/pictureaddpost')).toHaveLength(1)
  await page.reload()
  await expect(top.getByPlaceholder('请输入完成情况')).toHaveValue('八成')
})

test('a journal that was begun without a network fills itself in once that is back', async ({
  page, context, server, signIn, top,
}) => {
  for (const path of ['v5/worklog/project-options', 'worklog/getweather']) server.fail(path, { isLost: 'answer' })
  await signIn(accounts.foreman, FORM)
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await expect(page.getByText('定位或天气信息获取失败')).toBeVisible()
  await context.setOffline(true)
  await context.setOffline(false)
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  await expect(row(top, '工程名称')).toContainText('云栖苑')
  await expect(top.getByText('多云 8℃')).toBeVisible()
})

test('a photo that is up asks for its people once its writer has finished the next text', async ({ page, server, signIn, top }) => {
  await signIn(accounts.foreman, FORM)
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  let arrive = () => {}
  server.fail('worklog/pictureaddpost', { delay: new Promise<void>(resolve => { arrive = resolve }) })
  await choosePhotos(top.locator('.card', { hasText: '工作内容' }), ['stock-taking'])
  await top.getByPlaceholder('请输入完成情况').click()
  arrive()
  await expect(top.getByText('点击设置统计照片与人数')).toBeVisible()
  await page.keyboard.type('八成，明日完成', { delay: 100 })
  await expect(top.getByPlaceholder('请输入完成情况')).toHaveValue('八成，明日完成')
  await top.getByText('日期:').click()
  await page.getByRole('button', { name: '否' }).click()
})

test('a journal that never arrived goes out again, though an earlier one of the day says the same', async ({
  context, server, signIn, top,
}) => {
  const earlier = server.state.journals.filter(({ type }) => type === 3).at(-1)!
  earlier.writtenAt = server.state.now().format('YYYY-MM-DD HH:mm:ss')
  const before = server.state.journals.length
  await signIn(accounts.foreman, FORM)
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  // What is wrong in another kind is none of its business.
  await top.getByRole('button', { name: '班前教育' }).click()
  await fillIn(top, { 请输入人数: '1,2' })
  await top.getByRole('button', { name: '进度上报' }).click()
  await fillIn(top, { 请输入进度详细说明: earlier.texts.progress_description! })
  await choosePhotos(top, ['safety-month'])
  await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
  await context.setOffline(true)
  await top.getByRole('button', { name: '提交', exact: true }).click()
  await expect(top.page().getByText('请检查您的网络状况')).toBeVisible()
  await context.setOffline(false)
  await top.getByRole('button', { name: '提交', exact: true }).click()
  await expect.poll(() => server.state.journals.length).toBe(before + 1)
})

test('on a phone a year behind, a journal whose answer was lost is filed once, also when it is corrected or opened again', async ({
  page, server, signIn, top,
}) => {
  await page.clock.install({ time: '2025-12-16T10:00:00+08:00' })
  const before = server.state.journals.length
  const text = top.getByPlaceholder('请输入进度详细说明')
  const submit = () => top.getByRole('button', { name: '提交', exact: true }).click()
  const lose = async (isLost: true | 'answer' = 'answer') => {
    await signIn(accounts.foreman, FORM)
    await top.getByRole('button', { name: '进度上报' }).click()
    await text.fill('二层完成')
    await choosePhotos(top, ['safety-month'])
    await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
    server.fail('worklog/logaddpost', { isLost }, Infinity)
    await submit()
    await expect(page.getByText('请检查您的网络状况')).toBeVisible()
    server.fail('worklog/logaddpost', {}, 0)
  }
  await signIn(accounts.foreman, FORM)
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  await lose()
  await text.fill('二层完成八成')
  await submit()
  await page.getByText('修改上次提交的').click()
  await expect(page).toHaveURL(/viewlog/)
  expect(server.state.journals.slice(before)).toMatchObject([{ texts: { progress_description: '二层完成八成' } }])

  await signIn(accounts.foreman, FORM)
  await fillIn(top, { 请输入存在问题: '积水' })
  await lose()
  await page.reload()
  // What has been filed is gone, the other kind isn't.
  await top.getByRole('button', { name: '进度上报' }).click()
  await expect(text).toHaveValue('')
  await expect(top.getByRole('button', { name: '日常巡检 未提交' })).toBeVisible()
  expect(server.state.journals).toHaveLength(before + 2)

  await lose(true)
  // The weather of another day is no change of the user's.
  await page.clock.fastForward('24:00:00')
  await page.reload()
  await expect(page.getByText('上次的日志没有提交成功')).toBeVisible()
  await expect(text).toHaveValue('二层完成')
})

test('what is written stays with its project, and with the other kind that tells of the same work', async ({
  page, server, signIn, top,
}) => {
  const [, other] = server.state.projects
  const work = top.getByPlaceholder('请输入工作内容').filter({ visible: true })
  await signIn(accounts.manager, FORM)
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  await pick(top, '工程名称', '澄垣建设')
  await top.getByRole('button', { name: '班前教育' }).click()
  await fillIn(top, { '识别结果可编辑，也可手填后提交': '系好安全带' })
  await work.fill('二层梁板钢筋绑扎')
  await page.waitForTimeout(600)

  // Looking at a part of a building changes nothing of it.
  await signIn(accounts.manager, `${FORM}?building_id=1&floor_construction_id=2&project_id=${other!.id}&project_name=${other!.name}`)
  await expect(row(top, '工程名称')).toContainText(other!.name)
  await expect(work).toHaveValue('')
  await page.waitForTimeout(600)
  await signIn(accounts.manager, FORM)
  await expect(row(top, '工程名称')).toContainText('澄垣建设')

  await choosePhotos(top.locator('.card', { hasText: '工作内容' }), ['stock-taking'])
  await top.getByRole('button', { name: '是', exact: true }).click()
  await top.getByPlaceholder('请输入人数').last().fill('5')
  await top.getByRole('button', { name: '确定' }).click()
  await expect(work).toHaveValue('二层梁板钢筋绑扎\n人员统计：共5人')
  await top.getByRole('button', { name: '提交', exact: true }).click()
  await expect(page.getByText('班前教育还未提交')).toBeVisible()
  await expect(work).toHaveValue('二层梁板钢筋绑扎')
})

test('whoever comes back hours later is found anew, and confirms the area by a tap', async ({ page, context, signIn, top }) => {
  await page.clock.install({ time: '2026-12-16T10:00:00+08:00' })
  await signIn(accounts.foreman, FORM)
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  await expect(top.getByText('多云 8℃')).toBeVisible()
  await context.setGeolocation({ latitude: 31.5, longitude: 121.5 })
  const located = page.waitForRequest(/regeo.*location=121\.5/)
  await page.clock.fastForward('03:00:00')
  await throughBackground(page)
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  await expect(row(top, '施工区域')).toContainText('A地块1#楼')
  await located
})

test('a form that stays open overnight keeps its text, and takes the weather of the new day', async ({ page, server, signIn, top }) => {
  await page.clock.install({ time: '2026-12-16T10:00:00+08:00' })
  await signIn(accounts.foreman, FORM)
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  await fillIn(top, { 请输入工作内容: '绑扎未完' })
  await expect(top.getByText('多云 8℃')).toBeVisible()
  const data = { day_weather: '大雪', day: { min: '-3', max: '-3' } }
  server.fail('worklog/getweather', { body: { status: 1000, data } })
  await page.clock.fastForward('24:00:00')
  await throughBackground(page)
  await expect(top.getByText('大雪 -3℃')).toBeVisible()
  await expect(top.getByText('日期:2026/12/17')).toBeVisible()
  await expect(top.getByPlaceholder('请输入工作内容')).toHaveValue('绑扎未完')

  // It may be sent as soon as the app has been started anew.
  let tell!: () => void
  server.fail('worklog/getweather', { delay: new Promise<void>(resolve => { tell = resolve }) })
  await page.clock.runFor(1000)
  await page.reload()
  await expect(top.getByText('大雪 -3℃')).toBeVisible()
  tell()
  await expect(top.getByText('多云 8℃')).toBeVisible()
})

test('what was sent last comes back as it was, into a journal that stays with its own project', async ({
  page, server, signIn, top,
}) => {
  const [home, other] = server.state.projects
  await signIn(accounts.foreman, `${FORM}?building_id=1&project_id=${other!.id}&project_name=3号工作井`)
  const last = { logType: 1, ProjID: home!.id, team_node_id: 1, talk_content: '上次的讲话' }
  await page.evaluate(last => { localStorage.setItem('tandrel.journal_last_submit', JSON.stringify(last)) }, last)
  await page.reload()
  await top.getByRole('button', { name: '班前教育' }).click()
  let hear = () => {}
  server.fail('worklog/speechtotext', { delay: new Promise<void>(resolve => { hear = resolve }) })
  await top.getByRole('button', { name: '点击录音' }).click()
  await expect(top.getByText('录音中 00:01')).toBeVisible()
  await top.getByRole('button', { name: '停止' }).click()
  await expect(top.getByText('音频识别中…')).toBeVisible()

  await top.getByRole('button', { name: '恢复上次提交内容' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(top.getByPlaceholder('识别结果可编辑')).toHaveValue('上次的讲话')
  hear()
  await page.waitForTimeout(600)
  await expect(top.getByPlaceholder('识别结果可编辑')).toHaveValue('上次的讲话')
  await expect(row(top, '工程名称')).toContainText('3号工作井')
})

test('the list of journals holds what was just written, and in the morning what is new', async ({ page, server, signIn, top }) => {
  await page.clock.install({ time: '2026-12-16T10:00:00+08:00' })
  await signIn(accounts.foreman, '/pages/journal/stafflog')
  await top.getByText('仅显示未读日志').click()
  await signIn(accounts.foreman, FORM)
  await top.getByRole('option', { name: 'A地块2#楼' }).click()
  await top.getByRole('button', { name: '进度上报' }).click()
  await fillIn(top, { 请输入进度详细说明: '三层完成' })
  await choosePhotos(top, ['quick-entry'])
  await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
  await top.getByRole('button', { name: '提交', exact: true }).click()
  await expect(top.getByText('三层完成')).toBeVisible()

  await page.clock.fastForward('24:00:00')
  await throughBackground(page)
  await expect.poll(() => server.sent('v5/worklog-view/list').at(-1)!.params.end).toBe('2026-12-17')
})

test('a photo that is not up yet outlasts the journal of another kind', async ({ page, server, signIn, top }) => {
  await signIn(accounts.foreman, FORM)
  await top.getByRole('option', { name: 'A地块2#楼' }).click()
  const kind = (name: string) => top.getByRole('button', { name }).click()
  await kind('今日验收')
  server.fail('worklog/pictureaddpost', '上传服务繁忙')
  await choosePhotos(top, ['stock-taking'])
  await expect(top.getByText('点击重试')).toBeVisible()
  await kind('进度上报')
  await fillIn(top, { 请输入进度详细说明: '二层完成' })
  await choosePhotos(top, ['quick-entry'])
  await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
  await top.getByRole('button', { name: '提交', exact: true }).click()
  await expect(page.getByText('今日验收还未提交')).toBeVisible()

  await signIn(accounts.foreman, FORM)
  await kind('今日验收')
  await expect(top.getByRole('button', { name: '点击输入说明' })).toBeVisible()
  expect(server.sent('worklog/pictureaddpost')).toHaveLength(3)
})

test('a manager reads what is unread, exports it with its photos, and sees what the day brought', async ({
  page, server, signIn, top,
}) => {
  await signIn(accounts.manager, '/pages/journal/viewlog')
  await top.getByRole('button', { name: '员工日志' }).click()
  await expect(top.getByRole('heading', { name: '员工日志' })).toBeVisible()
  await top.getByText('仅显示未读日志').click()
  const talk = top.locator('.card', { hasText: '二层顶板混凝土浇筑' })
  await expect(talk.getByLabel('未读')).toBeVisible()
  await talk.click()
  await expect(top.getByText('泵管周围不站人')).toBeVisible()
  await expect(top.getByText('14人')).toBeVisible()
  await top.getByRole('button', { name: '班前讲话录音' }).click()
  await expect(top.getByText('播放中')).toBeVisible()
  await top.getByRole('button', { name: '全选' }).click()
  await top.getByLabel('选择第2项').click()
  server.fail('v5/worklog-view/export', '今天系统维护')
  await top.getByRole('button', { name: '导出' }).click()
  await expect(page.getByText('今天系统维护')).toBeVisible()
  await top.getByRole('button', { name: '导出' }).click()
  await expect(page.getByText('文件已保存')).toBeVisible()
  const { files, id } = server.state.journals.at(-1)!
  expect(server.sent('v5/worklog-view/export').at(-1)!.params).toMatchObject({
    id: `${id}`, pre_shift_pic: `${files.pre_shift_pic![0]!.fileId}`, progress_pic: '',
  })
  await page.goBack()
  await expect(top.locator('.card', { hasText: '二层梁板钢筋完成' })).toBeVisible()
  await expect(talk).toHaveCount(0)

  await signIn(accounts.manager)
  await top.getByText('今日要点').click()
  await top.getByText('项目简报').first().click()
  await expect(top.getByText('二层梁板钢筋完成')).toBeVisible()
  await expect(top.getByText('来源：进度上报 黄国平')).toBeVisible()
  await page.goBack()
  await top.getByRole('button', { name: '班前教育' }).click()
  await expect(top.getByRole('heading', { name: '班前教育' }).first()).toBeVisible()
  // The filter is still what it was on the other list.
  await top.getByRole('checkbox', { name: '仅显示未读日志', checked: true }).click()
  await expect(top.getByText('施工班组').first()).toBeVisible()
})

test('an author finds earlier journals by month, and changes those of today', async ({ page, server, signIn, top }) => {
  await signIn(accounts.manager, '/pages/journal/allList')
  await top.getByText('2025年', { exact: true }).click()
  await top.getByText('2025年11月').click()
  await top.getByText('同意进入下道工序').click()
  await expect(top.getByText('验收记录')).toBeVisible()

  await signIn(accounts.foreman, '/pages/journal/allList')
  await top.getByText('二层顶板混凝土浇筑').click()
  await top.getByRole('button', { name: '编辑' }).click()
  await top.getByRole('option', { name: 'A地块1#楼' }).click()
  await fillIn(top, { 请输入工作内容: '三层顶板混凝土浇筑' })
  await top.getByRole('button', { name: '提交', exact: true }).click()
  await expect(top.getByText('三层顶板混凝土浇筑')).toBeVisible()
  await page.goBack()
  await expect(top.getByText('三层顶板混凝土浇筑')).toBeVisible()
  expect(server.state.journals.at(-1)!.texts.Content).toBe('三层顶板混凝土浇筑')
})
