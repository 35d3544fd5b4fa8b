import { computed, onScopeDispose, ref } from 'vue'

/** The pause before another code may be sent, and what the button says meanwhile. */
export function useCountdown(seconds: () => number) {
  const left = ref<number | null>(null)
  let timer: ReturnType<typeof setInterval> | undefined
  const stop = () => clearInterval(timer)
  onScopeDispose(stop)

  function start() {
    stop()
    // Counted from the clock: a phone's timers stand still while the app is in the background.
    const end = Date.now() + seconds() * 1000
    left.value = seconds()
    timer = setInterval(() => {
      left.value = Math.max(0, Math.ceil((end - Date.now()) / 1000))
      if (!left.value) stop()
    }, 1000)
  }

  return {
    start,
    canGetCode: computed(() => !left.value),
    codeTips: computed(() => (left.value === null ? '获取验证码' : left.value ? `${left.value}秒后重发` : '重新获取')),
  }
}
