import type { LeaveTimeOptions, WorkScheme } from './LeaveTimeCalculator'
import { clock, DAY, momentOf, timeText } from './moments'

export const isNightShift = ({ workStartTime = '', workEndTime = '', isFreeShift }: WorkScheme) =>
  !isFreeShift && clock(workEndTime) < clock(workStartTime)

/** When one day of work gives way to the next, in minutes: at midnight, or halfway between two shifts that last over it. */
export function dayBreak(scheme: WorkScheme) {
  if (!isNightShift(scheme)) return 0
  return Math.round((clock(scheme.workStartTime!) + clock(scheme.workEndTime!)) / 2)
}

/**
 * A night shift belongs to the day on which it begins. All times are told by a clock that was set back until none passes
 * midnight, so that nights count as days do.
 */
export function asDayShift<Options extends LeaveTimeOptions>(options: Options): Options {
  const late = dayBreak(options)
  if (!late) return options
  const moment = (text?: string) => timeText(momentOf(text) - late)
  const timeOfDay = (text?: string) => text && timeText(clock(text) - late + DAY).slice(11)
  return {
    ...options,
    startTime: moment(options.startTime),
    endTime: moment(options.endTime),
    workStartTime: timeOfDay(options.workStartTime),
    workEndTime: timeOfDay(options.workEndTime),
    restStartTime: timeOfDay(options.restStartTime),
    restEndTime: timeOfDay(options.restEndTime),
  }
}

/** A time that was worked out by that clock, as the usual one tells it. */
export const fromDayShift = (time: string, scheme: WorkScheme) => time && timeText(momentOf(time) + dayBreak(scheme))
