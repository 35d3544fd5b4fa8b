import { expect, it, vi } from 'vitest'
import { openPage } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { pageOf } from './messagePages'
import { isReminder, type Message } from './messages'

vi.mock('@/kit/pages', async original => ({ ...await original<object>(), openPage: vi.fn() }))

const message = (more: object): Message =>
  ({ id: 3, type: 1, title: '', content: '', addtime: '', status: 0, send_id: 7, service_id: 8, try_recordid: 9, ...more })
const names = { ID: 8, isApplyUser: false, try_recordid: 9, message_id: 3 }

it.each<[string, object, string?, object?]>([
  ['a notice to decide about', { type: '0' }, '/pages/notice/detail/detail', { id: 7, examine: 1 }],
  ['one that is decided', { type: 0, status: 2 }, '/pages/notice/detail/detail', { id: 7 }],
  ['leave of a flow', { type: 4, is_new: '1' }, '/pages/user/approval/leaveArvDetailv2', { params: names }],
  ['older leave', { type: 4, is_new: 0 }, '/pages/user/approval/leaveArvDetail', { id: 7 }],
  ['an own expense', { type: 29, is_new: 1 }, '/pages/user/approval/costArvDetailv2',
    { params: { id: 8, isApplyUser: true, try_recordid: 9, message_id: 3 } }],
  ['a stage of an older expense', { type: 26, remark: '2' }, '/pages/user/approval/costArvDetail', { id: 7, costType: 1, dType: '2' }],
  ['a cancellation', { type: 41, is_new: 1 }, '/pages/user/cancelLeave/cancelLeave', { id: 7, project_id: 5 }],
  ['what became of one', { type: 47, is_new: 1, dayoff_id: 6 }, '/pages/user/leave/leaveCirculationv2', { id: 6 }],
  ['the same without a flow', { type: 47 }],
  ['somebody who comes to the site', { type: 61 }, '/pages/user/approval/laborEntryArv', { entry: { id: 7 } }],
  ['a resignation that is decided', { type: 50 }],
])('leads from its message to %s', (_, more, ...target) => {
  storage.set('info', { project_id: 5 })
  vi.mocked(openPage).mockClear()
  pageOf(message(more))?.(message(more))
  expect(vi.mocked(openPage).mock.calls).toEqual(target.length ? [target] : [])
})

it('keeps reminders of what waits, but no copies and nothing that is done', () => {
  const types = [{ type: '4' }, { type: 4, title: '审批抄送通知' }, { type: 4, status: 1 }, { type: 5 }]
  expect(types.map(more => isReminder(message(more)))).toEqual([true, false, false, false])
})
