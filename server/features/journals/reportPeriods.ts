import dayjs from 'dayjs'
import { Refusal } from '../../refusal'

/** What a report covers; the shorter ones are parts of a month or year, each beginning with one of its days or months. */
const kinds: Record<number, { name: string; hasMonth: boolean; starts?: number[] }> = {
  1: { name: '周报', hasMonth: true, starts: [1, 8, 15, 22, 29] },
  2: { name: '旬报', hasMonth: true, starts: [1, 11, 21] },
  3: { name: '月报', hasMonth: true },
  4: { name: '季报', hasMonth: false, starts: [1, 4, 7, 10] },
  5: { name: '半年报', hasMonth: false, starts: [1, 7] },
  6: { name: '年报', hasMonth: false },
}

export const reportTypes = Object.entries(kinds).map(([id, { name }]) => ({ id: Number(id), name }))

export const typeName = (type: number) => kinds[type]!.name

/** The parts of a month ("2026-12") or year ("2026") that reports of this type cover; none where they cover all of it. */
export function periodsIn(type: number, cycle: string) {
  const kind = kinds[type]
  if (!kind) throw new Refusal('报告类型不存在')
  const { hasMonth, starts = [] } = kind
  if (!(hasMonth ? /^\d{4}-(0[1-9]|1[0-2])$/ : /^\d{4}$/).test(cycle)) throw new Refusal('报告周期有误')
  const [step, whole] = hasMonth ? ['day', 'month'] as const : ['month', 'year'] as const
  const first = dayjs(hasMonth ? `${cycle}-01` : `${cycle}-01-01`)
  const begins = starts.map(start => first.add(start - 1, step)).filter(begin => begin.isSame(first, whole))
  return begins.map((begin, index) => ({
    starttime: begin.format('YYYY-MM-DD'),
    endtime: (begins[index + 1]?.subtract(1, 'day') ?? first.endOf(whole)).format('YYYY-MM-DD'),
  }))
}
