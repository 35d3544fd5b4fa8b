import { expect, it } from 'vitest'
import { markOf } from './months'
import { withStart } from './period'
import { byName, dayText } from './teamTable'

const waiting = { is_check: 0, days: 0 }

it.each([
  [[waiting, waiting, { ...waiting, days: 1 }], '签到审核 请假审核 ', undefined],
  [[{ is_check: 2, content: '早退', managername: '周敏' }, { is_check: '2', content: '缺勤', managername: '罗志强' }],
    '审核拒绝 审核拒绝 ', '缺勤，\n有疑问请联系审核人：罗志强'],
  [[{ is_check: 1, code: 'SJ' }, { is_check: 1 }], 'SJ ', undefined],
  [null, '', undefined],
])('marks a day with %j as "%s"', (signed, text, rejection) => {
  expect(markOf({ signed })).toEqual({ text, rejection })
  expect(markOf({ signed, workovertime: [] }).text).toBe(`${text}JB `)
})

it('shows the codes noted for a day, else a tick where somebody came', () => {
  const person = {
    ID: 1,
    Name: '李大山',
    list: [{ SignedDate: '05', code: 'A' }, { SignedDate: 5, code: 'B' }, { SignedDate: 6 }],
    work_daily: { '2024-02-06': { attend: 1 }, '2024-02-07': { attend: 1 }, '2024-02-08': {} },
  }
  expect([5, 6, 7, 8].map(day => dayText(person, `2024-02-0${day}`))).toEqual(['AB', '', '√', ''])
})

it('counts the month that is chosen, also when it lies behind the last one', () => {
  const october = { type: 1, starttime: '2026-10', endtime: '2026-10' } as const
  expect(withStart(october, '2026-12')).toEqual({ type: 1, starttime: '2026-12', endtime: '2026-12' })
})

it('offers the crews of all projects by their names, each once', () => {
  expect(byName([{ id: 5, name: '钢筋班' }, { id: 6, name: '木工班' }, { id: 9, name: '钢筋班' }]))
    .toEqual([{ id: '5,9', name: '钢筋班' }, { id: '6', name: '木工班' }])
})
