import { paged, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { isInView, userOf, type Person } from '../account/people'
import { mayUse } from '../organisation/menu'
import type { SignIn } from '../signIn/attendance'
import { workedMinutes } from '../signIn/shifts'
import { departmentOf } from '../staff/staff'

declare module '../signIn/attendance' {
  interface SignIn {
    /** Whether the worker was on duty: with the hours, or with a reason against it. */
    review?: { isOnDuty: boolean; hours: number; remark: string; reviewer: string }
  }
}

/** The shifts that workers signed for with a crew's code are looked through afterwards. */
export const dutyReviews: Feature = {
  seed(state, { manager }) {
    const shifts = state.signIns.filter(({ leaderPersonId, end }) => leaderPersonId && end)
    // The last two still wait.
    for (const shift of shifts.slice(0, -2)) {
      shift.review = { isOnDuty: true, hours: proposed(shift), remark: '', reviewer: manager.name }
    }
  },

  operations: [
    post('v5/signed-labourer-record/getList', call => {
      const { state, params } = call
      const isReviewed = params.number('status') === 1
      const rows = shiftsFor(call).filter(({ review }) => Boolean(review) === isReviewed).map(signIn => {
        const worker = one(state.persons, signIn.personId)
        const { review, startedAt, startedFrom, end, workRemark } = signIn
        return {
          id: signIn.id,
          username: userOf(state, worker).name,
          department_name: departmentOf(state, worker),
          create_time: startedAt,
          project_name: one(state.projects, signIn.projectId).name,
          signed_time: startedAt,
          signed_end_time: end!.at,
          signed_position: startedFrom,
          signed_end_position: end!.from,
          sign_type: '班组签到',
          work_remark: workRemark,
          work_duty_hour: proposed(signIn),
          examine_username: review?.reviewer ?? '',
          status_name: review && (review.isOnDuty ? '在岗' : '未在岗'),
          duty_time: review && (review.isOnDuty ? `${review.hours}小时` : '--'),
          remark: review?.remark,
          approval_type: 'team_signed',
        }
      })
      const searched = params.text('search_type', 'name') === 'name' ? 'username' : 'department_name'
      return paged(rows.filter(row => row[searched].includes(params.text('name', ''))), params)
    }),
    post('v5/signed-labourer-record/batchExamine', call => {
      const { params } = call
      const shifts = params.numbers('id').map(id => one(shiftsFor(call), id))
      if (shifts.some(({ review }) => review)) throw new Refusal('记录已审批')
      const isOnDuty = params.number('status') === 2
      const hours = isOnDuty ? params.numbers('duty_time') : []
      if (isOnDuty && shifts.some((_, index) => !((hours[index] ?? -1) >= 0))) throw new Refusal('在岗时长不正确')
      const remark = isOnDuty ? '' : params.text('remark')
      for (const [index, shift] of shifts.entries()) {
        shift.review = { isOnDuty, hours: hours[index] ?? 0, remark, reviewer: call.user.name }
      }
    }),
    post('v5/signed-labourer-record/edit', call => {
      const { review } = one(shiftsFor(call), call.params.number('id'))
      if (!review) throw new Refusal('记录还没有审批')
      review.hours = call.params.number('duty_time')
      review.isOnDuty = true
    }),
  ],
}

const proposed = (signIn: SignIn) => Math.round(workedMinutes(signIn) / 6) / 10

const mayReview = (state: State, approver: Person) => mayUse(state, approver, 'shigongpersonsignedexamine')

/** Newest first. */
const shiftsBelow = (state: State, approver: Person) => state.signIns
  .filter(({ leaderPersonId, end, personId }) => leaderPersonId && end && isInView(state, approver, one(state.persons, personId)))
  .reverse()

function shiftsFor({ state, person }: MemberCall) {
  if (!mayReview(state, person)) throw new Refusal('您没有审查在岗的权限')
  return shiftsBelow(state, person)
}

export const shiftsToReview = (state: State, approver: Person) =>
  (mayReview(state, approver) ? shiftsBelow(state, approver).filter(({ review }) => !review) : [])
