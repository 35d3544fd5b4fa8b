/*
 * Checks how an approval status becomes a text and the right to edit, and what is remembered of a
 * registration after the server's answer.
 */
import { expect, it } from 'vitest'
import { createdEntry } from './contract'
import { approvalStatusText, canEdit } from './entryRecord'

it.each([
  [{ approval_status: 1, approval_started: '0' }, '待考试', false],
  [{ approval_status: '1', approval_started: 1 }, '审批中', false],
  [{ approval_status: 2 }, '审批拒绝', true],
  [{ approval_status: 3 }, '审批通过', false],
  [{ approval_status: 0 }, undefined, false],
  [{}, undefined, false],
])('tells where the approval stands: %o', (entry, text, mayEdit) => {
  expect(approvalStatusText(entry)?.text).toBe(text)
  expect(canEdit(entry)).toBe(mayEdit)
})

// The answer's own `entry_id` 12 goes before the sent id 9; an empty answer leaves both ids at 9.
it.each([
  ['names only its entry', { entry_id: '12', next_step: 'exam' }, { id: 12, entry_id: 12, company_id: 3, next_step: 'exam' }],
  ['names nothing', {}, { id: 9, entry_id: 9, company_id: 3 }],
])('remembers what was sent when the answer %s', (_, answer, created) => {
  expect(createdEntry(answer, { id: 9, company_id: 3, name: '张三' })).toMatchObject(created)
})
