import { computed, shallowRef } from 'vue'
import { askThen } from '@/common/questions'
import { save } from '@/common/saving'
import { useRecord } from '@/common/useRecord'
import { pageBelow } from '@/kit/pages'
import type { OtherStaffChoice } from './olderProject'
import {
  addJob, addMember, choiceOf, chosenIn, readStaff, removeJob, removeMember, renameMember, withoutStaff,
  type StaffJob, type StaffMember,
} from './otherStaff'

/** The other staff of a project by their jobs; who is kept for a job changes for the whole company. */
export function useOtherStaff(projectId: string | undefined, given: readonly OtherStaffChoice[]) {
  let chosen = chosenIn(given)
  const { record: staff, hasFailed, load } = useRecord(() => readStaff(projectId, chosen), { dropsOutdated: true })

  const keep = (jobs: readonly StaffJob[]) => { chosen = chosenIn(choiceOf(jobs)) }
  function deleteThen(title: string, text: string, send: () => Promise<unknown>, ...gone: [job: number, person?: number]) {
    const form = pageBelow<{ OtherForm?: OtherStaffChoice[] }>()
    return askThen({ title, text, isGrave: true }, () => save(async () => {
      await send()
      // It would still send them if nothing is handed back.
      if (form?.OtherForm) form.OtherForm = withoutStaff(form.OtherForm, ...gone)
    }))
  }

  /** The job for which people are being chosen. */
  const openedId = shallowRef<number>()
  const opened = computed(() => staff.value?.jobs.find(({ id }) => id === openedId.value))

  return {
    staff,
    hasFailed,
    load,
    openedId,
    opened,
    choice: () => choiceOf(staff.value?.jobs ?? []),

    choose(users: number[]) {
      const jobs = staff.value!.jobs.map(job => (job.id === openedId.value ? { ...job, users } : job))
      staff.value = { ...staff.value!, jobs }
      keep(jobs)
    },
    addJob: (id: number) => save(() => addJob(id)),
    removeJob: ({ id, name }: StaffJob) => deleteThen('删除职务', `确定要删除${name}吗？`, () => removeJob(id), id),
    addMember: (name: string) => save(() => addMember(openedId.value!, name)),
    renameMember: ({ id }: StaffMember, name: string) => save(() => renameMember(openedId.value!, id, name)),
    removeMember({ id, name }: StaffMember) {
      const job = openedId.value!
      return deleteThen(name, '确认要删除此拍摄人吗？', () => removeMember(job, id), job, id)
    },
  }
}
