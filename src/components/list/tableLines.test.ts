/*
 * Lays groups out as one flat list and compares it with the full expectation, so a missing, extra
 * or misplaced line fails.
 */
import { expect, it } from 'vitest'
import { linesOf } from './tableLines'

it('shows the rows of open and unnamed groups, counted in their group, and every subtotal', () => {
  const steel = { rows: ['Φ12', 'Φ16'], subtotal: { 重量: 74.5 } }
  // Only the second is in the opened set, so 甲 must stay out while its title still gets a line.
  const [closed, open] = [{ title: '木工班', rows: ['甲'] }, { title: '钢筋班', rows: ['乙'], subtotal: { 工日: 21 } }]
  expect(linesOf([steel, closed, open], new Set([open]))).toEqual([
    { kind: 'row', row: 'Φ12', index: 0 },
    { kind: 'row', row: 'Φ16', index: 1 },
    { kind: 'subtotal', sums: { 重量: 74.5 } },
    { kind: 'title', group: closed, isOpen: false },
    { kind: 'title', group: open, isOpen: true },
    { kind: 'row', row: '乙', index: 0 },
    { kind: 'subtotal', sums: { 工日: 21 } },
  ])
})
