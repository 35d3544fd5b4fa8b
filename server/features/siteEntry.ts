import { post, publicPost, type Feature } from '../feature'
import { Refusal } from '../refusal'
import { one, TIME, type State } from '../state'
import { storeFile } from './files'
import type { Project } from './organisation'
import { companyOf, ownPerson, type Person } from './people'

declare module '../state' {
  interface State {
    siteEntries: SiteEntry[]
    examAttempts: ExamAttempt[]
  }
}

/** What a newcomer still waits for: 1 the safety exam, 2 the approval, 4 the review by an administrator, 0 nothing. */
type PendingStep = 0 | 1 | 2 | 4

interface SiteEntry {
  id: number
  personId: number
  pending: PendingStep
  registeredAt: string
  /** Path of the entry video. */
  video?: string
}

interface ExamAttempt {
  id: number
  personId: number
  projectId: number
  score: number
  isPassed: boolean
}

export const siteEntry: Feature = {
  tables: ['siteEntries', 'examAttempts'],

  seed(state, { housing, managerOnSite, foremanOnSite, workerOnSite, guestOnSite, examinee, applicant, newcomer }) {
    const registeredAt = state.now().subtract(1, 'day').format(TIME)
    for (const [{ id: personId }, pending] of [[examinee, 1], [applicant, 2], [newcomer, 4]] as const) {
      state.add(state.siteEntries, { personId, pending, registeredAt })
    }
    // The approval only begins after the exam.
    for (const { id: personId } of [managerOnSite, foremanOnSite, workerOnSite, guestOnSite, applicant]) {
      state.add(state.examAttempts, { personId, projectId: housing.id, score: 92, isPassed: true })
    }
  },

  operations: [
    post('v5/exam/entry-exam-gate', ({ state, user, person, params }) => {
      const examinee = ownPerson(state, user, params.number('person_id', person.id))
      return { need_exam: mustTakeExam(state, examinee, one(state.projects, params.number('project_id'))) ? 1 : 0 }
    }),

    publicPost('v5/labor-entry/upload-video', async ({ state, params }) => {
      const entry = one(state.siteEntries, params.number('id'))
      if (companyOf(state, one(state.persons, entry.personId)).id !== params.number('company_id')) {
        throw new Refusal('该人员不在您的公司登记入场')
      }
      entry.video = (await storeFile(state, params.file('video'))).url
    }),
  ],
}

export const entryOf = (state: State, person: Person) => state.siteEntries.find(entry => entry.personId === person.id)

const mustTakeExam = (state: State, person: Person, project: Project) =>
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
  state.seats = state.seats.filter(({ personId }) => personId !== entry.personId)
  state.identities = state.identities.filter(({ id }) => id !== identityId || state.persons.some(person => person.identityId === id))
}
