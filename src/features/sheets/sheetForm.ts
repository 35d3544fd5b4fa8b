import type { InjectionKey } from 'vue'
import { showPictures } from '@/kit/pictures'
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

const nothing = () => {}

/** A sheet to look at, whose photos open. */
export const finishedForm: SheetForm = {
  valueOf: ({ start }) => start,
  type: nothing,
  leave: nothing,
  tick: nothing,
  open({ start }) {
    if (typeof start === 'object') showPictures(start.allFile.map(({ url }) => url))
  },
}
