import { expect, test } from 'vitest'
import { isScore, paperGroups } from './examPlans'

test('the rows of a paper are one, with each trade once', () => {
  const rows = [
    { paper_id: 1, paper_name: 'A', work_type_id: 3, work_type_name: '木工' }, { paper_id: 1, work_type_id: '3' },
    { paper_id: 1, work_type_id: 5 }, { paper_id: 2, is_generic: 1, force_entered_exam: '1' }, {},
  ]
  expect(paperGroups(rows)).toMatchObject([
    { paper_id: 1, paper_name: 'A', isGeneric: false, workTypes: [{ id: 3, name: '木工' }, { id: 5 }] },
    { paper_id: 2, isGeneric: true, isForced: true, workTypes: [] },
  ])
})

test.each([['60', true], ['60.5', true], ['60.', false], ['.5', false], ['-1', false]])(
  '%o is a score: %s', (text, is) => expect(isScore(text)).toBe(is),
)
