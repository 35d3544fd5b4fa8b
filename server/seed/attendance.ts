import type { Dayjs } from 'dayjs'
import { TIME } from '../records/attendance'
import type { Person } from '../records/people'
import type { State } from '../state'
import type { Places } from './organisation'
import type { People } from './people'

export function seedAttendance(state: State, { housing }: Places, people: People) {
  const { managerOnSite, workerOnSite, guestOnSite } = people
  const now = state.now()

  const signIn = (person: Person, start: Dayjs, workRemark: string, end?: Dayjs, leader?: Person) =>
    state.add(state.signIns, {
      personId: person.id,
      projectId: housing.id,
      startedAt: start.format(TIME),
      startedFrom: housing.position,
      workRemark,
      ...(leader && { leaderPersonId: leader.id }),
      ...(end && { end: { at: end.format(TIME), from: housing.position, isTransfer: false, isOutOfRange: false } }),
    })

  for (let daysAgo = 14; daysAgo > 0; daysAgo--) {
    const day = now.subtract(daysAgo, 'day').startOf('day')
    if (day.day() === 0) continue
    const [morning, evening] = [day.hour(6).minute(50 + daysAgo % 9), day.hour(17).minute(35 + daysAgo)]
    signIn(managerOnSite, morning, '现场管理', evening)
    signIn(guestOnSite, morning, '', evening, managerOnSite)
    // Ill for two days.
    if (daysAgo !== 4 && daysAgo !== 5) signIn(workerOnSite, morning, '钢筋绑扎', evening)
  }

  const hoursAgo = (hours: number) => {
    const time = now.subtract(hours, 'hour')
    return time.isSame(now, 'day') ? time : now.startOf('day')
  }
  signIn(managerOnSite, hoursAgo(3), '现场管理')
  signIn(guestOnSite, hoursAgo(2), '', undefined, managerOnSite)

  state.add(state.signInReports, {
    reporterId: workerOnSite.id,
    content: '上周六木工班加班到晚上八点，只按一个工日记，应该记一点二个工日。',
    filedAt: now.subtract(30, 'hour').format(TIME),
    readBy: [],
  })
}
