import { expect, it, vi } from 'vitest'
import { readSteps } from './people'

const steps = [
  { is_ask: 1, u_name: '李大山', status: 0 },
  { u_name: '周敏', share_name: '部门审批', status: 1 },
  { u_name: '陈志远', share_name: '人事审批', status: 2, reason: '月底再走', is_send: 1 },
  { is_send: 1 },
  { is_end: 1, share_name: '流程结束' },
]
vi.mock('@/common/api', () => ({ api: { orgTryRecordApproval: async () => ({ data: { list: steps } }) } }))

it('tells everybody who has decided about somebody, also where others got copies', async () => {
  const rows = await readSteps({ id: 1, try_recordid: 5 })
  expect(rows.map(({ title, people, status, remark }) => [title, people[0]?.name, status?.text, remark])).toEqual([
    ['申请人提交', '李大山', undefined, undefined],
    ['部门审批', '周敏', '已通过', undefined],
    ['人事审批', '陈志远', '已拒绝', '意见：月底再走'],
  ])
})
