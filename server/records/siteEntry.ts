import { one, type State } from '../state'
import type { Project } from './organisation'
import type { Person } from './people'

/** What a newcomer still waits for: 1 the safety exam, 2 the approval, 4 the review by an administrator, 0 nothing. */
export type PendingStep = 0 | 1 | 2 | 4

export interface SiteEntry {
  id: number
  personId: number
  pending: PendingStep
  registeredAt: string
  /** Path of the entry video. */
  video?: string
}

export interface ExamAttempt {
  id: number
  personId: number
  projectId: number
  score: number
  isPassed: boolean
}

export const entryOf = (state: State, person: Person) => state.siteEntries.find(entry => entry.personId === person.id)

export const mustTakeExam = (state: State, person: Person, project: Project) =>
  project.needsExam && !state.examAttempts.some(attempt =>
    attempt.personId === person.id && attempt.projectId === project.id && attempt.isPassed)

/** Why somebody may not work in their project yet; empty when nothing stands in the way. */
export function entryObstacle(state: State, person: Person) {
  if (entryOf(state, person)?.pending) return '您的入职手续尚未办完，暂时不能签到'
  return mustTakeExam(state, person, one(state.projects, person.projectId)) ? '您还没有通过本项目的安全考试，暂时不能签到' : ''
}

/** Whoever is turned down belongs to the company no more. */
export function decideEntry(state: State, entry: SiteEntry, isApproved: boolean) {
  entry.pending = 0
  if (isApproved) return
  const { identityId } = one(state.persons, entry.personId)
  state.persons = state.persons.filter(({ id }) => id !== entry.personId)
  state.identities = state.identities.filter(({ id }) => id !== identityId || state.persons.some(person => person.identityId === id))
}
