import { expect, it } from 'vitest'
import { logText, useTrialLog } from './trialLog'

it('writes whatever a step gives', () => {
  const loop: Record<string, unknown> = { size: 1, name: undefined, act: function open() {} }
  loop.self = loop
  expect(JSON.parse(logText(loop))).toEqual({ size: 1, name: '[undefined]', act: '[function open]', self: '[Circular]' })
  expect(logText('没有变化')).toBe('没有变化')
  expect(logText(10n)).toBe('10')
})

it('shows the newest first and copies in the order of events', () => {
  const { entries, write, clear, wholeText } = useTrialLog()
  write('选择', '1')
  write('上传', '2')
  expect(entries.value.map(({ id, step }) => [id, step])).toEqual([[2, '上传'], [1, '选择']])
  expect(wholeText()).toMatch(/^\[.+\] 选择\n1\n\n\[.+\] 上传\n2$/)
  clear()
  write('再次', '3')
  expect(entries.value[0]!.id).toBe(1)
})
