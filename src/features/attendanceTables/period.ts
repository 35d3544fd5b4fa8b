import { m } from '@/common/m'

/** Statistics count by days, months or years. */
export const StatisticsPeriod = { day: 0, month: 1, year: 2 } as const
export type StatisticsPeriod = (typeof StatisticsPeriod)[keyof typeof StatisticsPeriod]

export const periodNames = [{ name: '日', value: 0 }, { name: '月', value: 1 }, { name: '年', value: 2 }]

const formats = ['YYYY-MM-DD', 'YYYY-MM', 'YYYY']
export const formatOf = (type: StatisticsPeriod) => formats[type]!

/** From when to when, as far as the period writes dates: texts that sort like their times. */
export interface Period {
  type: StatisticsPeriod
  starttime: string
  endtime: string
}

export const periodText = ({ starttime, endtime }: Period) => (starttime === endtime ? starttime : `${starttime} 至 ${endtime}`)

export function currentPeriod(type: StatisticsPeriod = StatisticsPeriod.month): Period {
  const now = m().format(formatOf(type))
  return { type, starttime: now, endtime: now }
}

/** A start behind the end takes it along. Months are counted one at a time until somebody chooses a later end. */
export function withStart(period: Period, picked: string): Period {
  const isAlone = period.type === StatisticsPeriod.month || picked > period.endtime
  return { ...period, starttime: picked, endtime: isAlone ? picked : period.endtime }
}

export function withEnd(period: Period, picked: string): Period {
  return { ...period, endtime: picked, starttime: period.starttime > picked ? picked : period.starttime }
}

/** The period that a table above has counted. */
export function periodFrom({ dateType, starttime, endtime }: { dateType?: string; starttime?: string; endtime?: string }): Period {
  const period = currentPeriod(Number(dateType ?? StatisticsPeriod.month) as StatisticsPeriod)
  return { ...period, starttime: starttime || period.starttime, endtime: endtime || period.endtime }
}
