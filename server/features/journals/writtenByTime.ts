import { get, type MemberCall, type Operation } from '../../feature'

/** What a person has written: one by one this month, and the months and years before it. */
export function writtenByTime<Row extends { writtenAt: string }>(
  path: string, listed: (call: MemberCall) => Row[], describe: (call: MemberCall, row: Row) => object,
): Operation[] {
  const during = (call: MemberCall, start: string) => listed(call).filter(({ writtenAt }) => writtenAt.startsWith(start))
  const months = (rows: Row[]) => [...new Set(rows.map(({ writtenAt }) => writtenAt.slice(0, 7)))].map(text => {
    const [year, month] = text.split('-').map(Number)
    return { month_name: `${year}年${month}月`, year, month }
  })
  const thisMonth = ({ state }: MemberCall) => state.now().format('YYYY-MM')
  const thisYear = (call: MemberCall) => thisMonth(call).slice(0, 4)
  return [
    get(`${path}/getcurrentmonth`, call => during(call, thisMonth(call)).map(row => describe(call, row))),
    get(`${path}/getcurrentyear`, call =>
      months(during(call, thisYear(call)).filter(({ writtenAt }) => !writtenAt.startsWith(thisMonth(call))))),
    get(`${path}/getpreviouyear`, call => {
      const years = listed(call).map(({ writtenAt }) => writtenAt.slice(0, 4)).filter(year => year !== thisYear(call))
      return [...new Set(years)].map(year => ({ year_name: `${year}年`, year: Number(year) }))
    }),
    get(`${path}/getyearmonth`, call => months(during(call, call.params.text('year')))),
    get(`${path}/getmonthlist`, call => {
      const month = `${call.params.text('year')}-${call.params.text('month').padStart(2, '0')}`
      return during(call, month).map(row => describe(call, row))
    }),
  ]
}
