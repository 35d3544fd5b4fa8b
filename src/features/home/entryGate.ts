import { EntryPendingState } from '@/features/account/userRecord'

export interface EntryGate {
  title: string
  text: string
  /** What a tap on a feature is told. */
  toast: string
  needsExam: boolean
}

const SWITCH_HINT = '；如需使用其它身份，可点击上方头像切换'

/** What keeps the user from the features while the site entry is unfinished; nothing when the way is free. */
export function entryGate(entryPending: number, examRequired: boolean): EntryGate | undefined {
  const { exam, approval, review } = EntryPendingState
  if (entryPending === exam || examRequired) {
    const afterwards = entryPending === exam ? '考试通过后将自动进入入职审批' : '考试通过后即可使用本系统'
    return { title: '待完成安全考试', text: `请先完成安全教育考试，${afterwards}`, toast: '请先完成安全教育考试', needsExam: true }
  }
  if (entryPending === review) {
    return {
      title: '入职申请审核中',
      text: `您的入职申请正在审核中，请等待管理员审核通过${SWITCH_HINT}`,
      toast: '入职申请审核中，请等待',
      needsExam: false,
    }
  }
  if (entryPending !== approval) return
  return {
    title: '入职审批中',
    text: `您的入职申请正在审批中，请等待，审批通过后即可正常使用${SWITCH_HINT}`,
    toast: '入职审批中，暂无法使用其他功能',
    needsExam: false,
  }
}
