import { randomInt } from 'node:crypto'
import dayjs from 'dayjs'
import { Refusal } from './refusal'

/** How records write a moment: `2025-03-12 07:42:00`. */
export const TIME = 'YYYY-MM-DD HH:mm:ss'

/**
 * Everything that the company's server knows: tables of records, each declared by the feature that it belongs to. What
 * can be worked out from them is never stored.
 */
export class State {
  constructor(private readonly clock: () => Date) {}

  now() {
    return dayjs(this.clock())
  }

  /** A moment in the past, as records write it. */
  ago(amount: number, unit: 'day' | 'hour' = 'day') {
    return this.now().subtract(amount, unit).format(TIME)
  }

  private lastId = 1000

  /** One sequence serves all tables, so that an id of the wrong kind finds nothing. */
  newId() {
    return ++this.lastId
  }

  /** For what anybody reads by its number alone: nobody finds another one by counting. */
  secretId() {
    return randomInt(2 ** 47)
  }

  add<Row extends { id: number }>(table: Row[], row: Omit<Row, 'id'> & { id?: number }) {
    const added = { id: this.newId(), ...row } as Row
    table.push(added)
    return added
  }
}

export type TableName = { [Name in keyof State]: State[Name] extends unknown[] ? Name : never }[keyof State]

/** Of two from the same second, the later one comes first as well. */
export const newestFirst = <Row extends { id: number }>(rows: Row[], timeOf: (row: Row) => string) =>
  [...rows].sort((a, b) => timeOf(b).localeCompare(timeOf(a)) || b.id - a.id)

export function one<Row extends { id: number }>(table: Row[], id: number) {
  const row = table.find(row => row.id === id)
  if (!row) throw new Refusal('记录不存在')
  return row
}
