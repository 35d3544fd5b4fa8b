/*
 * Keeps, for each company, the jobs it fills with people of the sites and the people listed under
 * them, and ticks those chosen for a project. A row in staffJobs says that a company uses a job of
 * the fixed catalogue, a row in otherStaff is one person under such a job, and the project's file
 * holds the chosen ids in staffIds. The requests go through jobsOf and staffOf, which narrow the
 * tables to the caller's own company. staffChosen works the other way and groups a file's ids by
 * job.
 */
import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf } from '../account/people'
import { fileOf, seenProject, type ProjectFile } from './projectFiles'

declare module '../../state' {
  interface State {
    staffJobs: StaffJob[]
    otherStaff: OtherStaff[]
  }
}

/** A job for which a company keeps people of the sites, such as photographers. */
interface StaffJob {
  id: number
  companyId: number
  /** Of the catalogue. */
  jobId: number
}

interface OtherStaff {
  id: number
  companyId: number
  jobId: number
  name: string
}

/**
 * Ids follow the position in the list, from 901 for the first name to 904 for the last, so a new
 * job belongs at the end. Stored rows refer to these numbers.
 */
const jobs = ['拍摄人', '资料员', '安全员', '测量员'].map((name, index) => ({ id: 901 + index, name }))

export const projectStaff: Feature = {
  tables: ['staffJobs', 'otherStaff'],

  seed(state, { contractor: { id: companyId }, housing }) {
    state.add(state.staffJobs, { companyId, jobId: 901 })
    const photographer = state.add(state.otherStaff, { companyId, jobId: 901, name: '顾小军' })
    state.add(state.otherStaff, { companyId, jobId: 901, name: '唐雨' })
    fileOf(state, housing).staffIds.push(photographer.id)
  },

  operations: [
    post('v2/app/projectPhotographer', call => {
      const { state, params } = call
      // Without a project, as for one not yet created, nobody is ticked. With one, seenProject
      // refuses callers who may not see it.
      const chosen = params.has('project_id') ? fileOf(state, seenProject(call)).staffIds : []
      const own = jobsOf(call)
      return {
        person_category: own.map(({ jobId }) => ({
          ...one(jobs, jobId),
          person: staffOf(call, jobId).map(({ id, name }) => ({ id, name, is_checked: chosen.includes(id) })),
        })),
        category: jobs.map(job => ({ ...job, is_checked: own.some(({ jobId }) => jobId === job.id) })),
      }
    }),

    post('v2/app/projectPersonJob/store', call => {
      const jobId = one(jobs, call.params.number('project_person_category_id')).id
      if (jobsOf(call).some(job => job.jobId === jobId)) throw new Refusal('该职务已添加')
      call.state.add(call.state.staffJobs, { companyId: companyOf(call.state, call.person).id, jobId })
    }),
    post('v2/app/projectPersonJob/destroy', call => {
      const { state, params } = call
      // The request's id is the catalogue's job id, not the id of the staffJobs row.
      const gone = jobsOf(call).find(({ jobId }) => jobId === params.number('id'))
      if (!gone) throw new Refusal('记录不存在')
      state.staffJobs.splice(state.staffJobs.indexOf(gone), 1)
    }),

    post('v2/app/projectPhotographer/store', call => {
      const { state, params } = call
      const jobId = params.number('project_person_category_id')
      const name = params.text('name', '').trim()
      if (!name) throw new Refusal('请输入姓名')
      // Renaming in place keeps the person's id, so projects that have chosen this person show the
      // new name.
      if (params.has('id')) one(staffOf(call, jobId), params.number('id')).name = name
      else state.add(state.otherStaff, { companyId: companyOf(state, call.person).id, jobId, name })
    }),
    post('v2/app/projectPhotographer/destroy', call => {
      const { state, params } = call
      const gone = one(staffOf(call, params.number('project_person_category_id')), params.number('id'))
      state.otherStaff.splice(state.otherStaff.indexOf(gone), 1)
    }),
  ],
}

const jobsOf = ({ state, person }: MemberCall) =>
  state.staffJobs.filter(({ companyId }) => companyId === companyOf(state, person).id)

const staffOf = ({ state, person }: MemberCall, jobId: number) =>
  state.otherStaff.filter(staff => staff.companyId === companyOf(state, person).id && staff.jobId === jobId)

/** As project forms send it: for each job the chosen people. */
export function staffChosen(state: State, { staffIds }: ProjectFile) {
  // Starts from the people who exist, so an id in staffIds without a person behind it drops out.
  const idsFor = (job: { id: number }) =>
    state.otherStaff.filter(({ id, jobId }) => jobId === job.id && staffIds.includes(id)).map(({ id }) => id)
  // Jobs without a chosen person are left out. The seeded housing project gives a single entry,
  // for job 901 with one id.
  return jobs
    .map(job => ({ project_person_category_id: job.id, project_photographer_id: idsFor(job) }))
    .filter(({ project_photographer_id: ids }) => ids.length)
}
