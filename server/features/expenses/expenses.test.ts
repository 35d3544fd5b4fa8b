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

test('a claim takes the way of its amount, whichever its form names', async () => {
  const standIn = createStandIn()
  const worker = standIn.as(accounts.worker.phone)
  const { data: user } = await worker.get<Record<string, number>>('user/getinfo')
  const { category, project_id, org_identities_id: identities_id, org_self_person_id: person_id } = user
  const place = { category, project_id, identities_id, person_id }
  const wayFor = async (sum_type: number) =>
    (await worker.post<{ try_flowid: number; list: object[] }>('v5/org-try-flow/approver', { ...place, type: 9, sum_type })).data
  const [small, large] = [await wayFor(100), await wayFor(100000)]
  expect(large.list.length).toBeGreaterThan(small.list.length)

  const facts = { type: 302, invoice_id: 321, signature_xfileid: standIn.state.files[0]!.id, detailed: [{ name: '木方', total: '100000' }] }
  const claim = ({ try_flowid, list: approval }: typeof small) =>
    worker.post('v5/expense/add', { ...place, ...facts, try_flowid, approval })
  expect(await claim(small)).toMatchObject({ message: '审批流程已变更，请重新申请' })
  expect(await claim(large)).toMatchObject({ status: 1000 })
})
