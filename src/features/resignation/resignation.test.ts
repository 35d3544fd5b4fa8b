/*
 * Runs `isResignationPending` against a mocked call that either answers or throws the same kind of
 * message.
 */
import { expect, it, vi } from 'vitest'
import { api } from '@/common/api'
import { isResignationPending } from './resignation'

vi.mock('@/common/api', () => ({ api: { getdimissioncount: vi.fn() } }))

const pending = '您已申请过离职，请等待审核'

it.each([
  ['an answer', pending, true],
  ['an answer', '操作成功', false],
  ['a refusal', pending, true],
  ['a refusal', '请检查您的网络状况', 'unknown'],
])('with %s that says %s an application waits: %s', async (kind, message, expected) => {
  vi.mocked(api.getdimissioncount).mockImplementation(async () => {
    // Throws the bare string, since the code compares the caught reason itself with the message.
    if (kind === 'a refusal') throw message
    return { status: 1000, message, data: null } as never
  })
  // A rethrown failure becomes 'unknown', so it fits the same table.
  expect(await isResignationPending().catch(() => 'unknown')).toBe(expected)
})
