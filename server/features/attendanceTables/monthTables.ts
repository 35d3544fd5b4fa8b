import dayjs from 'dayjs'
import { download, get, type Feature, type MemberCall } from '../../feature'
import { sheetFile } from '../../sheet'
import { one, type State } from '../../state'
import { mainSeat, nameOf, ownPersons, userOf, type Person, type User } from '../account/people'
import { statusOf, type Request } from '../approvalFlow/requests'
import { checkOf } from '../approvals/signInChecks'
import { leave, leaveTypes, type Leave } from '../leave/leaves'
import { overtime } from '../leave/overtimes'
import { isWorkday, leavesOn, takesHours } from '../leave/workDays'
import { schemeOf } from '../organisation/attendanceSchemes'
import { datesIn, monthIn, type SignIn } from '../signIn/attendance'
import { dayOf } from '../signIn/shifts'
import { workplaceOf } from '../signIn/signInPlaces'
import { memberInView } from '../staff/staff'
import { minutesIn, workDaysIn } from '../teamSign/segments'
import { scopeOf } from './teamScope'

const ATTENDED = '√'

/** What a day is marked with. */
const dayCodes = { 出勤: ATTENDED, 缺勤: 'QQ', 加班: 'JB', ...Object.fromEntries(leaveTypes.map(({ name, code }) => [name, code])) }

/** Attendance month by month: of one person, and of everybody in a table. */
export const monthTables: Feature = {
  operations: [
    get('signed/workcontent', () => Object.entries(dayCodes).map(([Name, Code], index) => ({ ID: index + 1, Name, Code }))),
    get('v5/signed/mysigned', call => daysOf(call)),
    download('excel/mysigned', call => {
      const days = daysOf(call)
      return sheetFile(`考勤${monthIn(call)}`, [
        ['日期', '打卡地点', '签到', '签退', '工作内容'],
        ...days.flatMap(day => (day.signed ?? []).filter(({ SigedTime }) => SigedTime).map(({ proname, SigedTime, EndTime, str }) =>
          [day[0], proname, SigedTime.slice(11, 16), EndTime?.slice(11, 16) ?? '未签退', str])),
      ])
    }),

    get('v5/team-attendance/table', call => tableOf(call)),
    download('v5/team-attendance/export', call => {
      const { groups } = tableOf(call)
      return sheetFile(`团队考勤表${monthIn(call)}`, [
        ['部门', '姓名', '出勤天数', '本月工时(分钟)', '折合工日'],
        ...groups.flatMap(({ Name, user_data }) =>
          user_data.map(row => [Name, row.Name, row.attendance_day, row.work_minutes, row.work_days])),
      ])
    }),
  ],
}

const signInsIn = (state: State, persons: readonly Person[], month: string) =>
  state.signIns.filter(({ personId, startedAt }) => startedAt.startsWith(month) && persons.some(({ id }) => id === personId))

/** A month of the caller, or of a member whom the caller may see. */
function daysOf(call: MemberCall) {
  const { state, params } = call
  const id = params.number('userid', 0)
  const user: User = id && id !== call.user.id ? memberInView(call, id).user : call.user
  const month = monthIn(call)
  const persons = ownPersons(state, user)
  const signIns = signInsIn(state, persons, month)
  return datesIn(month).map(date => {
    const signed = signIns.filter(signIn => dayOf(signIn) === date).map(signIn => describe(state, signIn))
    const [off, overtime] = [leavesOn(state, persons, date), overtimesOn(state, persons, date)]
    const named = off.filter(type => !isInLieu(type)).map(({ name }) => name)
    const asked = leave.all(state).filter(request => !request.isWithdrawn && takesHours(state, persons, date, request))
    const records = [...signed, ...asked.map(request => describeLeave(state, request))]
    return {
      0: date,
      ...(records.length && { signed: records }),
      ...(named.length && { days_name: named.join('<br>') }),
      ...(off.some(isInLieu) && { tiaoxiuTime: off.find(isInLieu)!.name }),
      ...(overtime && { workovertime: [overtime], workovertime_name: `加班${overtime}小时` }),
    }
  })
}

/** A leave stands among the sign-ins, also while it waits or when it was rejected. */
function describeLeave(state: State, request: Request<Leave>) {
  const last = request.steps.filter(({ decision }) => decision).at(-1)
  return {
    is_check: statusOf(request),
    days: 1,
    code: one(leaveTypes, request.facts.typeId).code,
    content: last?.decision?.reason ?? '',
    managername: last ? nameOf(state, last.approverId) : '',
    proname: '',
    SigedTime: '',
    EndTime: '',
    str: '',
  }
}

/** The hours of the overtime that began on a day, or in a month. */
const overtimesOn = (state: State, persons: readonly Person[], date: string) => overtime.granted(state)
  .filter(({ applicantId, facts }) => persons.some(({ id }) => id === applicantId) && facts.from.startsWith(date))
  .reduce((sum, { facts }) => sum + facts.hours, 0)

const describe = (state: State, signIn: SignIn) => ({
  is_check: checkOf(state, signIn),
  days: 0,
  code: ATTENDED,
  content: signIn.check?.remark ?? '',
  managername: signIn.check?.checkerName ?? '',
  proname: workplaceOf(state, one(state.persons, signIn.personId)).name,
  SigedTime: signIn.startedAt,
  EndTime: signIn.end?.at,
  str: signIn.workRemark,
})

function tableOf(call: MemberCall) {
  const { state, params } = call
  const { persons: places, nodes, options } = scopeOf(call)
  const month = monthIn(call)

  const rows = [...new Set(places.map(place => userOf(state, place)))].flatMap(user => {
    const own = places.filter(place => userOf(state, place) === user)
    const signIns = signInsIn(state, own, month)
    const isLeftOut = !user.name.includes(params.text('search', '')) || (params.number('type', 0) === 1 && !signIns.length)
    return isLeftOut ? [] : { nodeId: mainSeat(state, own[0]!).nodeId, row: totalsOf(state, user, own, signIns, month) }
  })
  return {
    groups: [...nodes, { id: 0, name: '未分配部门' }]
      .map(({ id, name }) => ({ Name: name, user_data: rows.filter(({ nodeId }) => nodeId === id).map(({ row }) => row) }))
      .filter(({ user_data }) => user_data.length),
    ...options,
  }
}

function totalsOf(state: State, user: User, places: Person[], signIns: SignIn[], month: string) {
  const attended = new Set(signIns.map(dayOf))
  const finished = new Set(signIns.filter(({ end }) => end).map(dayOf))
  const off = datesIn(month).flatMap(date => leavesOn(state, places, date).map(({ id, code }) => ({ id, code, date })))
  const missed = missedDays(state, places[0]!, month, attended).filter(date => !off.some(leave => leave.date === date))
  const segments = signIns.filter(({ leaderPersonId }) => leaderPersonId)
  return {
    ID: user.id,
    Name: user.name,
    list: [
      ...missed.map(date => ({ SignedDate: date.slice(8), code: dayCodes.缺勤 })),
      ...off.map(({ date, code }) => ({ SignedDate: date.slice(8), code })),
    ],
    work_daily: Object.fromEntries([...attended].map(date => [date, { attend: 1 }])),
    quanqin_num: finished.size,
    attendance_day: attended.size,
    qq_num: missed.length,
    workovertime_num: overtimesOn(state, places, month),
    ...Object.fromEntries(Object.entries(leaveFields).map(([name, id]) => [name, off.filter(leave => leave.id === id).length])),
    work_minutes: minutesIn(segments),
    work_days: workDaysIn(segments),
  }
}

const leaveFields = { sj_num: 81, bj_num: 82, nj_num: 83, tx_num: 84, hj_num: 85, cj_num: 86, sangjia_num: 87 }
const isInLieu = ({ id }: { id: number }) => id === leaveFields.tx_num

/** The working days since somebody's first sign-in on which they didn't come. */
function missedDays(state: State, place: Person, month: string, attended: Set<string>) {
  const first = [...attended].sort()[0]
  if (!first || !schemeOf(state, place)) return []
  return datesIn(month).filter(date => date > first && !attended.has(date)
    && dayjs(date).isBefore(state.now(), 'day') && isWorkday(state, place, date))
}
