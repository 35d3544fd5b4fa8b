import { expect, it } from 'vitest'
import { storage } from '@/kit/storage'
import { useUnread } from './useUnread'

it('leaves the rest in the badge when something is read before its counts have come', () => {
  storage.set('messageNum', 5)
  useUnread().lower(0)
  expect(storage.get('messageNum')).toBe(4)
})
