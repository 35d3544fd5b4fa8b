import type { Numeric } from '@/common/answers'


/** 0 is in use. */
const lockedNames: Record<number, string> = { 1: '已退卡', 2: '已删除' }

export const lockedName = (state: Numeric) => lockedNames[Number(state)] ?? ''
export const isInUse = (state?: Numeric) => Number(state ?? 0) === 0

/** What is in use comes first, what is unknown last. */
export function byState<Row>(rows: readonly Row[], stateOf: (row: Row) => Numeric) {
  const place = (row: Row) => ([0, 1, 2].includes(Number(stateOf(row))) ? Number(stateOf(row)) : 3)
  return [...rows].sort((a, b) => place(a) - place(b))
}
