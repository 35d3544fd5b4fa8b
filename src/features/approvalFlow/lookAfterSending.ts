import { watch, type Ref } from 'vue'

/**
 * The list tells what holds once a dialog has closed that has sent something, also where that failed: perhaps only the
 * answer was lost, or somebody else was quicker. To be told before sending.
 */
export function lookAfterSending(isOpen: Ref<boolean>, look: () => unknown) {
  let hasSent = false
  watch(isOpen, isNowOpen => {
    if (isNowOpen || !hasSent) return
    hasSent = false
    void look()
  })
  return () => { hasSent = true }
}
