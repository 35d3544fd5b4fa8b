import dayjs from 'dayjs'
import { download, get, type Feature, type MemberCall } from '../../feature'
import { sheetFile } from '../../sheet'
import { one, type State } from '../../state'
import { nameOf, ownPersons, userOf } from '../account/people'
import { Status, statusOf, type Request } from '../approvalFlow/requests'
import { leave, leaveTypes } from '../leave/leaves'
import { overtime } from '../leave/overtimes'
import { inWorkDays } from '../organisation/attendanceSchemes'
import { workplaceOf } from '../signIn/signInPlaces'
import { memberInView } from '../staff/staff'
import { scopeOf } from './teamScope'

/** How much leave and overtime there was: of a team, and of one person. */
export const leaveTables: Feature = {
  operations: [
    get('v5/team-attendance/nodes', call => scopeOf(call).options),
    get('v5/team-attendance/leave', call => teamRows(call, leave.granted(call.state))),
    get('v5/team-attendance/overtime', call => teamRows(call, overtime.granted(call.state))),
    download('v5/team-attendance/exportLeave', call => teamSheet('请假统计', teamRows(call, leave.granted(call.state)))),
    download('v5/team-attendance/exportOvertime', call => teamSheet('加班统计', teamRows(call, overtime.granted(call.state)))),

    get('dayoff/detail', call => {
      const requests = ofPerson(call, leave.all(call.state))
      const granted = requests.filter(request => statusOf(request) === Status.agreed)
      return {
        dayoff: requests.map(request => {
          const { AddDate, ...row } = ownRow(call.state, request)
          const { from, to, typeId } = request.facts
          return { ...row, AddDate, StartDate: from, EndDate: to, typename: one(leaveTypes, typeId).name, Answer: row.status }
        }),
        type: leaveTypes
          .map(({ id, name }) => ({ Name: name, ...lengthOf(call.state, granted.filter(({ facts }) => facts.typeId === id)) }))
          .filter(({ day, hour }) => day || hour),
      }
    }),
    get('workovertime/detail', call => {
      const requests = ofPerson(call, overtime.all(call.state))
      return {
        worktime: requests.map(request => {
          const { AddDate, ...row } = ownRow(call.state, request)
          return { ...row, AddTime: AddDate, StartTime: request.facts.from, EndTime: request.facts.to }
        }),
        ...lengthOf(call.state, requests.filter(request => statusOf(request) === Status.agreed)),
      }
    }),
    download('excel/dayoffdetail', call => sheetFile('请假统计', [
      ['项目名称', '请假类型', '开始时间', '结束时间', '小时'],
      ...ofPerson(call, leave.all(call.state)).map(request => {
        const { from, to, hours, typeId } = request.facts
        return [ownRow(call.state, request).proname, one(leaveTypes, typeId).name, from, to, hours]
      }),
    ])),
  ],
}

interface Stretch {
  from: string
  to: string
  hours: number
}

/** All that one person had. */
function lengthOf(state: State, requests: readonly Request<Stretch>[]) {
  const [first] = requests
  const hours = requests.reduce((sum, { facts }) => sum + facts.hours, 0)
  return first ? inWorkDays(state, one(state.persons, first.applicantId), hours) : { day: 0, hour: 0 }
}

/** Periods are days, months or years, written as far as they go. */
const isWithin = ({ params }: MemberCall, { from }: Stretch) => {
  const [first, last] = [params.text('starttime'), params.text('endtime')]
  return from.slice(0, first.length) >= first && from.slice(0, last.length) <= last
}

function teamRows(call: MemberCall, requests: Request<Stretch>[]) {
  const { state } = call
  const { persons } = scopeOf(call)
  return requests.filter(({ applicantId, facts }) => isWithin(call, facts) && persons.some(({ id }) => id === applicantId))
    .map(({ applicantId, facts }) => {
      const person = one(state.persons, applicantId)
      const { id, name } = userOf(state, person)
      const [startime, endtime] = [`${facts.from}:00`, `${facts.to}:00`]
      const length = inWorkDays(state, person, facts.hours)
      return { userid: id, username: name, proname: workplaceOf(state, person).name, startime, endtime, ...length }
    })
}

const teamSheet = (name: string, rows: ReturnType<typeof teamRows>) => sheetFile(name, [
  ['姓名', '项目名称', '开始时间', '结束时间', '天', '小时'],
  ...rows.map(({ username, proname, startime, endtime, day, hour }) => [username, proname, startime, endtime, day, hour]),
])

function ofPerson<Facts extends Stretch>(call: MemberCall, requests: Request<Facts>[]) {
  const id = call.params.number('userid')
  const user = id === call.user.id ? call.user : memberInView(call, id).user
  const own = ownPersons(call.state, user).map(({ id }) => id)
  return requests.filter(({ applicantId, facts, isWithdrawn }) => !isWithdrawn && own.includes(applicantId) && isWithin(call, facts))
}

function ownRow(state: State, request: Request<Stretch & { reason: string }>) {
  const { applicantId, facts, steps, askedAt } = request
  return {
    AddDate: dayjs(askedAt).format('YYYY-MM-DD HH:mm:ss'),
    proname: workplaceOf(state, one(state.persons, applicantId)).name,
    ...lengthOf(state, [request]),
    status: statusOf(request),
    username: nameOf(state, steps.at(-1)!.approverId),
    Content: facts.reason,
  }
}
