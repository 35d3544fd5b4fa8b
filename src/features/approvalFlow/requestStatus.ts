/** What has become of a request, as lists and details say it. */
interface RequestStatus {
  /** In the applicant's histories. */
  text: string
  /** On its own page. */
  detail: string
  color: string
  stamp?: string
}

const withdrawn: RequestStatus = { text: '已撤销', detail: '', color: 'var(--text-soft)' }

const statuses: Record<number, RequestStatus> = {
  0: { text: '审批中...', detail: '待审批...', color: 'var(--waiting)' },
  1: { text: '已同意', detail: '审批通过', color: 'var(--success)', stamp: '已通过' },
  2: { text: '已拒绝', detail: '审批驳回', color: 'var(--danger)', stamp: '已拒绝' },
  3: { ...withdrawn, detail: '已撤销', stamp: '已撤销' },
  4: withdrawn,
}

export const requestStatus = (status: unknown) => statuses[Number(status)] ?? { ...withdrawn, text: '' }
