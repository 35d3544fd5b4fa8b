export type CellText = string | number | null | undefined

export interface TableColumn<Row> {
  label: string
  /** A field of the row, or what is shown of it. Without it a slot named like the label draws the cell. */
  of?: keyof Row | ((row: Row) => CellText)
  /** Words that take several lines; all else stands in one, figures below each other. */
  isLong?: boolean
  /** Of today, among other days. */
  isNow?: boolean
}

export const textOf = <Row>(row: Row, { of }: TableColumn<Row>) => (typeof of === 'function' ? of(row) : of && row[of]) as CellText

/** Cells of a line that sums up, by the labels of their columns. */
export type Sums = Record<string, CellText>

export interface TableGroup<Row> {
  rows: readonly Row[]
  /** Names a group whose rows come out when it is tapped. */
  title?: string
  /** They are out already. */
  isOpen?: boolean
  subtotal?: Sums
}

type TableLine<Row> =
  | { kind: 'row'; row: Row; index: number }
  | { kind: 'title'; group: TableGroup<Row>; isOpen: boolean }
  | { kind: 'subtotal'; sums: Sums }

/** The groups as one list of lines. Rows are counted within their group. */
export const linesOf = <Row>(groups: readonly TableGroup<Row>[], opened: ReadonlySet<TableGroup<Row>>) =>
  groups.flatMap((group): TableLine<Row>[] => {
    const isOpen = group.title === undefined || opened.has(group)
    return [
      ...(group.title === undefined ? [] : [{ kind: 'title', group, isOpen } as const]),
      ...(isOpen ? group.rows.map((row, index) => ({ kind: 'row', row, index }) as const) : []),
      ...(group.subtotal ? [{ kind: 'subtotal', sums: group.subtotal } as const] : []),
    ]
  })
