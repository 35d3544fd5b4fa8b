import { computed, shallowRef, watch, type Ref } from 'vue'
import { busy } from '@/common/busy'
import { useCountdown } from '@/common/countdown'
import { latest } from '@/common/latest'
import { p } from '@/common/p'
import type { RcdjPayload } from '@/features/siteEntry/siteCode'
import { makeCode, VALID_MINUTES } from './entryCode'

interface Order {
  name: string
  payload: RcdjPayload | string
  /** Nothing in it is still on its way. */
  isSettled: boolean
}

/** The code for what the form says now: whenever that changes, and at each visit, the old one goes and another is made. */
export function useEntryCode(order: Ref<Order>, visits: Ref<number>) {
  const code = shallowRef<{ image: string; title: string }>()
  const isMaking = shallowRef(false)
  /** Also while the code still waits for the teams and trades: one made before would lack them. */
  const isGenerating = computed(() => isMaking.value || !order.value.isSettled)
  const { left, start, clear } = useCountdown()
  const turns = latest()

  async function generate(isSilent: boolean) {
    const { name, payload } = order.value
    if (typeof payload === 'string') {
      if (!isSilent) p.t(payload)
      return
    }
    const isCurrent = turns.start()
    isMaking.value = true
    try {
      const making = makeCode(name, payload)
      const { image, title } = await (isSilent ? making : busy(making, '生成中...'))
      if (!isCurrent()) return
      if (!image) return p.t('二维码生成失败，请重试')
      code.value = { image, title }
      start(VALID_MINUTES * 60)
    } catch {
      // The user has been told why; a code that is shown stays.
    } finally {
      if (isCurrent()) isMaking.value = false
    }
  }

  watch([() => JSON.stringify(order.value), visits], (_now, _before, onCleanup) => {
    const timer = order.value.isSettled ? setTimeout(generate, 300, true) : undefined
    // Nobody needs to ask for a code that is about to be made.
    isMaking.value = order.value.isSettled && typeof order.value.payload !== 'string'
    onCleanup(() => {
      clearTimeout(timer)
      turns.drop()
      isMaking.value = false
      code.value = undefined
      clear()
    })
  }, { immediate: true })

  return { code, secondsLeft: left, isGenerating, refresh: () => generate(false) }
}
