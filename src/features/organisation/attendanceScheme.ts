import { givenNumber, listIn, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { OrgType } from './orgNode'
import {
  calcWorkHours, getTimeValidateError, hhmmToHours, hhmmToMinutes, hoursToHhmm, minutesToHhmm, toHhmm, type ShiftTimes,
} from './WorkHoursMath'

/** There is a third kind, which the app treats as a fixed shift and leaves as it is. */
export const WorkType = { fixed: 0, free: 1 } as const

/** The attendance rules of a department or post, as the server keeps them. */
export interface AttendanceScheme extends Partial<ShiftTimes> {
  worktype?: Numeric
  /** What counts as one day of work. */
  hour?: Numeric | null
  /** 1 Monday to 7 Sunday. */
  days?: number[] | null
  auto_holiday?: number
  /** In minutes; empty when lateness isn't judged. */
  late_time?: Numeric | null
  /** In hours. */
  absent_time?: Numeric | null
  no_sign_out_notify?: number | null
  notify_time?: string | null
  /** `null` for a scheme of the node's own. */
  inherit_source?: unknown
}

/** The scheme as it is edited: all times and limits as "HH:mm", or empty. */
export interface SchemeForm extends ShiftTimes {
  worktype: number
  hour: Numeric
  days: number[]
  auto_holiday: number
  late_time: string
  absent_time: string
  no_sign_out_notify: number
  notify_time: string
}

export interface EditedScheme {
  form: SchemeForm
  loaded: Readonly<SchemeForm>
  /** Not what a node above it hands down. */
  isOwn: boolean
}

/** The node whose scheme is meant; only nodes of a project's tree name a project. */
export const schemePlace = (
  { node_id, org_type, project_id }: { node_id: Id; org_type: OrgType; project_id?: Id },
) => ({ node_id, org_type, project_id: org_type === OrgType.project ? project_id : 0 })

type SchemePlace = ReturnType<typeof schemePlace>

export async function readScheme(place: SchemePlace): Promise<EditedScheme> {
  const scheme = settingsOf(await api.attendanceNodeInfo<AttendanceScheme>({ ...place, resolve_inherit: 1 }))
  const loaded = readForm(scheme)
  return { form: { ...loaded }, loaded, isOwn: scheme.inherit_source === null }
}

export function readForm(scheme: AttendanceScheme): SchemeForm {
  const worktype = Number(scheme.worktype)
  return {
    worktype: [0, 1, 2].includes(worktype) ? worktype : WorkType.fixed,
    hour: Number(scheme.hour) > 0 ? Number(scheme.hour) : 10,
    days: listIn(scheme.days).map(Number),
    auto_holiday: Number(scheme.auto_holiday ?? 0),
    starttime: toHhmm(scheme.starttime),
    endtime: toHhmm(scheme.endtime),
    reststarttime: toHhmm(scheme.reststarttime),
    restendtime: toHhmm(scheme.restendtime),
    late_time: minutesToHhmm(scheme.late_time),
    absent_time: hoursToHhmm(scheme.absent_time),
    no_sign_out_notify: givenNumber(scheme.no_sign_out_notify) ?? 1,
    notify_time: toHhmm(scheme.notify_time) || '21:00',
  }
}

/** The app can't set a night shift, nor reckon its hours, but leaves one alone that was set elsewhere. */
const keepsNightShift = ({ form, loaded }: EditedScheme) => getTimeValidateError(loaded) !== ''
  && (['starttime', 'endtime', 'reststarttime', 'restendtime'] as const).every(name => form[name] === loaded[name])

/** The hours of a fixed shift; nothing while its times aren't set. */
export const shiftHours = (scheme: EditedScheme) =>
  keepsNightShift(scheme) ? Number(scheme.loaded.hour) : calcWorkHours(scheme.form)

/** What keeps the scheme from being saved; the empty text when nothing does. */
export function schemeProblem(scheme: EditedScheme) {
  const { form } = scheme
  const isFree = form.worktype === WorkType.free
  const timeProblem = isFree || keepsNightShift(scheme) ? '' : getTimeValidateError(form)
  if (timeProblem) return timeProblem
  if (form.no_sign_out_notify && !form.notify_time) return '请设置通知时间'
  return isFree && !(Number(form.hour) > 0) ? '请填写大于0的工日折算小时' : ''
}

export function schemePayload(scheme: EditedScheme) {
  const { form } = scheme
  const isFree = form.worktype === WorkType.free
  return {
    ...form,
    auto_holiday: isFree ? 0 : form.auto_holiday,
    late_time: form.late_time && hhmmToMinutes(form.late_time),
    absent_time: form.absent_time && hhmmToHours(form.absent_time),
    hour: isFree ? Number(form.hour) : shiftHours(scheme),
  }
}

export const saveScheme = (place: SchemePlace, scheme: EditedScheme) =>
  api.attendanceNodeSave({ ...place, ...schemePayload(scheme) })

export const deleteScheme = (place: SchemePlace) => api.attendanceNodeDelete(place)
