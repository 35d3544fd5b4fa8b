import type { InjectionKey } from 'vue'
import type { Cell, CellValue } from './cell'

/** What the cells of a grid ask of the form that they stand in. */
export interface SheetForm {
  valueOf(cell: Cell): CellValue
  type(cell: Cell, text: string): void
  /** With where the cursor stood. */
  leave(cell: Cell, text: string, at: number): void
  tick(cell: Cell, isTicked: boolean): void
  /** Opens whatever the cell is filled in with besides typing. */
  open(cell: Cell): void
}

export const sheetFormKey: InjectionKey<SheetForm> = Symbol('sheet')
