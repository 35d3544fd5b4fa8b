import { recordOf, rowsOf } from '@/common/answers'
import { api } from '@/common/api'
import { getImg } from '@/common/pictures'

/** What the server sums up of half a day on a project, or of one team there. */
export interface Points {
  id: number
  title?: string
  ctime?: string
  scope: 'project' | 'team'
  team_node_name?: string | null
  Pname?: string
  report_date?: string
  period: 'am' | 'pm'
}

/** A paragraph or a photo. */
interface Block {
  text?: string
  url?: string
  source?: string
}

interface PointsAnswer extends Points {
  content?: string
  content_blocks?: (Block & { type?: string })[]
}

/** The server counts its pages from 0. */
export const listPoints = async ({ pagenum, ...query }: { pagenum: number }) =>
  rowsOf(await api.worklogViewDailyReports<Points[]>({ ...query, pagenum: pagenum - 1 }))

export async function readPoints(id?: string) {
  if (!Number(id)) throw new Error('报告不存在')
  const points = recordOf(await api.worklogViewDailyReportDetail<PointsAnswer>({ id: Number(id) }))
  const { content, content_blocks: given } = points
  const blocks = (Array.isArray(given) ? given : []).flatMap(({ type, text, url, source }): Block[] => {
    if (type === 'text' && text) return [{ text }]
    return type === 'image' && url ? [{ url: getImg(url), source }] : []
  })
  return {
    ...points,
    blocks: blocks.length ? blocks : [{ text: content || '（报告内容为空）' }],
    photos: blocks.flatMap(({ url }) => url ?? []),
  }
}

export const pointsFacts = ({ Pname, report_date, period }: Points) =>
  ({ 项目: Pname ?? '', 报告日期: `${report_date || '--'} ${period === 'am' ? '上午' : '下午'}` })
