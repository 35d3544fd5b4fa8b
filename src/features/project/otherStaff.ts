import { addOnce } from '@/common/addOnce'
import { isSet, listIn, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import type { OtherStaffChoice } from './olderProject'

export interface StaffMember {
  id: number
  name: string
  is_checked?: boolean | Numeric
}

/** A job for which the company keeps people, with those who are chosen for the project. */
export interface StaffJob {
  id: number
  name: string
  person: StaffMember[]
  users: number[]
}

interface StaffList {
  jobs: StaffJob[]
  /** Jobs of the catalogue that aren't in use yet. */
  unused: { id: number; name: string }[]
}

/** Whom the user has chosen so far, by job; for the others it is whom the server has noted. */
export type Chosen = ReadonlyMap<number, readonly number[]>

export async function readStaff(project_id: Id | undefined, chosen: Chosen): Promise<StaffList> {
  interface Answer {
    person_category?: { id: number; name: string; person?: StaffMember[] | null }[] | null
    category?: { id: number; name: string; is_checked?: unknown }[] | null
  }
  const { person_category, category } = recordOf(await api.v2AppProjectPhotographer<Answer>({ project_id }))
  return {
    jobs: (person_category ?? []).map(job => {
      const person = (job.person ?? []).map(member => ({ ...member, id: Number(member.id) }))
      const ids = chosen.get(Number(job.id))
      const users = person.filter(({ id, is_checked }) => (ids ? ids.includes(id) : isSet(is_checked)))
      return { id: Number(job.id), name: job.name, person, users: users.map(({ id }) => id) }
    }),
    unused: listIn(category).filter(({ is_checked }) => !isSet(is_checked)),
  }
}

export const chosenIn = (choice: readonly OtherStaffChoice[]): Chosen =>
  new Map(choice.map(row => [Number(row.project_person_category_id), row.project_photographer_id.map(Number)]))

/** A job whose people have all been taken away stays, so that nobody comes back by themselves. */
export const choiceOf = (jobs: readonly StaffJob[]): OtherStaffChoice[] =>
  jobs.map(({ id, users }) => ({ project_person_category_id: id, project_photographer_id: users }))

/** A choice without somebody, or without all who do a job. */
export const withoutStaff = (choice: readonly OtherStaffChoice[], job: number, person?: number) =>
  choice.map(row => (Number(row.project_person_category_id) === job
    ? { ...row, project_photographer_id: row.project_photographer_id.filter(id => person !== undefined && Number(id) !== person) }
    : row))

export const addJob = (project_person_category_id: Id) => api.projectPersonJobStore({ project_person_category_id })
export const removeJob = (id: Id) => api.projectPersonJobDestroy({ id })
export const renameMember = (project_person_category_id: number, id: number, name: string) =>
  api.v2AppProjectPhotographerStore({ id, name, project_person_category_id })
export const addMember = addOnce('人员', {
  toSend: (project_person_category_id: number, name: string) => ({ name, project_person_category_id }),
  send: api.v2AppProjectPhotographerStore,
  under: ({ project_person_category_id: job }) => job,
  list: async ({ project_person_category_id: job, name }) =>
    (await readStaff(undefined, new Map())).jobs.find(({ id }) => id === job)?.person.filter(member => member.name === name) ?? [],
  isUnique: true,
  change: ({ id }, { project_person_category_id: job, name }) => renameMember(job, id, name),
})
export const removeMember = (project_person_category_id: Id, id: Id) =>
  api.v2AppProjectPhotographerDestroy({ id, project_person_category_id })
