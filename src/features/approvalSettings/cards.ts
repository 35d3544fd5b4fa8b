import { api } from '@/common/api'
import type { Answer } from '@/common/request'
import { approversText, lacksApprovers } from './staffList'
import { TryTemplateArea } from './template'
import type { TemplateEntry } from './util'

const { condition, applicant, approver, copies, end } = TryTemplateArea

/** What a small button of a card does. */
export interface CardAction {
  text: string
  icon: string
  /** Dimmed where there is nothing to pass in this direction. */
  step?: 1 | -1
  /** Not there on the only branch. */
  isOfSeveral?: true
  question?: string
  /** Without it the new name is asked for first. */
  send?: (node: TemplateEntry) => Promise<Answer<unknown>>
}

/** By the kind of card. */
const actions: Record<number, CardAction[]> = {
  [condition]: [{
    text: '删除',
    icon: 'delete-o',
    isOfSeveral: true,
    question: '确定要删除该条件吗？删除条件将会删除该条件下的审批流程',
    send: ({ try_flowid }) => api.orgTryFlowDestroy({ try_flowid }),
  }],
  [approver]: [
    { text: '上移', icon: 'arrow-up', step: -1, send: ({ id }) => api.orgTryNodeUpDown({ id, type: 1 }) },
    { text: '下移', icon: 'arrow-down', step: 1, send: ({ id }) => api.orgTryNodeUpDown({ id, type: 2 }) },
    { text: '改名', icon: 'edit' },
    { text: '删除', icon: 'delete-o', question: '确定要删除该审批节点吗？', send: ({ id }) => api.orgTryNodeDestroy({ id }) },
  ],
  [copies]: [{
    text: '删除',
    icon: 'delete-o',
    question: '确定要删除该抄送节点吗？',
    send: ({ try_flowid, id }) => api.orgTrySendDestroy({ try_flowid, try_nodeid: id }),
  }],
}

/** The node that a card is about: those who get copies at a node have a card of their own. */
export const nodeOf = (entry: TemplateEntry) => entry.p_data ?? entry

const titleOf = (area: number, branch: number) => ({
  [condition]: `优先级${branch}`,
  [applicant]: '申请人',
  [approver]: '审批人',
  [copies]: '抄送人',
  [end]: '流程结束',
}[area] ?? '')

/** What the editor draws of each branch. */
export const cardsOf = (columns: TemplateEntry[][]) => columns.map((column, index) => {
  const shown = column.filter(({ is_close }) => Number(is_close) !== 1)
  const canPass = (place: number) => shown[place] !== undefined && ![applicant, end].some(area => area === shown[place]!.area)

  return shown.map((entry, place) => {
    const { id, area, name, share_name = '', send_list } = entry
    return {
      key: `${area}-${id}`,
      entry,
      title: titleOf(area, index + 1),
      name: name || share_name,
      text: area === approver ? share_name + approversText(entry) : share_name,
      /** Nobody could approve there. */
      isEmpty: area === approver && lacksApprovers(entry),
      isEnd: area === end,
      /** Of a condition, which stands below it. */
      label: area === condition && `条件${index + 1}`,
      isFixed: area === applicant,
      /** A step can be added after it. Those who get copies belong to the step above them. */
      canGrow: area !== condition && !send_list?.id,
      actions: (actions[area] ?? [])
        .filter(({ isOfSeveral }) => !isOfSeveral || columns.length > 1)
        .map(action => ({ ...action, isPossible: !action.step || canPass(place + action.step) })),
    }
  })
})

export type Card = ReturnType<typeof cardsOf>[number][number]

/** All that the editor says of a flow. */
export const textOf = (columns: TemplateEntry[][]) =>
  JSON.stringify(cardsOf(columns).map(cards => cards.map(({ key, name, text }) => [key, name, text])))

/** Where requests would get stuck, once the flow is published. */
export const emptySteps = (columns: TemplateEntry[][]) => cardsOf(columns).flatMap((cards, index) =>
  cards.filter(({ isEmpty }) => isEmpty).map(({ name }) => (columns.length > 1 ? `${name}（优先级${index + 1}）` : name)))
