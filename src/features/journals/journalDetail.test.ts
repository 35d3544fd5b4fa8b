import { expect, test } from 'vitest'
import { temperatureText } from './journalDetail'

test.each([['4/11', '4~11℃'], [' 8度 ', '8度'], ['', ''], [null, '']])('a temperature of %o reads %o', (stored, text) =>
  expect(temperatureText(stored)).toBe(text))
