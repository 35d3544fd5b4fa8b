import { accounts, expect, test } from './app'
import { tap } from './forms'

const { administrator, buyer, guest, manager, worker } = accounts

for (const emptyList of ['null', 'text'] as const) {
  test(`pages bear a server that writes numbers as texts and empty lists as ${emptyList}, and has deleted a colleague`, async ({
    server, signIn, top,
  }) => {
    server.speak('numbers', emptyList, 'dates', 'names')
    server.state.signInReports.length = 0

    // No transfer waits, though the server says "0".
    await signIn(worker)
    await expect(top.getByRole('button', { name: '签到 上班打卡' })).toBeVisible()

    for (const [account, route, text] of [
      [manager, '/pages/wages/wagesB', buyer.name],
      [manager, '/pages/wages/wagesBfile', buyer.name],
      [manager, '/pages/user/teamSign/attendance', '按月统计'],
      [manager, '/pages/user/teamSign/reportList', '暂无举报信息'],
      [manager, '/pages/user/entrymanage/entrySafetyManagement', '配置考试方案'],
      [administrator, '/pages/search/allSearch', '木工班'],
    ] as const) {
      await signIn(account, route)
      await expect(top.getByText(text).first()).toBeVisible()
      await expect(top.getByText('加载失败')).toBeHidden()
    }
    await top.getByText('木工班').first().click()
    await expect(top.getByText(guest.name)).toBeVisible()

    await signIn(administrator, '/pages/person/legal/legal')
    await tap(top, '添加法人')
    await expect(top.getByRole('treeitem', { name: manager.name }).first()).toBeVisible()
  })
}
