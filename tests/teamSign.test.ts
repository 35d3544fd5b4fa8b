import JSZip from 'jszip'
import { readFile } from 'node:fs/promises'
import { one } from '../server/state'
import { accounts, expect, test, throughBackground, throughNight } from './app'
import { compose } from './fingers'
import { tap } from './forms'

const { manager, worker, guest } = accounts

test('a crew signs in by code, and everybody finds the hours that the leader has settled', async ({ page, server, signIn, top }) => {
  server.state.signIns = server.state.signIns.filter(({ end }) => end)
  server.fail('v5/team-signed/qr-generate', '服务器繁忙')
  await signIn(manager, '/pages/user/teamSign/teamSign')
  await expect(top.getByText('服务器繁忙')).toBeVisible()
  await expect(top.getByText('尚未获取设置')).toHaveCount(2)
  await throughBackground(page)
  await expect(top.getByAltText('考勤码')).toBeVisible()
  await expect(top.getByText('还没有人签到')).toBeVisible()
  server.fail('v5/team-signed/qr-auto-sign', '今天系统维护')
  await top.getByRole('switch', { name: '自动签到' }).click()
  await expect(top.getByRole('switch', { name: '自动签到' })).not.toBeChecked()
  server.fail('v5/team-signed/qr-signature', { isLost: 'answer' })
  await top.getByRole('switch', { name: '需要签名' }).click()
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await expect(top.getByRole('switch', { name: '需要签名' })).toBeChecked()
  await top.getByRole('switch', { name: '需要签名' }).click()
  await expect(page.getByText('已关闭：考勤码无需签名')).toBeVisible()
  // The crew goes on scanning the code while no other is to be had.
  server.fail('v5/team-signed/qr-generate', '今天系统维护')
  await throughBackground(page)
  await expect(top.getByText('今天系统维护')).toBeVisible()
  await expect(top.getByAltText('考勤码')).toBeVisible()

  const code = JSON.parse(server.state.businessCodes.find(({ kind }) => kind === 'rgqd')!.value) as object
  const place = server.state.projects[0]!.position
  for (const { phone } of [worker, guest]) {
    expect(await server.as(phone).post('v5/team-signed/addpost', { ...code, ...place })).toMatchObject({ status: 1000 })
  }
  const [own, other] = server.state.signIns.slice(-2)
  // They have worked for hours: what ends a minute earlier than it was saved is still some work.
  own!.startedAt = other!.startedAt = server.state.ago(3, 'hour')
  await top.getByText('重新定位并刷新').click()
  await page.reload()
  await expect(top.getByText('2人')).toBeVisible()

  await tap(top, '一键下班')
  await expect(page).toHaveURL(/endSelect/)
  await top.getByText(guest.name).click()
  await tap(top, '一键下班(已选1人)')
  await top.getByText('校正工时').click()
  await expect(top.getByText('第 1 段')).toBeVisible()
  await tap(top, '取消')
  server.fail('v5/team-signed/batch-end', { delay: 1500, isLost: 'answer' })
  await top.getByRole('button', { name: '确认并保存工时' }).dblclick()
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await expect(top.getByText('下班人数')).toBeVisible()
  await tap(top, '确认并保存工时')
  await expect(page.getByText('已保存')).toBeVisible()
  await expect(top.getByText('已签到人员 1人')).toBeVisible()
  expect(server.sent('v5/team-signed/batch-end')).toHaveLength(1)
  expect([own!.end, other!.end].filter(Boolean)).toHaveLength(1)
})

test('an end of work whose answer was lost is saved once, takes a correction, and has nothing to do with the next', async ({
  page, server, signIn, top,
}) => {
  const shift = server.state.signIns.find(({ leaderPersonId, end }) => leaderPersonId && !end)!
  const today = server.state.now().format('YYYY-MM-DD')
  shift.startedAt = `${today} 07:00:00`
  const sent = () => server.sent('v5/team-signed/batch-end').length
  for (const isCorrected of [false, true]) {
    const current = server.state.add(server.state.signIns, { ...shift, end: undefined })
    server.state.signIns = [current]
    await signIn(manager, `/pages/user/teamSign/endConfirm?signed_ids=${current.id}`)
    const before = sent()
    server.fail('v5/team-signed/batch-end', { isLost: 'answer' })
    await tap(top, '确认并保存工时')
    await expect(page.getByText('请检查您的网络状况')).toBeVisible()
    if (isCorrected) {
      await tap(top, '校正工时')
      await top.locator('.van-field', { hasText: '签退时间' }).getByRole('button').click()
      for (const [wheel, value] of [[3, '09'], [4, '30']] as const) {
        await top.locator('.van-picker-column').nth(wheel).getByText(value, { exact: false }).first().click()
      }
      await top.getByText('确认', { exact: true }).click()
      await tap(top, '确定')
      await expect(top.getByText('→ 下班 09:30')).toBeVisible()
    }
    await tap(top, '确认并保存工时')
    await expect(page.getByText('已保存')).toBeVisible()
    expect(sent()).toBe(before + 1)
    expect(current.end!.at).toMatch(isCorrected ? / 09:30:00$/ : / 10:/)
  }
})

test('an end of work that never arrived still holds for somebody who has signed out meanwhile', async ({ page, server, signIn, top }) => {
  const shift = server.state.signIns.find(({ leaderPersonId, end }) => leaderPersonId && !end)!
  const today = server.state.now().format('YYYY-MM-DD')
  shift.startedAt = `${today} 07:00:00`
  server.state.signIns = [shift]
  await signIn(manager, `/pages/user/teamSign/endConfirm?signed_ids=${shift.id}`)
  await tap(top, '校正工时')
  await top.locator('.van-field', { hasText: '签退时间' }).getByRole('button').click()
  for (const [wheel, value] of [[3, '08'], [4, '30']] as const) {
    await top.locator('.van-picker-column').nth(wheel).getByText(value, { exact: false }).first().click()
  }
  await top.getByText('确认', { exact: true }).click()
  await tap(top, '确定')
  server.fail('v5/team-signed/batch-end', { isLost: true }, Infinity)
  await tap(top, '确认并保存工时')
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  shift.end = { at: `${today} 10:00:00`, from: server.state.projects[0]!.position, isTransfer: false, isOutOfRange: false }
  await tap(top, '确认并保存工时')
  await expect(page.getByText('已保存')).toBeVisible()
  expect(shift.end.at).toBe(`${today} 08:30:00`)
})

test('a night shift gives the same hours in lists, sheets and files', async ({ page, server, signIn, top }) => {
  const [day, nextDay] = [1, 0].map(daysAgo => server.state.now().subtract(daysAgo, 'day').format('YYYY-MM-DD'))
  const leader = server.state.signIns.find(({ leaderPersonId }) => leaderPersonId)!.leaderPersonId!
  const person = server.state.signIns.find(({ personId, leaderPersonId }) => leaderPersonId === leader && personId)!.personId
  server.state.signIns = []
  const [project] = server.state.projects
  const place = { projectId: one(server.state.persons, person).projectId, startedFrom: project!.position, workRemark: '' }
  server.state.add(server.state.signIns, { personId: person, leaderPersonId: leader, startedAt: `${day} 20:00:00`, ...place })
  const shift = server.state.signIns[0]!
  shift.end = { at: `${nextDay} 05:30:00`, from: place.startedFrom, isTransfer: false, isOutOfRange: false }

  await signIn(manager, '/pages/user/teamSign/attendance')
  await top.getByText('按月统计').click()
  await top.getByText('按日统计').click()
  await top.getByLabel(day!).click()
  await expect(top.getByText('折合工日:0.95')).toBeVisible()
  await tap(top, '校正工时')
  await expect(top.getByRole('switch', { name: '次日签退' })).toBeChecked()
  await tap(top, '保存')
  await expect(page.getByText('工时没有变化')).toBeVisible()
  await top.getByRole('switch', { name: '次日签退' }).click()
  await expect(top.getByText('签退时间必须晚于签到时间')).toBeVisible()
  await top.locator('.van-field', { hasText: '签退时间' }).getByRole('button').click()
  await top.locator('.van-picker-column').first().getByText('04').click()
  await top.getByText('确认', { exact: true }).click()
  await expect(top.getByRole('switch', { name: '次日签退' })).toBeChecked()
  await tap(top.locator('footer'), '取消')

  // A tap ends a name that the keyboard still goes on with, and means whom one saw.
  await top.getByPlaceholder('搜索姓名').tap()
  await compose(page, worker.name)
  await top.locator('.worker', { hasText: '折合工日:0.95' }).getByRole('button', { name: '详情' }).click()
  await expect(top.getByRole('row', { name: '20:00 扫码 05:30 次日 9.5小时' })).toContainText('0.95')
  await tap(top, '校正')
  await tap(top, '保存')
  await expect(page.getByText('请填写校正原因')).toBeVisible()
  await top.getByPlaceholder('必填，留痕可追溯').fill('漏记半小时')
  await tap(top, '保存')
  await expect(page.getByText('校正成功，当日折合 0.95 工日')).toBeVisible()
  await tap(top, '导出')
  const file = page.waitForEvent('download')
  await page.getByText('项目考勤模板').click()
  const sheet = await JSZip.loadAsync(await readFile(await (await file).path()))
  expect(await sheet.file('xl/worksheets/sheet1.xml')!.async('string')).toContain('<v>0.95</v>')

  await signIn(guest, '/pages/user/teamSign/myWorkTime')
  await expect(top.getByText('20:00 - 05:30 次日')).toBeVisible()
  await expect(top.getByText('0.95 工日').last()).toBeVisible()
})

test('whoever forgot to sign out yesterday is paid for a shift, and not for the night', async ({ page, server, signIn, top }) => {
  const shift = server.state.signIns.find(({ leaderPersonId, end }) => leaderPersonId && !end)!
  server.state.signIns = [shift]
  const yesterday = server.state.now().subtract(1, 'day').format('YYYY-MM-DD')
  shift.startedAt = `${yesterday} 07:00:00`
  await signIn(manager, '/pages/user/teamSign/teamSign')
  await expect(top.getByText('昨天 07:00')).toBeVisible()
  await tap(top, '一键下班')
  await tap(top, '一键下班(已选1人)')
  await expect(top.getByText('签到 昨天 07:00 → 下班 10:')).toBeVisible()
  await tap(top, '确认并保存工时')
  await expect(page.getByText('的工时超过16小时，可能忘了签退')).toBeVisible()
  await page.getByRole('button', { name: '取消' }).click()
  await tap(top, '校正工时')
  await expect(top.getByRole('button', { name: '昨天 07:00' })).toBeVisible()
  await top.locator('.van-field', { hasText: '签退时间' }).getByRole('button').click()
  for (const [wheel, value] of [[2, '15'], [3, '17'], [4, '30']] as const) {
    await top.locator('.van-picker-column').nth(wheel).getByText(value, { exact: false }).first().click()
  }
  await top.getByText('确认', { exact: true }).click()
  await tap(top, '确定')
  await expect(top.getByText('→ 下班 昨天 17:30')).toBeVisible()
  await page.waitForTimeout(600)
  await page.reload()
  await expect(top.getByText('→ 下班 昨天 17:30')).toBeVisible()
  await tap(top, '确认并保存工时')
  await expect(page.getByText('已保存')).toBeVisible()
  expect(shift.end!.at).toBe(`${yesterday} 17:30:00`)
})

test('the attendance of today is that of the new day when the app comes back in the morning', async ({ page, signIn, top }) => {
  await signIn(manager, '/pages/user/teamSign/attendance')
  await expect(top.getByLabel('2026-12-16')).toHaveAttribute('aria-pressed', 'true')
  await throughNight(page)
  await expect(top.getByLabel('2026-12-17')).toHaveAttribute('aria-pressed', 'true')
})

test('a department chosen on the site hides nobody from the company', async ({ server, signIn, top }) => {
  await signIn(manager, '/pages/user/teamSign/attendance')
  await top.getByRole('button', { name: '筛选' }).click()
  await top.getByText('木工班').click()
  await expect(top.getByRole('button', { name: '木工班' })).toBeVisible()

  const { users, identities, persons } = server.state
  const { id, personId } = users.find(({ phone }) => phone === manager.phone)!
  const office = persons.find(person => person.id !== personId && one(identities, person.identityId).userId === id)!
  const choice = { id: office.identityId, project_id: office.projectId, person_id: office.id }
  await server.as(manager.phone).post('v2/app/user/upUserIdentitiesDefaultId', choice)
  await signIn(manager, '/pages/user/teamSign/attendance')
  await expect(top.locator('.worker').first()).toBeVisible()
})

test('a worker reports wrong hours, and the manager reads who it was only when they want to', async ({ page, server, signIn, top }) => {
  await signIn(worker, '/pages/user/teamSign/report')
  await tap(top, '提交举报')
  await expect(page.getByText('请填写举报说明')).toBeVisible()
  await top.getByRole('textbox').fill('昨天干到九点只记了一个工')
  await top.getByRole('button', { name: '提交举报' }).dblclick()
  await expect(page.getByText('举报已提交')).toBeVisible()
  expect(server.sent('v5/team-signed/report')).toHaveLength(1)
  await signIn(manager, '/pages/user/teamSign/reportList')
  await top.getByText('昨天干到九点只记了一个工').click()
  // The list hides the names too, and offers the same.
  await expect(top.getByRole('heading', { name: '举报详情' })).toBeVisible()
  await expect(top.getByText(worker.name)).toBeHidden()
  await tap(top, '显示举报人')
  await expect(top.getByText(worker.name)).toBeVisible()
})
