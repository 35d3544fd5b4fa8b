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
  /** What is chosen, though the template may not have it yet. */
  trades: readonly string[]
}

/**
 * The code for what the form says now: once that changes, the old one goes and another is made. At each visit a new one
 * takes its place, and until that has come workers can still scan it.
 *
 * `isSettled`: nothing in the order is still on its way.
 */
export function useEntryCode(order: Ref<Order>, isSettled: Ref<boolean>, visits: Ref<number>) {
  const code = shallowRef<{ image: string; title: string }>()
  const isMaking = shallowRef(false)
  /** The code is being made, or waits for the teams and trades: one made before would lack them. */
  const isGenerating = computed(() => isMaking.value || !isSettled.value)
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

  const said = () => JSON.stringify(order.value)
  watch(said, () => {
    code.value = undefined
    clear()
  })
  watch([said, isSettled, visits], (_now, _before, onCleanup) => {
    const timer = isSettled.value ? setTimeout(generate, 300, true) : undefined
    // Nobody needs to ask for a code that is about to be made.
    isMaking.value = isSettled.value && typeof order.value.payload !== 'string'
    onCleanup(() => {
      clearTimeout(timer)
      turns.drop()
      isMaking.value = false
    })
  }, { immediate: true })

  return { code, secondsLeft: left, isGenerating, refresh: () => generate(false) }
}
