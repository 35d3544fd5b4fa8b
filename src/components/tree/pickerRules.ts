/** In what the pickers differ. */
export interface PickerRules {
  /** A disabled node disables everything below it. */
  disablesBranch: boolean
  /** Siblings stand in the order of their sort field. */
  sorts: boolean
  /** From new data to the new tree, in ms. */
  delay: number
}

export const treePicker: PickerRules = { disablesBranch: true, sorts: true, delay: 36 }
export const structureTree: PickerRules = { disablesBranch: false, sorts: false, delay: 0 }
