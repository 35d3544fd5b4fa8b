import { ref } from 'vue'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { askThen } from '@/common/questions'
import { chooseAction } from '@/kit/feedback'
import { openPage } from '@/kit/pages'
import { nodeOf, type CardAction } from './cards'
import { newCopies, peopleOf } from './nodePeople'
import { TryNodeStaffType, TryTemplateArea } from './template'
import { readTemplate, type useTemplate } from './useTemplate'
import type { TemplateEntry } from './util'

/** What can be done to the steps and branches of a flow. */
export function useSteps({ kind, place, columns, change }: ReturnType<typeof useTemplate>) {
  /** The node that gets another name; or after which a new one is to come, for the approval of `staffType`. */
  const naming = ref<{ node: TemplateEntry; isNew: boolean; staffType: number }>()
  const askName = (node: TemplateEntry, isNew: boolean) => { naming.value = { node, isNew, staffType: TryNodeStaffType.anybody } }

  const template = () => ({ ...kind.value, ...place.value })

  const openPeople = (query: ReturnType<typeof peopleOf>) => openPage('/pages/person/approvalProcessSetting/setUsers', { query })

  const openBranch = (priority: number, id?: number) =>
    openPage('/pages/person/approvalProcessSetting/addBranch', { query: { ...template(), priority }, id })

  const insertStep = addOnce('审批节点', {
    toSend: (step: { name: string; try_flowid?: number; pid: number; staff_type: number }) => step,
    send: api.orgTryNodeInsert,
    under: ({ pid }) => pid,
    list: async () => (await readTemplate(template())).columns.flat().filter(({ area }) => area === TryTemplateArea.approver),
    // The steps of a flow differ in hardly anything else.
    counts: (step, { name }) => step.name === name,
    showsEnough: true,
    change: ({ id }, { name }) => api.orgTryNodeEdit({ id, name }),
  })

  return {
    naming,

    async saveName(name: string) {
      const { node: { id, try_flowid }, isNew, staffType: staff_type } = naming.value!
      await change(async () => {
        await (isNew ? insertStep({ name, try_flowid, pid: id, staff_type }) : api.orgTryNodeEdit({ id, name }))
        naming.value = undefined
      })
    },

    async act({ question, send }: CardAction, entry: TemplateEntry) {
      const node = nodeOf(entry)
      if (!send) return askName(node, false)
      const run = () => change(() => send(node))
      await (question ? askThen({ title: entry.name || entry.share_name, text: question, isGrave: true }, run) : run())
    },

    open: (entry: TemplateEntry) => entry.area === TryTemplateArea.condition
      ? openBranch(Number(entry.priority), entry.id)
      : openPeople(peopleOf(entry, template())),

    addBranch: () => openBranch(Number(columns.value.at(-1)?.[0]?.priority ?? 0) + 1),

    async addStep(entry: TemplateEntry) {
      // Copies are sent once at a node, and never by the applicant.
      const kinds = entry.area === TryTemplateArea.approver ? ['审批节点', '抄送节点'] : ['审批节点']
      if (await chooseAction(kinds) === 0) askName(nodeOf(entry), true)
      else await openPeople(newCopies(entry, template()))
    },
  }
}
