import { expect, it } from 'vitest'
import { toggleAll } from '@/features/approvalFlow/ticks'
import { sortExpenses } from './toDecide'

const at = (addtime: string, more = {}) => ({ id: 7, addtime, ...more })

it('lists what was spent newest first, of one second before what devices have cost', () => {
  const rows = sortExpenses({
    expense: [at('2026-03-01 08:00:00'), at('2026-03-02 08:00:00')],
    device: [at('2026-03-02 08:00:00'), at('2026-03-03 08:00:00')],
  })
  expect(rows.map(({ addtime, costType }) => `${addtime!.slice(8, 10)} ${costType}`)).toEqual(['03 2', '02 1', '02 2', '01 1'])
  expect(sortExpenses({ expense: null })).toEqual([])
})

it('ticks all that may be decided together, of the kind that comes first', () => {
  const rows = sortExpenses({
    expense: [{ is_examine: 0 }, { s_status: '2' }, { is_new: 1 }, { is_new: 0 }, { is_new: '1' }].map(row => at('', row)),
    device: [at('')],
  })
  const ticked = toggleAll(rows, [])
  expect(ticked).toEqual([rows[2], rows[4]])
  expect(toggleAll(rows, ticked)).toEqual([])
  expect(toggleAll(rows.slice(0, 2), [])).toEqual([])
})
