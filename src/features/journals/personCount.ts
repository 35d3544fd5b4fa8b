import type { Numeric } from '@/common/answers'

/** How many people a photo shows, once somebody has counted them or let them be counted. */
export interface CountedPhoto {
  id: number
  /** It takes part in the sum. */
  enabled: boolean
  count: Numeric
  /** The photo counted last has the highest. */
  countOrder: number
}

/** The heads counted on the photos of an inspection, which its text names in its last line. */
export interface PersonCounts {
  personCountRows: CountedPhoto[]
  /** "latest" when all photos show the same people. */
  personCountMode: 'add' | 'latest'
  /** Somebody has counted: from then on the line follows the photos. */
  personCountManaged: boolean
  /** The line as it stands in the text. */
  personCountAppliedLine: string
}

export const COUNT_RULE = '人数须为大于或等于0的整数'

export const isHeadCount = (value: unknown) =>
  String(value ?? '').trim() !== '' && Number.isSafeInteger(Number(value)) && Number(value) >= 0

const HEAD = '人员统计：'
const ONLY_LAST = '（不累加，取最后一次）'

/** What is said of the counted photos; empty without any. */
export function countLine(photos: readonly CountedPhoto[], mode: PersonCounts['personCountMode']) {
  const counted = photos.filter(({ enabled, count }) => enabled && isHeadCount(count))
  if (!counted.length) return ''
  const isSum = counted.length > 1
  if (mode === 'latest') {
    const last = counted.reduce((one, other) => (other.countOrder >= one.countOrder ? other : one))
    return `${HEAD}共${Number(last.count)}人${isSum ? ONLY_LAST : ''}`
  }
  const counts = counted.map(({ count }) => Number(count))
  const total = `共${counts.reduce((sum, count) => sum + count, 0)}人`
  return HEAD + (isSum ? `${counts.map(count => `${count}人`).join('+')}=${total}` : total)
}

export const withoutHead = (line: string) => line.slice(HEAD.length)

/** The text with the new line at its end, in place of the earlier one wherever that stands. What was written on behind it stays. */
export function withLine(text: string, earlier: string, line: string) {
  const lines = text.split('\n')
  const position = earlier ? lines.map(one => one.includes(earlier)).lastIndexOf(true) : -1
  if (position >= 0) {
    const rest = lines[position]!.replace(earlier, '').trim()
    lines.splice(position, 1, ...rest ? [rest] : [])
  }
  return [lines.join('\n').trimEnd(), line].filter(Boolean).join('\n')
}

/** The counts that a stored text names for so many photos; nothing when they don't fit together. */
export function readLine(text: string, photos: number) {
  const line = text.trimEnd().split('\n').pop()!.trim()
  const [, sum, total] = line.match(/^人员统计：(?:((?:\d+人\+)+\d+人)=)?共(\d+)人(?:（不累加，取最后一次）)?$/) ?? []
  if (total === undefined || (sum && line.endsWith(ONLY_LAST))) return undefined
  const counts = sum ? sum.split('+').map(part => parseInt(part)) : [Number(total)]
  const isRight = counts.length === photos && counts.every(isHeadCount) && counts.reduce((one, other) => one + other) === Number(total)
  return isRight ? { line, counts, mode: line.includes('不累加') ? 'latest' as const : 'add' as const } : undefined
}

/** The head count of the talk after its photos have changed, which show so many people more or fewer. */
export const adjusted = (count: Numeric, difference: number) => Math.max(0, (Number(count) || 0) + difference)
