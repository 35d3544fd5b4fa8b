/** The times of a day, as "HH:mm", or empty where they aren't set. */
export interface ShiftTimes {
  starttime: string
  endtime: string
  reststarttime: string
  restendtime: string
}

const pad = (number: number) => String(number).padStart(2, '0')

/** Whole hours, else rounded to two decimals. */
const toHours = (minutes: number) => Math.round(minutes * 100 / 60) / 100

/** Minutes since midnight of "HH:mm" or "HH:mm:ss"; nothing for any other text. */
export function hhmmToMinutes(text?: string | null) {
  const [, hours, minutes] = /^([01]\d|2[0-3]):([0-5]\d)(:[0-5]\d)?$/.exec(text ?? '') ?? []
  return hours === undefined ? null : 60 * Number(hours) + Number(minutes)
}

export function hhmmToHours(text?: string | null) {
  const minutes = hhmmToMinutes(text)
  return minutes === null ? null : toHours(minutes)
}

/** Empty for whatever isn't above 0. */
export function minutesToHhmm(value: unknown) {
  const minutes = Math.round(Number(value))
  return minutes > 0 ? `${pad(Math.floor(minutes / 60))}:${pad(minutes % 60)}` : ''
}

export const hoursToHhmm = (value: unknown) => minutesToHhmm(60 * Number(value))

export const toHhmm = (text?: string | null) => (hhmmToMinutes(text) === null ? '' : text!.slice(0, 5))

export function formatDurationText(text?: string | null) {
  const minutes = hhmmToMinutes(text) ?? 0
  const hours = Math.floor(minutes / 60)
  return `${hours ? `${hours}小时` : ''}${minutes % 60 ? `${minutes % 60}分钟` : ''}`
}

const minutesOf = ({ starttime, endtime, reststarttime, restendtime }: ShiftTimes) => ({
  start: hhmmToMinutes(starttime),
  end: hhmmToMinutes(endtime),
  restStart: hhmmToMinutes(reststarttime),
  restEnd: hhmmToMinutes(restendtime),
})

/** The hours of work without the rest; nothing while start or end aren't set. */
export function calcWorkHours(times: ShiftTimes) {
  const { start, end, restStart, restEnd } = minutesOf(times)
  if (start === null || end === null) return null
  const rest = restStart === null || restEnd === null ? 0 : restEnd - restStart
  return toHours(end - start - rest)
}

/** The first rule that the times break; the empty text when they break none. */
export function getTimeValidateError(times: ShiftTimes) {
  const { start, end, restStart, restEnd } = minutesOf(times)
  if (start !== null && end !== null && start >= end) return '上班时间必须早于下班时间'
  if (restStart === null || restEnd === null) return ''
  if (restStart >= restEnd) return '休息开始时间必须早于结束时间'
  if (start === null || end === null) return '请先设置上班和下班时间'
  return restStart < start || restEnd > end ? '休息时间需在上班时间内' : ''
}
