import { expect, it } from 'vitest'
import { m } from '@/common/m'
import { rowOfTrail, toTrailRows, type TrailStep } from './tryTrail'

const copies = [{ name: '王芳', position: '会计' }]
const steps: TrailStep[] = [
  { is_ask: 1, u_name: '李大山', node_time: m('2025-03-12 07:42').unix() },
  { u_name: '周敏', status: 1, node_time: 0, is_send: 1, send_list: copies, reason: '同意' },
  { u_name: '陈志远', status: 3, is_send: 1, send_list: [], is_resign: 1, share_name: '人事审批' },
  { is_end: 1, is_send: 1, send_list: copies },
]

it('shows who has asked, who has decided and who got copies, but no end', () => {
  expect(toTrailRows(steps).map(({ mark, time }) => [mark, time])).toEqual([
    [0, '2025-03-12 07:42'], [1, ''], [2, undefined], [1, ''],
  ])
  expect(toTrailRows(null)).toEqual([])

  const rows = toTrailRows(steps).map(rowOfTrail)
  expect(rows.map(({ title, status }) => [title, status?.text])).toEqual([
    ['申请人', undefined], ['审批人', '已同意'], ['抄送人', undefined], ['审批人(人事审批)', ''],
  ])
  expect(rows[1]!.remark).toBe('审批意见：同意')
  expect(rows[3]!.people).toEqual([{ name: '陈志远', position: undefined, hasLeft: true }])
})
