import { expect, test, vi } from 'vitest'
import { sendRequest, TransportError } from '@/kit/http'
import { PhoneError } from '@/kit/phoneError'
import { failText } from './locate'
import { coordtransform } from './location'

vi.mock('@/kit/http', async original => ({ ...await original<object>(), sendRequest: vi.fn() }))

test.each([
  ['今天系统维护', '今天系统维护'],
  [new Error('获取定位超时'), '获取定位超时'],
  [new PhoneError('getLocation:fail denied'), '定位失败'],
  [new TransportError('request:fail timeout'), '请检查您的网络状况'],
  [undefined, '定位失败'],
])('%o says "%s"', (failure, text) => expect(failText(failure, '定位失败')).toBe(text))

test('an error page of the map service isn\'t read to anybody', async () => {
  vi.mocked(sendRequest).mockResolvedValue({ status: 500, body: '<h1>Internal Server Error</h1>' } as never)
  const failure: unknown = await coordtransform(121, 31, { isSilent: true }).catch((reason: unknown) => reason)
  expect(failText(failure, '定位失败')).toBe('定位失败')
})
