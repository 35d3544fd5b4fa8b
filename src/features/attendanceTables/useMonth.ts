import { ref } from 'vue'
import type { Id } from '@/common/answers'
import { useRecord } from '@/common/useRecord'
import { readMonth, thisMonth } from './months'

/** The days of a month in somebody's sign-ins, and of another as soon as it is chosen. Without a user they are the current one's. */
export function useMonth(userId?: Id, start = thisMonth()) {
  const month = ref(start)
  const { record: days, hasFailed, load } = useRecord(() => readMonth(month.value, userId), { reloads: 'never', query: () => month.value })
  return { month, days, hasFailed, load }
}
