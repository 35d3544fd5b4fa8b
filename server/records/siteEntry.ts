import type { State } from '../state'
import type { Project } from './organisation'
import type { Person } from './people'

/** What a newcomer still waits for: 1 the safety exam, 2 the approval, 4 the review by an administrator, 0 nothing. */
export type PendingStep = 0 | 1 | 2 | 4

export interface SiteEntry {
  id: number
  personId: number
  pending: PendingStep
  registeredAt: string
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
