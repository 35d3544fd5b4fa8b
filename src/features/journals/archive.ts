import { listOf, type Id, type Numeric } from '@/common/answers'
import type { Answer } from '@/common/request'

/** Whose records are shown, and of which time; without one it is all of it. */
export interface Span {
  userid?: Id
  proid?: Id
  year?: Numeric
  month?: Numeric
}

interface Period {
  year: Numeric
  month?: Numeric
}

interface Entry {
  id: number
  project: string
  time: string
  text: string
  /** Where there are several. */
  kind?: string
}

type Ask<Row> = (span: Span) => Promise<Answer<Row[]>>

/** What people write day by day, kept by month and year: journals, reports. */
export interface Archive<Row> {
  word: '日志' | '报告'
  thisMonth: Ask<Row>
  /** The earlier months of this year. */
  thisYear: Ask<Period & { month_name: string }>
  earlierYears: Ask<Period & { year_name: string }>
  year: Ask<Period & { month_name: string }>
  month: Ask<Row>
  toEntry: (row: Row) => Entry
  open: (id: number, span: Span) => unknown
  monthPage: '/pages/journal/monthList' | '/pages/report/monthList'
  yearPage: '/pages/journal/yearList' | '/pages/report/yearList'
}

export interface Found {
  entries: Entry[]
  /** Missing where they didn't come. */
  periods?: { name: string; year: Numeric; month?: Numeric }[]
}

/** The records of a month, the months of a year, or this month's records with all that came before. */
export async function readArchive<Row>(archive: Archive<Row>, span: Span, before?: Found): Promise<Found> {
  const entries = async (ask: Ask<Row>) => listOf(await ask(span)).map(archive.toEntry)
  const months = async (ask: Ask<Period & { month_name: string }>) =>
    listOf(await ask(span)).map(({ month_name: name, year, month }) => ({ name, year, month }))

  if (span.month) return { entries: await entries(archive.month), periods: [] }
  if (span.year) return { entries: [], periods: await months(archive.year) }
  const latest = await entries(archive.thisMonth)
  const earlier = async () => [
    ...await months(archive.thisYear),
    ...listOf(await archive.earlierYears(span)).map(({ year_name: name, year }) => ({ name, year })),
  ]
  return { entries: latest, periods: await earlier().catch(() => before?.periods) }
}
