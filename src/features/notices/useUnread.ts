import { ref } from 'vue'
import { recordOf } from '@/common/answers'
import { api } from '@/common/api'
import { setBadgeNumber } from '@/common/badge'
import { latest } from '@/common/latest'
import { storage } from '@/kit/storage'

/** The unread notices and messages, in this order. Home and the app's badge follow them. */
export function useUnread() {
  const counts = ref([0, 0])
  const turns = latest()

  function keepTotal(total: number) {
    storage.set('messageNum', total)
    setBadgeNumber()
  }

  return {
    counts,
    async load() {
      const isCurrent = turns.start()
      const asking = api.messagegetnum<{ notice: number; message: number; total: number }>({}, { isSilent: true })
      const answer = await asking.then(recordOf).catch(() => undefined)
      if (!answer || !isCurrent()) return
      counts.value = [answer.notice, answer.message].map(count => Number(count) || 0)
      keepTotal(Number(answer.total) || 0)
    },
    /** One of them has been read; the server counts when it is asked next. */
    lower(tab: 0 | 1) {
      turns.drop()
      counts.value = counts.value.map((count, index) => (index === tab ? Math.max(0, count - 1) : count))
      // The counts of the tabs may not have come; the total is kept since home.
      keepTotal(Math.max(0, Number(storage.get('messageNum') || 0) - 1))
    },
  }
}
