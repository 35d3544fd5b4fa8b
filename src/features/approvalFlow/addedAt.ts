import { m } from '@/common/m'

/** "14:05" today, "昨天 14:05", "前天 14:05", else "3月12日 14:05". */
export function addedAt(time?: string) {
  if (!time) return ''
  const days = m().startOf('day').diff(m(time).startOf('day'), 'day')
  const day = [undefined, '昨天 ', '前天 '][days] ?? (days === 0 ? '' : m(time).format('M月D日 '))
  return day + time.slice(11, 16)
}
