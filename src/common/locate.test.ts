import { expect, test } from 'vitest'
import { TransportError } from '@/kit/http'
import { PhoneError } from '@/kit/phoneError'
import { failText } from './locate'

test.each([
  ['今天系统维护', '今天系统维护'],
  [new Error('获取定位超时'), '获取定位超时'],
  [new PhoneError('getLocation:fail denied'), '定位失败'],
  [new TransportError('request:fail timeout'), '请检查您的网络状况'],
  [undefined, '定位失败'],
])('%o says "%s"', (failure, text) => expect(failText(failure, '定位失败')).toBe(text))
