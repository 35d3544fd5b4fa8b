import { storedTime } from '@/common/format'
import { m } from '@/common/m'

/** "14:05" today, "昨天 14:05", "前天 14:05", else "3月12日 14:05". */
export function addedAt(time?: string) {
  const text = storedTime(time)
  if (!text) return ''
  const days = m().startOf('day').diff(m(text).startOf('day'), 'day')
  const day = [undefined, '昨天 ', '前天 '][days] ?? (days === 0 ? '' : m(text).format('M月D日 '))
  return day + text.slice(11, 16)
}
