import dayjs from 'dayjs'
import { get, post, Reply, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { isInView, userOf, type Person } from '../account/people'
import { schemeOf } from '../organisation/attendanceSchemes'
import { mayUse } from '../organisation/menu'
import type { Point } from '../organisation/organisation'
import { datesIn, monthIn, type SignIn } from '../signIn/attendance'
import { dayOf } from '../signIn/shifts'
import { workplaceOf } from '../signIn/signInPlaces'
import { departmentOf, memberInView } from '../staff/staff'

declare module '../signIn/attendance' {
  interface SignIn {
    /** What somebody has said about a sign-in that was out of the ordinary. */
    check?: { isAgreed: boolean; remark: string; checkerName: string }
  }
}

/** Whoever came late, left early or signed in from afar needs somebody to agree. */
export const signInChecks: Feature = {
  seed(state, { workerOnSite }) {
    const [first, second] = state.signIns.filter(({ personId }) => personId === workerOnSite.id).slice(-2)
    first!.isAnomaly = true
    second!.startedAt = `${dayOf(second!)} 07:42:10`
  },

  operations: [
    get('signed/getusersigned', call => {
      const { state, person, params } = call
      const persons = new Set(signInsToCheck(state, person).filter(({ startedAt }) => startedAt.startsWith(monthIn(call)))
        .map(({ personId }) => one(state.persons, personId)))
      const members = [...persons].map(person => ({ person, user: userOf(state, person) }))
        .filter(({ user }) => user.name.includes(params.text('search', '')))
        .map(({ person, user }) => ({ department: departmentOf(state, person), UserID: user.id, username: user.name }))
      if (person.projectId) return { is_office: 0, user_data: members }
      const departments = [...new Set(members.map(({ department }) => department))]
      return {
        is_office: 1,
        user_data: departments.map((Name, index) =>
          ({ ID: index + 1, Name, user_data: members.filter(({ department }) => department === Name) })),
      }
    }),
    post('signed/modifyuserpost', call => {
      const users = call.params.numbers('userid')
      const waiting = signInsToCheck(call.state, call.person).filter(({ personId, startedAt }) =>
        startedAt.startsWith(monthIn(call)) && users.includes(userOf(call.state, one(call.state.persons, personId)).id))
      check(call, waiting, true)
      return new Reply(null, { message: '审核成功' })
    }),

    get('signed/mysigned', call => {
      const { state, params } = call
      const { user } = memberInView(call, params.number('userid'))
      const month = monthIn(call)
      const signIns = state.signIns.filter(({ personId, startedAt, leaderPersonId }) =>
        !leaderPersonId && startedAt.startsWith(month) && userOf(state, one(state.persons, personId)) === user)
      return datesIn(month).map(date => {
        const signed = signIns.filter(signIn => dayOf(signIn) === date).map(signIn => describe(state, signIn))
        return { 0: date, ...(signed.length && { signed }) }
      })
    }),
    get('signed/timedata', call => {
      const scheme = schemeOf(call.state, memberInView(call, call.params.number('userid')).person)
      return { attendance: scheme && { addtime: scheme.starttime, endtime: scheme.endtime } }
    }),
    post('v5/signed/check', call => {
      const waiting = signInsToCheck(call.state, call.person)
      check(call, call.params.numbers('ids').map(id => one(waiting, id)), true)
    }),
    post('signed/disagree', call => {
      const { state, person, params } = call
      const user = one(state.users, params.number('userid'))
      check(call, signInsToCheck(state, person).filter(signIn =>
        dayOf(signIn) === params.text('starttime') && userOf(state, one(state.persons, signIn.personId)) === user), false)
    }),
    post('signed/savetimesigned', ({ state, person, params }) => {
      const signIn = one(signInsToCheck(state, person), params.number('id'))
      params.text('remarktime')
      const at = `${params.text(params.has('sigedtime') ? 'sigedtime' : 'endtime')}:00`
      const [start, end] = params.has('sigedtime') ? [at, signIn.end?.at] : [signIn.startedAt, at]
      if (end && end <= start) throw new Refusal('签退时间需晚于签到时间')
      signIn.startedAt = start
      if (end) signIn.end = { from: signIn.startedFrom, isTransfer: false, isOutOfRange: false, ...signIn.end, at: end }
    }),
  ],
}

/** How many seconds somebody was late, and left too early. */
function missedSeconds(state: State, { personId, startedAt, end }: SignIn) {
  const scheme = schemeOf(state, one(state.persons, personId))
  if (!scheme || scheme.worktype === 1) return { late: 0, early: 0 }
  const at = (time: string) => `${startedAt.slice(0, 10)} ${time}`
  return {
    late: Math.max(0, dayjs(startedAt).diff(at(scheme.starttime), 'second')),
    early: end ? Math.max(0, dayjs(at(scheme.endtime)).diff(end.at, 'second')) : 0,
  }
}

/** 0 waits, 1 is in order or was agreed to, 2 was rejected. */
export function checkOf(state: State, signIn: SignIn) {
  if (signIn.check) return signIn.check.isAgreed ? 1 : 2
  if (signIn.leaderPersonId) return 1
  const { late, early } = missedSeconds(state, signIn)
  return signIn.isAnomaly || signIn.end?.isOutOfRange || late || early ? 0 : 1
}

/** Nobody decides about themselves. */
export const signInsToCheck = (state: State, approver: Person) => !mayUse(state, approver, 'qiandaoshenpi') ? []
  : state.signIns.filter(signIn => {
      const person = one(state.persons, signIn.personId)
      return checkOf(state, signIn) === 0 && person.identityId !== approver.identityId && isInView(state, approver, person)
    })

function check({ user, params }: MemberCall, signIns: SignIn[], isAgreed: boolean) {
  if (!signIns.length) throw new Refusal('没有待审核的签到')
  for (const signIn of signIns) signIn.check = { isAgreed, remark: params.text('content', ''), checkerName: user.name }
}

function describe(state: State, signIn: SignIn) {
  const { id, personId, startedAt, startedFrom, end, workRemark, isAnomaly, leaderPersonId } = signIn
  const { late, early } = missedSeconds(state, signIn)
  const place = workplaceOf(state, one(state.persons, personId))
  const positionText = ({ latitude, longitude }: Point) => JSON.stringify({ Latitude: latitude, Longitude: longitude })
  const whereabouts = (isFar?: boolean) => ({
    anomaly_reason: isFar ? '不在签到范围内' : '',
    signed_address: isFar ? '' : place.office?.address ?? '',
  })
  return {
    ID: id,
    str: workRemark || (leaderPersonId ? '班组签到' : '自动签到'),
    SigedTime: startedAt,
    EndTime: end?.at ?? '',
    start_abnormal: late ? 1 : 0,
    start_time: late,
    end_abnormal: early ? 1 : 0,
    end_time: early,
    Position: positionText(startedFrom),
    EndPosition: end ? positionText(end.from) : '',
    position: { am_position: whereabouts(isAnomaly), pm_position: end ? whereabouts(end.isOutOfRange) : {} },
    proname: place.name,
    is_check: checkOf(state, signIn),
  }
}
