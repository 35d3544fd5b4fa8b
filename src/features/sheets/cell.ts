import type { CapacityItem } from './calculateInspectionCellData'
import type { MediaItem } from '@/components/upload/mediaItem'
import { isSet, type Id, type Numeric } from '@/common/answers'
import { escapePUAChar } from '@/common/format'

/** What a cell sets in another one. */
export interface CellLink {
  /** The position of the other cell, and the key of its sheet. */
  field: string
  parent?: string
  /** What it gets; after a count, the text in which the count stands. */
  value?: string | number | boolean
  /** One sample for so many, and at least `min`. */
  standard_value?: Numeric
  min?: Numeric
  incr_time?: Numeric
  incr_time_type?: string
  onchange_field?: CellLink
}

export interface CellOption {
  id?: Id
  name: string
}

/** A photo of a cell, with what the server calls it once it is there. */
export interface CellPhoto extends MediaItem {
  xfileid?: Id
  relative_url?: string
  /** All that the server says of one that stood there, which goes back to it. */
  given?: object
}

export interface CellPhotos {
  allFile: CellPhoto[]
  /** The one that the sheet shows. */
  fileList: CellPhoto[]
}

export type CellValue = string | number | boolean | CellPhotos
/** By what names a cell. */
export type CellValues = Record<string, CellValue>

const TIME_UNITS = ['year', 'month', 'day', 'hour', 'minute', 'second'] as const
type TimeUnits = Partial<Record<(typeof TIME_UNITS)[number], unknown>>

/** The flags by which the server names what a cell is, in the order in which they count. */
const kinds = {
  is_input: 'text',
  is_image_upload: 'photos',
  is_textarea: 'longText',
  is_selected: 'choice',
  is_input_selected: 'textOrChoice',
  is_input_selected_multiple: 'capacities',
  is_checkbox: 'tick',
  is_radio: 'radio',
  is_time_selected: 'time',
} as const

type KindFlag = keyof typeof kinds
export type CellKind = (typeof kinds)[KindFlag] | 'readonly' | 'fixed' | 'richText' | 'option' | 'photo'

interface CellExtension {
  option?: CellOption[]
  unit?: string
  tag?: string
  is_show_request_button?: unknown
  method?: string
  bind_event?: string
  is_change?: unknown
  onchange_field?: CellLink | CellLink[] | null
  default_batch_capacity?: CapacityItem | null
}

/** A cell as the server describes it. */
export interface FormCell {
  td_excel_pos: string
  column_total: Numeric
  row_total: Numeric
  min_height?: Numeric
  value?: string | number | null
  style?: {
    font?: { bold?: unknown; size?: Numeric; horizontal?: string }
    alignment?: { horizontal?: string; vertical?: string }
    borders?: Partial<Record<'top' | 'right' | 'bottom' | 'left', string>>
  }
  excel_pos_parameter?: Partial<Record<KindFlag, unknown>> & {
    input_name?: string
    is_readonly?: unknown
    default_value?: unknown
    radio_name?: string
    is_fixed_complete?: unknown
    calendar_type?: TimeUnits
    excel_pos_relate_field?: unknown
    extend?: CellOption[] | CellExtension | null
  } | null
}

export type Cell = ReturnType<typeof readCell>

const asText = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')

/** Figures lose their last zeros on the server, texts the spaces around them, and special signs may come back as they were sent. */
function meaningOf(value: unknown) {
  const text = escapePUAChar(String(value ?? '').trim())
  return text && Number.isFinite(Number(text)) ? Number(text) : text
}
/** Whether a cell holds what was sent, however the server writes it. */
export const isSameText = (stored: unknown, sent: unknown) => meaningOf(stored) === meaningOf(sent)

function startOf(kind: CellKind, given: unknown): CellValue {
  if (kind === 'tick' || kind === 'radio') return Boolean(given) && given !== '0'
  // A number goes back as one.
  if (kind !== 'photos') return typeof given === 'number' ? given : asText(given)
  if (typeof given !== 'object' || given === null || Array.isArray(given)) return { allFile: [], fileList: [] }
  const { allFile, ...shown } = given as CellPhoto & { allFile?: CellPhoto[] | '' | null }
  const known = (photo: CellPhoto): CellPhoto => ({ ...photo, id: photo.xfileid ?? photo.url, given: photo })
  const fileList = shown.url ? [known(shown)] : []
  return { allFile: allFile ? allFile.map(known) : fileList, fileList }
}

function kindOf(parameters: NonNullable<FormCell['excel_pos_parameter']>): CellKind {
  const flag = (Object.keys(kinds) as KindFlag[]).find(flag => isSet(parameters[flag]))
  return !flag ? 'fixed' : flag === 'is_input' && isSet(parameters.is_readonly) ? 'readonly' : kinds[flag]
}

export function readCell({ excel_pos_parameter, ...cell }: FormCell) {
  const parameters = excel_pos_parameter ?? {}
  const kind = kindOf(parameters)
  const extend = parameters.extend ?? {}
  const more: CellExtension = Array.isArray(extend) ? { option: extend } : extend
  const links = more.onchange_field ?? []
  return {
    /** Where it stands. Links and values name it by that. */
    position: cell.td_excel_pos,
    kind,
    columns: Number(cell.column_total) || 1,
    rows: Number(cell.row_total) || 1,
    minHeight: Number(cell.min_height) || 0,
    style: cell.style ?? {},
    /** What stands in it until somebody or another cell changes it. */
    start: kind === 'fixed' ? asText(cell.value) : startOf(kind, parameters.default_value),
    /** What it says when nothing special follows from other cells. */
    usual: asText(parameters.default_value),
    options: Array.isArray(more.option) ? more.option : [],
    unit: more.unit,
    caption: more.tag,
    /** Where its options come from, when it has none of its own. */
    method: more.method,
    hasMoreOptions: isSet(more.is_show_request_button),
    relatedFields: parameters.excel_pos_relate_field,
    /** What it does to others, and whether by itself. */
    event: more.bind_event,
    isDriving: isSet(more.is_change),
    /** A list, or a single cell that is told a count. */
    links: Array.isArray(links) ? links : [],
    link: Array.isArray(links) ? undefined : links,
    capacity: more.default_batch_capacity ?? undefined,
    radioName: parameters.radio_name,
    /** Says "全" where others say how many. */
    isAlwaysAll: isSet(parameters.is_fixed_complete),
    timeUnits: TIME_UNITS.filter(unit => isSet(parameters.calendar_type?.[unit])),
  }
}

/** What some cells are in a witness record. */
const witnessKinds: Partial<Record<CellKind, CellKind>> = { readonly: 'text', longText: 'richText', choice: 'option', photos: 'photo' }

/** Links and values of a witness record name a cell by its field; several may stand for the same one. */
export function readWitnessCell(cell: FormCell): Cell {
  const read = readCell(cell)
  const { input_name = read.position, default_value } = cell.excel_pos_parameter ?? {}
  const kind = witnessKinds[read.kind] ?? read.kind
  return { ...read, position: input_name, kind, start: kind === 'option' ? default_value as Id ?? '' : read.start }
}

const placeOf = (position: string) => ({ column: position.replace(/\d.*/, ''), row: Number(/\d+/.exec(position)?.[0] ?? 0) })
export const rowOf = (position: string) => placeOf(position).row

/** How many samples a batch needs, one for so many. 21 / 0.7 comes out a little above 30, which asks for no 31st. */
export const sharesOf = (size: number, each: number) => Math.ceil(Number((size / each).toFixed(6)))

/** The order in which linked cells are meant: down one column after the other, their letters read as text. */
export function inOrder(links: readonly CellLink[]) {
  return [...links].sort((one, other) => {
    const [a, b] = [placeOf(one.field), placeOf(other.field)]
    return a.column === b.column ? a.row - b.row : a.column < b.column ? -1 : 1
  })
}

/**
 * The rows of a sheet, into which its cells flow one after the other. Rows that a higher cell holds together are one, so
 * that each can be drawn without the others.
 */
export function bandsOf<Item extends Pick<Cell, 'columns' | 'rows'>>(cells: readonly Item[], columns: number) {
  const bands: Item[][] = []
  /** How far down each column of the current band is taken. */
  let ends: number[] = []
  let row = 0
  let column = 0
  for (const cell of cells) {
    const width = Math.min(cell.columns, columns)
    const isFree = () => column + width <= columns && ends.slice(column, column + width).every(end => end <= row)
    while (ends.length && !isFree()) {
      if (++column + width <= columns) continue
      column = 0
      row++
    }
    if (!ends.length || ends.every(end => end <= row)) {
      bands.push([])
      ends = Array<number>(columns).fill(0)
      row = column = 0
    }
    bands.at(-1)!.push(cell)
    ends.fill(row + cell.rows, column, column + width)
    column += width
  }
  return bands
}
