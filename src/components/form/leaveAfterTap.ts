const isTyping = ({ target }: Event) =>
  (target as Element).closest('input:not([readonly]), textarea:not([readonly]), [contenteditable=true]') !== null

let beganInField = false

/**
 * A field that is left may complain, and moves what stands below it away from under the finger. So it is left only after
 * the tap has arrived. For the `v-on` of what holds both the fields and whatever is tapped.
 */
export const leaveAfterTap = {
  mousedown(event: Event) {
    // The tools of a text have kept the cursor there themselves.
    beganInField = event.defaultPrevented || isTyping(event)
    if (!beganInField) event.preventDefault()
  },
  /** Before the button hears of it: the last word may count only once the field is left. */
  clickCapture(event: Event) {
    // The field that has just been chosen may have moved away, too, and the tap ended beside it.
    if (!beganInField && !isTyping(event)) {
      (event.currentTarget as Element).querySelector<HTMLElement>('input:focus, textarea:focus, [contenteditable]:focus')?.blur()
    }
    beganInField = false
  },
}
