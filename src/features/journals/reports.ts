import { recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { exports } from '@/common/exports'
import { getImg } from '@/common/pictures'
import type { MediaItem } from '@/components/upload/mediaItem'
import { partName } from './reportPeriod'

/** The headings of a report in their order. Form, details and what is sent follow from this. */
export const reportSections = [
  { title: '报告内容', text: 'content', pictures: 'contentfiles', stored: 'work_content' },
  { title: '完成情况', text: 'finish', pictures: 'finishfiles', stored: 'work_finished' },
  { title: '存在问题', text: 'question', pictures: 'questionfiles', stored: 'work_question' },
] as const
export type ReportSection = (typeof reportSections)[number]

interface StoredPicture {
  url: string
  xfileid: Id
  /** The caption. */
  content?: string | null
}

type ReportAnswer = { [name in ReportSection['text']]?: string | null } & {
  id: Id
  proid: Id
  proname?: string
  type: Id
  typename?: string
  /** "2026-12", or "2026" for quarters and longer. */
  cycle?: string | null
  cycle_number?: Numeric | null
  starttime?: string
  endtime?: string
  receiver_user_id?: Id | null
  receiver_user?: { name?: string } | null
  duplicate_user?: { id: Id; name: string }[] | null
  time?: string
  file?: Partial<Record<ReportSection['stored'], StoredPicture[] | null>> | null
}

export async function readReport(id?: string) {
  const report = recordOf(await api.workreportone<ReportAnswer>({ id }))
  const toPicture = ({ url, xfileid, content }: StoredPicture): MediaItem =>
    ({ url: getImg(url), id: xfileid, type: 'image', remark: content ?? '', status: 'success' })
  const pictures = Object.fromEntries(reportSections.map(({ pictures, stored }) =>
    [pictures, (report.file?.[stored] ?? []).map(toPicture)])) as Record<ReportSection['pictures'], MediaItem[]>
  return { ...report, ...pictures, copied: report.duplicate_user ?? [] }
}

export type WorkReport = Awaited<ReturnType<typeof readReport>>

export function factsOf({ proname, typename, type, cycle, cycle_number, starttime, endtime, receiver_user, copied }: WorkReport) {
  return {
    工程名称: proname ?? '',
    报告类型: typename ?? '',
    报告周期: [cycle, partName(type, cycle_number)].filter(Boolean).join(' '),
    // A whole month or year says it all.
    起止日期: starttime && starttime !== '-' ? `${starttime} - ${endtime}` : undefined,
    接收人: receiver_user?.name || undefined,
    抄送人: copied.map(({ name }) => name).join('，') || undefined,
  }
}

export const exportReport = (id?: string) => exports('excel/workreport', { id })
