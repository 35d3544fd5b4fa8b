import { accounts, expect, test } from './app'
import { drawSignature } from './entry'
import { choosePhotos, fillIn, pick, press, row, tap } from './forms'

const { administrator, manager, worker } = accounts

test('a labour contract is signed, agreed to and stamped', async ({ page, server, signIn, top }) => {
  const contract = server.state.labourContracts.at(-1)!
  await signIn(worker, '/pages/agreement/agreement')
  await top.getByText('劳动合同（续签）').first().click()
  await tap(top, '签字')
  await drawSignature(page, top)
  server.fail(`v2/covenant/mySignature/${contract.id}`, { isLost: 'answer' })
  await tap(top, '提交')
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await tap(top, '提交')
  await expect(top.locator('.card').first()).toContainText('审批中')

  await signIn(manager, '/pages/notice/index/index?isMessage=1')
  await top.getByText('合同待审核').click()
  await tap(top, '同意')
  await drawSignature(page, top)
  server.fail(`v2/covenant/leaderAuditContract/${contract.id}`, { isLost: 'answer' })
  await tap(top, '提交')
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await tap(top, '提交')
  await expect(top.getByText('已同意')).toBeVisible()
  await expect(top.getByRole('button', { name: '同意' })).toBeHidden()

  await signIn(administrator, '/pages/notice/index/index?isMessage=1')
  await top.getByText('合同待盖章').click()
  await choosePhotos(top, ['stock-taking', 'safety-month'])
  await expect(top.getByRole('button', { name: '查看第2项' })).toBeVisible()
  await tap(top, '上传盖章')
  await page.getByRole('button', { name: '确定', exact: true }).press('Enter')
  await expect(top.getByText('已生效').first()).toBeVisible()
  expect(contract.sealed?.fileIds).toHaveLength(2)

  const opened = page.waitForEvent('download')
  await tap(top, '查看合同')
  await opened
})

test('a contract on paper is put into the archive and found there again', async ({ context, page, signIn, top }) => {
  await signIn(manager, '/pages/contract/contractLIst?type=0')
  await tap(top, '管理合同')
  await tap(top, '新增合同')
  await fillIn(top, { 请输入合同编号: 'CY-1', 请输入签约人: '周大勇' })
  await pick(top, '合同类型', '无固定期限')
  await pick(top, '负责人', manager.name)
  await pick(top, '岗位', '安全员')
  for (const date of ['签约日期', '到期日期']) {
    await row(top, date).click()
    await press(top, '确认')
    await expect(row(top, date)).toContainText('2026-12-16')
    await expect(top.getByRole('button', { name: '确认' })).toHaveCount(0)
  }
  await choosePhotos(top, ['stock-taking'])
  await expect(top.getByRole('button', { name: '查看第1项' })).toBeVisible()
  await tap(top, '确定')
  await expect(page.getByText('添加成功')).toBeVisible()

  await top.getByRole('button', { name: '无固定期限劳动合同' }).click()
  await top.getByText('周大勇').click()
  await tap(top, '编辑')
  await fillIn(top, { 请输入签约人: '周大勇（续）' })
  await tap(top, '确定')
  await expect(top.getByText('周大勇（续）')).toBeVisible()
  await tap(top, '删除')
  await expect(page.getByText('确认要删除周大勇（续）的无固定期限劳动合同吗？')).toBeVisible()
  await context.setOffline(true)
  await page.getByRole('button', { name: '确定', exact: true }).last().press('Enter')
  await expect(page.getByText('请检查您的网络状况').first()).toBeVisible()
  await expect(page.getByText('删除成功')).toBeHidden()
  await context.setOffline(false)
  await tap(top, '删除')
  await page.getByRole('button', { name: '确定', exact: true }).last().press('Enter')
  await expect(page.getByText('删除成功')).toBeVisible()
  await expect(top.getByText('周大勇')).toBeHidden()
})

test('what was agreed with a client is written down, changed and exported', async ({ page, server, signIn, top }) => {
  const last = () => server.state.communications.at(-1)!
  await signIn(manager)
  await top.getByText('商务沟通').click()
  await top.getByText('沟通记录').click()
  await row(top, '楼号').click()
  await expect(page.getByText('请先选择项目名称')).toBeVisible()
  await pick(top, '项目名称', '云栖苑')
  await expect(row(top, '编号').getByRole('textbox')).toHaveValue('013')
  for (const [label, name] of [['楼号', '2#楼'], ['部位', '梁板']] as const) {
    await row(top, label).click()
    await top.getByRole('option', { name }).click()
    await press(top, '确定')
    await expect(row(top, label)).toContainText(name)
  }
  await row(top, '层号').click()
  await top.getByText('添加', { exact: true }).last().click()
  const dialog = page.locator('.van-dialog')
  await dialog.getByRole('textbox').fill('夹层')
  server.fail('v2/app/project/addFloorNumber', { isLost: 'answer' })
  await press(dialog, '确定')
  await expect(dialog).toBeHidden()
  await top.getByRole('option', { name: '夹层' }).click()
  await press(top, '确定')
  await fillIn(top, { 请输入详细做法: '梁底加挂网' })
  await choosePhotos(top, ['stock-taking'])
  await expect(top.getByRole('button', { name: '查看第1项' })).toBeVisible()
  // Somebody else is quicker, and then the answer is lost.
  server.state.communications.push({ ...last(), id: 1, code: '013' })
  await tap(top, '保存')
  await expect(row(top, '编号').getByRole('textbox')).toHaveValue('014')
  server.fail('v2/projectConstruct/store', { isLost: 'answer' })
  await tap(top, '保存')
  await expect(page.getByText('请检查您的网络状况')).toBeVisible()
  await fillIn(top, { 请输入详细做法: '梁底加挂网 & 按实签证' })
  await tap(top, '保存')
  await page.getByText('修改上次提交的').click()
  await expect(top.getByText('编号：014')).toBeVisible()
  await expect(top.getByText('编号：015')).toBeHidden()
  expect(last()).toMatchObject({
    entries: [{ buildings: [{ name: '2#楼' }], floors: [{ name: '夹层' }], content: '梁底加挂网 & 按实签证', photos: [{}] }],
  })

  await top.getByText('编号：014').click()
  await tap(top, '编辑')
  await top.getByText('添加对接记录').click()
  await top.getByPlaceholder('请输入详细做法').last().fill('坡道改线性沟')
  await tap(top, '保存')
  await top.getByText('编号：014').click()
  const changed = server.sent(`v2/projectConstruct/update/${last().id}`).at(-1)
  expect(changed?.params).toMatchObject({ records: [{ xfileid: [{ url: expect.stringMatching(/^\//) }] }, {}] })
  await top.getByText('对接记录2').click()
  const file = page.waitForEvent('download')
  await tap(top, '导出')
  await file
  const [sent] = server.sent(`v2/projectConstruct/downloadExcelFile/${last().id}`)
  expect(sent?.params).toMatchObject({ record_id: String(last().entries[1]!.id) })
})

test('whoever talks business follows how a building grows', async ({ signIn, top }) => {
  await signIn(manager, '/pages/commercial/constructionList')
  await pick(top, '项目名称', '云栖苑')
  await top.getByRole('cell', { name: '已完成' }).first().getByRole('button', { name: '查看' }).click()
  await expect(top.getByRole('heading', { name: '进度日志' })).toBeVisible()
})
