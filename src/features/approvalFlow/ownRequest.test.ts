import { expect, test, vi } from 'vitest'
import { addOnce } from '@/common/addOnce'
import { TransportError } from '@/kit/http'
import { settled, showInPage } from '@/kit/testPage'
import { ofFlow, type OwnRequestRow } from './ownRequest'

test('after a lost answer a first request is found beside older ones with higher numbers', async () => {
  const rows: (OwnRequestRow & { reason: string })[] = [{ ID: 900, is_new: 0, reason: '装修' }]
  const send = vi.fn(async (sent: { reason: string }) => {
    rows.unshift({ ID: 1, is_new: 1, ...sent })
    throw new TransportError('lost')
  })
  const ask = addOnce('加班申请', {
    toSend: (reason: string) => ({ reason }), send, list: async () => ofFlow({ rows, count: rows.length }),
  })
  await showInPage({ setup: () => (ask.lookAhead(), () => null) })
  await settled()
  await expect(ask('浇筑')).rejects.toThrow('lost')
  await ask('浇筑')
  expect(send).toHaveBeenCalledOnce()
})
