import { expect, it, vi } from 'vitest'
import { isMaterialManager, trailRows } from './requests'
import { captionedFields } from './vouchers'

const user = vi.hoisted(() => ({ ID: 7, TypeID: '' as number | string }))
vi.mock('@/features/account/userRecord', () => ({ storedUser: () => user }))

it.each([['1', true], [14, true], ['14', true], [2, false], [13, false], ['', false]])('with the role %j: %s', (role, isManager) => {
  user.TypeID = role
  expect(isMaterialManager()).toBe(isManager)
})

it('names whoever has asked, and says what each approver has decided', () => {
  const node = { username: '周敏', position: '项目经理' }
  const rows = trailRows([{ ...node, userid: '7' }, { ...node, status: '0' }, { ...node, status: 1 }, { ...node, status: 5 }])
  expect(rows.map(({ title, status }) => `${title}${status?.text ?? ''}`))
    .toEqual(['我（申请人）', '周敏（项目经理）待审批', '周敏（项目经理）已同意', '周敏（项目经理）已拒绝'])
})

it('sends each photo with its own caption, and none for one that failed', () => {
  const photos = [{ url: 'a', id: 3 }, { url: 'b', remark: '没传上' }, { url: 'c', id: 5, remark: '车牌' }]
  expect(captionedFields({ remark: '', photos })).toMatchObject({ xfileid: [3, 5], contents: ['', '车牌'] })
})
