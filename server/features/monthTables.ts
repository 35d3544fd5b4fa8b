/*
 * Derives the attendance of a month from the recorded sign-ins and stores nothing itself. daysOf
 * lists one person's days, and tableOf gives totals for each user of a company or project, grouped
 * by department. Both exports reuse these two functions, so a sheet holds the same data and obeys
 * the same permissions as the page. The month travels as a text prefix made by monthIn, which
 * signInsIn matches against the start times.
 */
import dayjs from 'dayjs'
import { download, get, type Feature, type MemberCall } from '../feature'
import { Refusal } from '../refusal'
import { sheetFile } from '../sheet'
import { one, type State } from '../state'
import { dayOf, type SignIn } from './attendance'
import { schemeOf } from './attendanceSchemes'
import { mayUse } from './menu'
import { projectsInView } from './memberProjects'
import { companyOf, isEmployed, mainSeat, ownPersons, userOf, type Person, type User } from './people'
import { minutesIn, workDays } from './segments'
import { workplaceOf } from './signInPlaces'
import { memberInView } from './staff'

const ATTENDED = '√'

/** What a day is marked with. */
const dayCodes = { 出勤: ATTENDED, 缺勤: 'QQ', 加班: 'JB', 事假: 'SJ', 病假: 'BJ', 调休: 'TX', 年假: 'NJ', 婚假: 'HJ', 产假: 'CJ', 丧假: 'SA' }

/** Attendance month by month: of one person, and of everybody in a table. */
export const monthTables: Feature = {
  operations: [
    get('signed/workcontent', () => Object.entries(dayCodes).map(([Name, Code], index) => ({ ID: index + 1, Name, Code }))),
    get('v5/signed/mysigned', call => daysOf(call)),
    download('excel/mysigned', call => {
      const days = daysOf(call)
      return sheetFile(`考勤${monthIn(call)}`, [
        ['日期', '打卡地点', '签到', '签退', '工作内容'],
        ...days.flatMap(day => (day.signed ?? []).map(({ proname, SigedTime, EndTime, str }) =>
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

/**
 * The month is padded because it is compared as text: 3 becomes 03, and without that no start time
 * in March would match.
 */
const monthIn = ({ params }: MemberCall) => `${params.text('year')}-${params.text('month').padStart(2, '0')}`

/**
 * A sign-in belongs to the month in which it started, also when it ended in the next one.
 */
const signInsIn = (state: State, persons: readonly Person[], month: string) =>
  state.signIns.filter(({ personId, startedAt }) => startedAt.startsWith(month) && persons.some(({ id }) => id === personId))

/** A month of the caller, or of a member whom the caller may see. */
function daysOf(call: MemberCall) {
  const { state, params } = call
  const id = params.number('userid', 0)
  // No id, 0 or the caller's own id gives the caller's month; any other must pass memberInView.
  const user: User = id && id !== call.user.id ? memberInView(call, id).user : call.user
  const month = monthIn(call)
  const signIns = signInsIn(state, ownPersons(state, user), month)
  return Array.from({ length: dayjs(`${month}-01`).daysInMonth() }, (_, index) => {
    const date = `${month}-${String(index + 1).padStart(2, '0')}`
    const signed = signIns.filter(signIn => dayOf(signIn) === date)
    // The date stands under the key 0, which the export reads as day[0]. For a day without
    // sign-ins the spread adds nothing, so `signed` is absent rather than empty.
    return { 0: date, ...(signed.length && { signed: signed.map(signIn => describe(state, signIn)) }) }
  })
}

const describe = (state: State, { personId, startedAt, end, workRemark, isAnomaly }: SignIn) => ({
  is_check: isAnomaly ? 0 : 1,
  days: 0,
  code: ATTENDED,
  content: '',
  managername: '',
  proname: workplaceOf(state, one(state.persons, personId)).name,
  SigedTime: startedAt,
  EndTime: end?.at,
  str: workRemark,
})

function tableOf(call: MemberCall) {
  const { state, person, params } = call
  if (!mayUse(state, person, 'tuanduikaoqinbiaochaxun')) throw new Refusal('您没有查看团队考勤表的权限')
  const company = companyOf(state, person)
  const projects = projectsInView(state, person)
  const projectId = params.number('project_id', 0)
  if (projectId && !projects.some(({ id }) => id === projectId)) throw new Refusal('您无权查看该项目')

  // Merging counts only when no project is chosen. Without it, project 0 selects just the places
  // that belong to no project; with it, places throughout the company are taken together.
  const isMerged = !projectId && params.number('merge', 0) === 1
  const isInScope = (other: Person) => isMerged || other.projectId === projectId
  // These are places, not people: somebody with two places in scope appears twice here and is
  // brought down to one row below.
  const places = state.persons.filter(other => isEmployed(state, other) && companyOf(state, other) === company && isInScope(other))
  const month = monthIn(call)
  const nodeIds = params.text('node_ids', '').split(',').filter(Boolean).map(Number)
  const nodeOf = (other: Person) => mainSeat(state, other).nodeId

  // The Set compares users by reference, so it relies on userOf giving the same object for each
  // place of a user.
  const rows = [...new Set(places.map(place => userOf(state, place)))].flatMap(user => {
    const own = places.filter(place => userOf(state, place) === user)
    const signIns = signInsIn(state, own, month)
    // An empty search matches every name. The department filter accepts a user if one of their
    // places in scope matches, although the row is grouped under the first place. Type 1 drops
    // those without a sign-in in the month.
    const isLeftOut = !user.name.includes(params.text('search', ''))
      || (nodeIds.length && !own.some(place => nodeIds.includes(nodeOf(place))))
      || (params.number('type', 0) === 1 && !signIns.length)
    // `own` can't be empty, since each user was found through one of these places. The first place
    // decides the department and the attendance scheme, while sign-ins of all the places in scope
    // are counted.
    return isLeftOut ? [] : { nodeId: nodeOf(own[0]!), row: totalsOf(state, user, own[0]!, signIns, month) }
  })
  // The departments offered are taken before the search and the filters, so a narrow search
  // doesn't shrink the list of choices.
  const nodes = state.nodes.filter(({ id }) => places.some(place => nodeOf(place) === id))
  return {
    groups: [...nodes, { id: 0, name: '未分配部门' }]
      .map(({ id, name }) => ({ Name: name, user_data: rows.filter(({ nodeId }) => nodeId === id).map(({ row }) => row) }))
      .filter(({ user_data }) => user_data.length),
    org_nodes: nodes.map(({ id, name }) => ({ id, name })),
    projects: projects.map(({ id, name }) => ({ project_id: id, name })),
  }
}

function totalsOf(state: State, user: User, place: Person, signIns: SignIn[], month: string) {
  // Days are counted, not sign-ins: two shifts on one day make one day of attendance.
  const attended = new Set(signIns.map(dayOf))
  const finished = new Set(signIns.filter(({ end }) => end).map(dayOf))
  const missed = missedDays(state, place, month, attended)
  // Only sign-ins with a leader count towards the working time, whereas the days of attendance
  // include the others too. A user can thus have days but 0 minutes.
  const minutes = minutesIn(signIns.filter(({ leaderPersonId }) => leaderPersonId))
  return {
    ID: user.id,
    Name: user.name,
    list: missed.map(date => ({ SignedDate: date.slice(8), code: dayCodes.缺勤 })),
    work_daily: Object.fromEntries([...attended].map(date => [date, { attend: 1 }])),
    quanqin_num: finished.size,
    attendance_day: attended.size,
    qq_num: missed.length,
    work_minutes: minutes,
    work_days: workDays(minutes),
  }
}

/** The working days since somebody's first sign-in on which they didn't come. */
function missedDays(state: State, place: Person, month: string, attended: Set<string>) {
  // Dates in this form sort correctly as text. `attended` covers the month asked for, so counting
  // starts anew with the first sign-in of each month, and a month without any has no missed days.
  const first = [...attended].sort()[0]
  if (!first) return []
  // Without a scheme no day is a working day, so nothing is missed.
  const workingDays = schemeOf(state, place)?.days ?? []
  const days = Array.from({ length: dayjs(`${month}-01`).daysInMonth() }, (_, index) => dayjs(`${month}-01`).add(index, 'day'))
  // Sunday is 0 in dayjs but 7 in the scheme. Today is left out, as it isn't over. With work from
  // Monday to Friday, sign-ins on Wednesday the 8th and Friday the 10th, and today Tuesday the
  // 14th, the 9th and the 13th are missed.
  return days
    .filter(day => day.isBefore(state.now(), 'day') && (workingDays as number[]).includes(day.day() || 7))
    .map(day => day.format('YYYY-MM-DD'))
    .filter(date => date > first && !attended.has(date))
}
