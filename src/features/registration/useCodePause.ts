import { computed } from 'vue'
import { useCountdown } from '@/common/countdown'

/** The pause before another code may be sent, and what the button says meanwhile. */
export function useCodePause(seconds: () => number) {
  const { left, start } = useCountdown()
  return {
    start: () => start(seconds()),
    canGetCode: computed(() => !left.value),
    codeTips: computed(() => (left.value === null ? '获取验证码' : left.value ? `${left.value}秒后重发` : '重新获取')),
  }
}
