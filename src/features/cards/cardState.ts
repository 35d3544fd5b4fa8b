import type { Id } from '@/common/answers'

/** 0 is in use. */
const lockedNames: Record<number, string> = { 1: '已退卡', 2: '已删除' }

export const lockedName = (state: Id) => lockedNames[Number(state)] ?? ''
export const isInUse = (state?: Id) => Number(state ?? 0) === 0

/** Those in use first, what is unknown last. */
export function byState<Row>(rows: readonly Row[], stateOf: (row: Row) => Id) {
  const place = (row: Row) => ([0, 1, 2].includes(Number(stateOf(row))) ? Number(stateOf(row)) : 3)
  return [...rows].sort((a, b) => place(a) - place(b))
}
