const isTyping = ({ target }: Event) => (target as Element).closest('input:not([readonly]), textarea:not([readonly])') !== null

/**
 * A field that is left may complain, and moves what stands below it away from under the finger. So it is left only after
 * the tap has arrived. For the `v-on` of what holds both the fields and whatever is tapped.
 */
export const leaveAfterTap = {
  mousedown(event: Event) {
    if (!isTyping(event)) event.preventDefault()
  },
  click(event: Event) {
    if (!isTyping(event)) (event.currentTarget as Element).querySelector<HTMLElement>('input:focus, textarea:focus')?.blur()
  },
}
