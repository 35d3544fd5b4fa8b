import { onScopeDispose, ref } from 'vue'

/** Seconds that run out; none while it hasn't begun. */
export function useCountdown() {
  const left = ref<number | null>(null)
  let timer: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(timer)
  onScopeDispose(stop)

  return {
    left,
    start(seconds: number) {
      stop()
      // Counted from the clock: a phone's timers stand still while the app is in the background.
      const end = Date.now() + seconds * 1000
      left.value = seconds
      timer = setInterval(() => {
        left.value = Math.max(0, Math.ceil((end - Date.now()) / 1000))
        if (!left.value) stop()
      }, 1000)
    },
    clear() {
      stop()
      left.value = null
    },
  }
}
