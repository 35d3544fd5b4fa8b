/** A form cell by cell, as the app is told it. */
export interface Sheet {
  name: string
  /** The key of its values. */
  pinyin: string
  columns: number
  cells: Cell[]
}

type Flag = 'is_input' | 'is_readonly' | 'is_image_upload' | 'is_textarea' | 'is_selected' | 'is_input_selected' |
  'is_input_selected_multiple' | 'is_checkbox' | 'is_radio' | 'is_time_selected'

interface Parameters extends Partial<Record<Flag, 1>> {
  /** Names the cell in a witness record. */
  input_name?: string
  default_value?: unknown
  extend?: object
  [more: string]: unknown
}

export interface Cell {
  td_excel_pos: string
  column_total: number
  row_total: number
  min_height: number
  value: string
  style: object
  excel_pos_parameter: Parameters
}

interface Look {
  rows?: number
  height?: number
  size?: number
  bold?: boolean
  border?: 'thin' | 'none'
  place?: 'flex-start' | 'center' | 'flex-end'
}

/** At a position, so many columns wide: a text that stands there, or what is to be filled in. */
export function cell(position: string, columns: number, content: string | Parameters, look: Look = {}): Cell {
  const { rows = 1, height = 60, size = 11, bold = false, border = 'thin', place = 'center' } = look
  const isText = typeof content === 'string'
  return {
    td_excel_pos: position,
    column_total: columns,
    row_total: rows,
    min_height: height,
    value: isText ? content : '',
    style: {
      font: { bold, size, horizontal: place === 'center' ? 'center' : place === 'flex-end' ? 'right' : 'left' },
      alignment: { horizontal: place, vertical: 'center' },
      borders: { top: border, right: border, bottom: border, left: border },
    },
    excel_pos_parameter: isText ? {} : content,
  }
}

export const title = (text: string, columns: number) => cell('A1', columns, text, { size: 16, bold: true, height: 90, border: 'none' })

/** What was filled in stands there when it is opened again. */
export type Values = Record<string, unknown>

export function withValues(cells: Cell[], values: Values = {}): Cell[] {
  return cells.map(cell => {
    const value = values[cell.td_excel_pos]
    const parameters = cell.excel_pos_parameter
    if (value === undefined) return cell
    if (!Object.keys(parameters).length) return { ...cell, value: escaped(String(value)) }
    const { allFile, fileList } = value as { allFile?: object[]; fileList?: object[] }
    return { ...cell, excel_pos_parameter: { ...parameters, default_value: allFile ? { ...fileList?.[0], allFile } : value } }
  })
}

const escaped = (text: string) => text.replace(/[<>&]/g, sign => `&#${sign.charCodeAt(0)};`)
