/** In what the pickers differ. */
export interface PickerRules {
  /** Siblings stand in the order of their sort field. */
  sorts: boolean
  /** From new data to the new tree, in ms. */
  delay: number
}

export const treePicker: PickerRules = { sorts: true, delay: 36 }
export const structureTree: PickerRules = { sorts: false, delay: 0 }
