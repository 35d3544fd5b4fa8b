import { recordOf, rowsOf, type Id, type Numeric, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'
import { removeHTMLTags } from '@/common/format'
import { getImg } from '@/common/pictures'
import { addedAt } from '@/features/approvalFlow/addedAt'
import { statusOf, type Decision } from '@/features/approvalFlow/decision'
import type { ArvKind } from '@/features/approvalFlow/requestKind'
import { toTrailRows, type TrailStep } from '@/features/approvalFlow/tryTrail'
import { openPage } from '@/kit/pages'

/** A notice in a list. */
export interface NoticeRow {
  id: Id
  title: string
  /** HTML. */
  content: string
  the_date: string
  /** Whoever has written it. */
  name: string
  /** 0: unread. */
  is_read: Numeric
  /** 0 waits for approval, 1 published, 2 rejected, 3 withdrawn. */
  status: Numeric
}

export const listNotices = async (query: { search: string } & PageQuery) =>
  rowsOf(await api.noticelist<NoticeRow[]>(query))

/** Some pictures are told by their address alone. */
export type StoredPicture = string | { url?: string | string[] | null; xfileid?: Id; xfileids?: Id; id?: Id }

interface NoticeAnswer {
  title?: string
  content?: string
  username?: string
  typename?: string
  the_date?: string
  created_at?: string
  status?: Numeric
  /** Why it was rejected. */
  remark?: string
  file?: StoredPicture[] | null
  approval_flow?: { list?: TrailStep[] | null } | null
  approval?: TrailStep[] | null
  is_manager?: Numeric | boolean
  is_can_edit?: Numeric | boolean
  is_can_revoke?: Numeric | boolean
  can_operate?: Numeric | boolean
}

export const pictureUrl = (picture: StoredPicture) => [typeof picture === 'string' ? picture : picture.url].flat()[0]

/** For whoever reads it, or for those who decide about it. */
export async function readNotice(id: Id | undefined, isApprover: boolean) {
  const notice = recordOf(await (isApprover ? api.noticeexamineone : api.noticeOne)<NoticeAnswer>({ id }))
  const { approval_flow, approval, file } = notice
  return {
    ...notice,
    trail: toTrailRows(approval_flow?.list ?? approval),
    pictures: (file ?? []).flatMap(picture => pictureUrl(picture) || []).map(getImg),
  }
}

interface Decided {
  results?: { is_finish?: Numeric | boolean }[]
  /** How many of them are published by it. */
  finish_count?: Numeric
}

const sendDecision = (ids: readonly Id[], decision: Pick<Decision, 'isAgreed' | 'remark'>) =>
  api.noticecheck<Decided | null>({
    id: ids.map(Number), status: statusOf(decision), ...(decision.remark && { remark: decision.remark }),
  })

/** Answers what is said then. */
export async function decideNotice(id: Id, decision: Pick<Decision, 'isAgreed' | 'remark'>) {
  const { data } = await sendDecision([id], decision)
  if (!decision.isAgreed) return '已拒绝'
  return Number(data?.results?.[0]?.is_finish) ? '审批通过，已发布' : '审批成功'
}

/** As much as says what it is about. */
const excerptOf = (html: string) => removeHTMLTags(html).replace(/^(.{48}).{3,}$/s, '$1……')

interface NoticeToDecide {
  id: Id
  notice_id: Id
  title: string
  created_at: string
  content: string
  username: string
}

export const notice: ArvKind<NoticeToDecide> = {
  name: '公告',
  tabs: ['待审批', '已同意', '已拒绝'],
  hasNoSearch: true,
  async ask({ tab: status, pagenum, pagesize }) {
    const { rows, count } = rowsOf(await api.noticeexaminelist<NoticeToDecide[]>({ status, pagenum, pagesize }))
    return { rows: rows.map(row => ({ ...row, id: row.notice_id })), count }
  },
  headOf: ({ title, created_at }) => ({ title, time: addedAt(created_at) }),
  facts: ({ content, username }) => ({ 申请人: username, 内容: excerptOf(content) }),
  whole: ({ content }) => ({ 内容: [content] }),
  open: ({ id }) => openPage('/pages/notice/detail/detail', { id, examine: 1 }),
  subjectOf: ({ title }) => `“${title}”`,
  async decide(rows, decision) {
    const { data } = await sendDecision(rows.map(({ id }) => id), decision)
    if (!decision.isAgreed) return '已拒绝'
    return Number(data?.finish_count) ? `审批成功，已发布${data!.finish_count}条` : '审批成功'
  },
}

export const withdrawNotice = (id: Id) => api.noticeRevoke({ id })

export interface Reader {
  name: string
  status_name: string
  time?: string
}

export const listReaders = async (query: { notice_id?: Id } & PageQuery) =>
  rowsOf(await api.noticereaderList<Reader[]>(query))
