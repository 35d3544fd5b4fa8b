/** Local times as whole minutes and days: no clock change and no fraction can come between. */

export const DAY = 1440

/** Minutes since the beginning of 1970; NaN for a text that is no "YYYY-MM-DD HH:mm". */
export function momentOf(text?: string) {
  const [, year, month, day, hour, minute] = (/^(\d{4})-(\d\d)-(\d\d) (\d\d):(\d\d)$/.exec(text ?? '') ?? []).map(Number)
  const moment = Date.UTC(year!, month! - 1, day, hour, minute) / 60000
  return timeText(moment) === text ? moment : NaN
}

export const dayOf = (moment: number) => Math.floor(moment / DAY)
export const minuteOf = (moment: number) => moment - dayOf(moment) * DAY

export const dateText = (day: number) => new Date(day * DAY * 60000).toISOString().slice(0, 10)
export function timeText(moment: number) {
  return Number.isFinite(moment) ? new Date(moment * 60000).toISOString().slice(0, 16).replace('T', ' ') : ''
}

/** 1 Monday to 7 Sunday. */
export const weekdayOf = (day: number) => (day + 3) % 7 + 1

/** "HH:mm" as minutes of a day. */
export function clock(text: string) {
  const [hours = NaN, minutes = NaN] = text.split(':').map(Number)
  return hours * 60 + minutes
}

/** Days and hours are told with two decimals. */
export const rounded = (value: number) => Math.round(value * 100) / 100

/** The minutes that two stretches share. */
export const overlap = (from: number, to: number, start: number, end: number) => Math.max(0, Math.min(to, end) - Math.max(from, start))
