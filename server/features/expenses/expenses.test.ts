// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
import { expense } from './expenses'

test('an older claim goes from its first approver to the one whom they name in finance', async () => {
  const standIn = createStandIn()
  const { state } = standIn
  const manager = standIn.as(accounts.manager.phone)
  const claim = expense.all(state).find(({ isOlder, steps }) => isOlder && steps.length === 1 && !steps[0]!.decision)!
  const { approverId } = claim.steps[0]!
  const agree = (more: object) => manager.post('v3/app/expense/modifyExamine', { id: claim.id, type: 0, status: 1, remark: '', ...more })
  const counts = async () => (await manager.post('v5/approval/count')).data as Record<string, number>
  const before = await counts()

  const xfileid = state.files[0]!.id
  expect(await agree({ approval_user: [{ id: approverId }] })).toMatchObject({ message: '请先签名' })
  expect(await agree({ xfileid })).toMatchObject({ message: '请选择审批人' })
  expect(await agree({ xfileid, approval_user: [{ id: approverId }] })).toMatchObject({ status: 1000 })
  expect(await counts()).toMatchObject({
    approval_count: before.approval_count! - 1, accountant_count: before.accountant_count! + 1, count: before.count,
  })
  expect(await agree({ xfileid })).toMatchObject({ status: 1000 })
  expect(await agree({ xfileid })).toMatchObject({ message: '该申请不由您审批或已审批完毕' })
})
