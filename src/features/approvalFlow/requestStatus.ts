/** What has become of a request, as lists and details say it. */
interface RequestStatus {
  /** In the applicant's histories. */
  text: string
  /** On its own page. */
  detail: string
  /** Of a step on its way. */
  step: string
  color: string
  stamp?: string
}

const withdrawn: RequestStatus = { text: '已撤销', detail: '', step: '', color: 'var(--text-soft)' }

const statuses: Record<number, RequestStatus> = {
  0: { text: '审批中...', detail: '待审批...', step: '审批中', color: 'var(--waiting)' },
  1: { text: '已同意', detail: '审批通过', step: '已同意', color: 'var(--success)', stamp: '已通过' },
  2: { text: '已拒绝', detail: '审批驳回', step: '已驳回', color: 'var(--danger)', stamp: '已拒绝' },
  3: { ...withdrawn, detail: '已撤销', stamp: '已撤销' },
  4: withdrawn,
}

export const requestStatus = (status: unknown) => statuses[Number(status)] ?? { ...withdrawn, text: '' }

interface Decided {
  status?: unknown
  Status?: unknown
}
const codeOf = ({ status, Status }: Decided) => Number(status ?? Status ?? NaN)

/** Nobody has decided about it as a whole. */
export const isPending = (record: Decided) => codeOf(record) === 0
export const isAgreed = (record: Decided) => codeOf(record) === 1

const words = [[/^待/, statuses[0]], [/^已(同意|通过|完成|发放)/, statuses[1]], [/^已拒绝/, statuses[2]]] as const
/** Where only a word tells it. */
export const wordColor = (word: unknown) => words.find(([pattern]) => pattern.test(String(word)))?.[1]?.color

/** In trails of the older kind all that comes after a refusal is one too. */
export const olderColor = (status: unknown) => requestStatus(Math.min(Number(status), 2)).color
