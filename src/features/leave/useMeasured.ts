import { shallowRef, watch } from 'vue'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { wait } from '@/common/timing'

interface Times {
  startTime: string
  endTime: string
}

/** A wheel or a record changes both times at once. */
const SETTLING_MS = 50

/**
 * Works out how long a request takes whenever its times change, and with `endAfter` moves the end along with the start.
 * What somebody has said themselves stands.
 */
export function useMeasured<Form extends Times>(
  form: Form,
  measure: (times: Times) => Promise<Partial<Form>>,
  endAfter = (_start: string, end: string) => end,
) {
  const turns = latest()
  /** In place of a length that isn't known. */
  const gap = shallowRef<'' | '计算中...' | '计算失败'>('计算中...')
  let running = Promise.resolve()
  let isTaking = false

  async function run(isCurrent: () => boolean) {
    await wait(SETTLING_MS)
    if (!isCurrent()) return
    gap.value = '计算中...'
    const { startTime, endTime } = form
    // Whoever refused has told the user why.
    const measured = startTime && endTime ? await measure({ startTime, endTime }).catch(() => undefined) : {}
    if (!isCurrent()) return
    gap.value = measured ? '' : '计算失败'
    Object.assign(form, measured)
  }

  watch(() => form.startTime, start => {
    if (!isTaking) form.endTime = endAfter(start, form.endTime)
  }, { flush: 'sync' })
  watch(() => [form.startTime, form.endTime], () => {
    if (!isTaking) running = run(turns.start())
  }, { immediate: true, flush: 'sync' })

  return {
    gap,
    /** Takes what was typed, times included. */
    take(values: Partial<Form>) {
      turns.drop()
      gap.value = ''
      isTaking = true
      Object.assign(form, values)
      isTaking = false
    },
    /** Nothing is sent that is still being worked out, or couldn't be. */
    async settled() {
      // The connection may be back.
      if (gap.value === '计算失败') running = run(turns.start())
      for (let last; last !== running;) await busy(last = running)
      return !gap.value
    },
  }
}
