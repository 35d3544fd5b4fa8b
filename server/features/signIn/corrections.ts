import dayjs from 'dayjs'
import { get, post, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, nameOf, ownPersons, userOf, type Person } from '../account/people'
import { withdraw } from '../approvalFlow/decisions'
import { chosenSteps } from '../approvalFlow/flowForms'
import { lastDecision, placeOf, requestsOf, rowOf, statusOf, type Request } from '../approvalFlow/requests'
import { contentNames, personAt } from './ownSignIn'
import { dayOf, isAtWork, isForgotten } from './shifts'
import { workplaceOf } from './signInPlaces'

/** A day without a sign-in, or a sign-in without its end. */
interface Correction {
  /** The applicant at the place where they worked, which may be another than the one they apply from. */
  workerId: number
  /** 0 the whole day, 1 the end alone. */
  type: number
  /** The one whose end is missing. */
  shiftId?: number
  from: string
  to: string
  reason: string
  contentIds: number[]
}

export const correction = requestsOf<Correction>({
  name: '补卡',
  count: 'signedmend_count',
  messages: { forApprover: 18, forApplicant: 19 },
  steps: (call, applicant) => chosenSteps(call, applicant, 3),
  read: ({ state, user, params }, applicant) => {
    const type = params.number('type')
    const times = { from: type ? '' : `${params.text('starttime')}:00`, to: `${params.text('endtime')}:00` }
    if (times.from >= times.to) throw new Refusal('开始时间需早于结束时间')
    const projectId = params.number('category') === 2 ? params.number('proid') : 0
    const worker = personAt(state, user, companyOf(state, applicant).id, projectId)
    const shiftId = type ? openShift(state, worker, times.to).id : undefined
    return { workerId: worker.id, shiftId, type, ...times, reason: params.text('content'), contentIds: params.numbers('mainid') }
  },
  show: ({ facts, askedAt, steps }, state) => {
    const worker = one(state.persons, facts.workerId)
    const { projectId } = worker
    return {
      ...placeOf(state, worker),
      AddTime: askedAt,
      proname: workplaceOf(state, worker).name,
      Type: facts.type,
      StartTime: facts.from,
      EndTime: facts.to,
      Content: facts.reason,
      manager_content: lastDecision({ steps })?.reason ?? '',
      mainids: facts.contentIds.join(),
      workcontent: contentNames(state, facts.contentIds).map(name => ({ name })),
      ...(projectId ? { ProjectID: projectId } : { company_id: companyOf(state, worker).id }),
    }
  },
  /** The day is as if it had been signed rightly. */
  grant: ({ facts }, state) => {
    const person = one(state.persons, facts.workerId)
    const office = workplaceOf(state, person).office?.position ?? { longitude: 0, latitude: 0 }
    const end = { at: facts.to, from: office, isTransfer: false, isOutOfRange: false }
    if (facts.shiftId) {
      const shift = state.signIns.find(({ id }) => id === facts.shiftId)
      // Another correction may have taken its place by now.
      if (shift) shift.end = end
      return
    }
    const ofDay = state.signIns.filter(shift => dayOf(shift) === facts.from.slice(0, 10)
      && one(state.persons, shift.personId).identityId === person.identityId)
    // Whoever is at work by now goes on from there.
    const running = ofDay.find(shift => isAtWork(state, shift) && shift.startedAt < facts.to)
    if (running && facts.to < state.now().format(TIME)) running.startedAt = facts.to
    // Nobody works the same hours twice: the day takes the place of what was forgotten on it, or signed at those hours.
    const replaced = ofDay.filter(shift => isForgotten(state, shift)
      || (shift.startedAt < facts.to && (!shift.end || shift.end.at > facts.from)))
    state.signIns = state.signIns.filter(shift => !replaced.includes(shift))
    state.add(state.signIns, {
      personId: person.id,
      projectId: person.projectId,
      leaderPersonId: (running ?? replaced.at(-1))?.leaderPersonId,
      startedAt: facts.from,
      startedFrom: office,
      workRemark: contentNames(state, facts.contentIds).join('，'),
      workContentIds: facts.contentIds,
      end,
    })
  },
})

/** What somebody was working on at a time and hasn't ended, at whichever of their places, a night shift included. */
function openShift(state: State, person: Person, at: string) {
  if (at > state.now().format(TIME)) throw new Refusal('签退时间不能晚于现在')
  const own = ownPersons(state, userOf(state, person))
  const open = state.signIns.filter(({ personId, end }) => !end && own.some(({ id }) => id === personId))
  const shift = open.filter(({ startedAt }) => startedAt < at && dayjs(at).diff(startedAt, 'hour') < 24).at(-1)
  if (shift) return shift
  const other = open.at(-1)
  throw new Refusal(other
    ? `您未签退的签到是${dayjs(other.startedAt).format('M月D日 HH:mm')}，请填写之后24小时内的签退时间`
    : '没有未签退的签到记录')
}

/** People ask that a day be noted as they worked it. */
export const corrections: Feature = {
  operations: [
    post('v5/signedmend/add', correction.ask),
    get('v5/signedmend/mylist', call => {
      const text = call.params.text('search', '')
      return correction.listOwn(call, ({ facts }) =>
        [facts.reason, workplaceOf(call.state, one(call.state.persons, facts.workerId)).name].some(searched => searched.includes(text)))
    }),
    post('v5/signedmend/revoke', withdraw),
    get('v5/signedmend/examine', correction.listToDecide),
    get('signedmend/one', call => describeOlder(call.state, correction.seen(call, call.params.number('id')))),
  ],
}

const describeOlder = (state: State, request: Request<Correction>) => {
  const { approverId } = request.steps.filter(({ decision }) => decision).at(-1) ?? request.steps[0]!
  return {
    ...rowOf(state, request),
    id: request.id,
    Status: statusOf(request),
    applicant_name: nameOf(state, request.applicantId),
    username: nameOf(state, approverId),
  }
}
