/** A step of a flow as `FlowTimeline` draws it, whichever record tells of it. */
export interface FlowRow {
  title: string
  people: readonly { name?: string; position?: string; hasLeft?: boolean }[]
  time?: string
  /** With an icon in place of the dot, where there is one for it. */
  status?: { text: string; color: string; icon?: string }
  /** The address of the picture. */
  signature?: string
  /** With a word on what it is. */
  remark?: string
  /** A remark that a tap shows. */
  opinion?: string
  /** The viewer chooses the people of this step. */
  choice?: {
    /** What to choose, or how many are chosen. */
    text: string
    isEmpty: boolean
    isRequired?: boolean
    canRemove?: boolean
  }
}

export const approverTitle = ({ share_name }: { share_name?: string }) => (share_name ? `审批人(${share_name})` : '审批人')
