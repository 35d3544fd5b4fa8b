import { addOnce } from '@/common/addOnce'
import { listOf, settingsOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { m } from '@/common/m'
import { p } from '@/common/p'
import { getImg } from '@/common/pictures'
import type { Answer } from '@/common/request'
import type { MediaItem } from '@/components/upload/mediaItem'
import { storedUser } from '@/features/account/userRecord'
import type { ReportRow } from './reportArchive'
import { cycleOf, cycleText, partsOf, type Bounds, type ReportPeriod } from './reportPeriod'
import { readReport, reportSections, type ReportSection } from './reports'

export interface ReportForm extends ReportPeriod, Record<ReportSection['text'], string>, Record<ReportSection['pictures'], MediaItem[]> {
  /** When it was written. */
  time: string
  proid: number | ''
  receiver_user_id: number | ''
  duplicate_user_id: number[]
  /** What a stored report calls its choices, which the lists may no longer hold. */
  names?: { project?: string; type?: string; receiver?: string }
}

export const beginReport = (): ReportForm => ({
  time: m().format('YYYY/M/D H:mm:ss'),
  proid: '',
  type: '',
  year: '',
  month: '',
  cyclenumber: '',
  starttime: '',
  endtime: '',
  content: '',
  finish: '',
  question: '',
  contentfiles: [],
  finishfiles: [],
  questionfiles: [],
  receiver_user_id: '',
  duplicate_user_id: [],
})

export async function readForm(id: string): Promise<ReportForm> {
  const report = await readReport(id)
  const { contentfiles, finishfiles, questionfiles, copied, starttime = '', endtime = '' } = report
  const [year = '', month = ''] = (report.cycle ?? '').split('-')
  const begun = beginReport()
  return {
    time: report.time || begun.time,
    proid: Number(report.proid) || '',
    type: Number(report.type) || '',
    year,
    month: month && month.padStart(2, '0'),
    cyclenumber: Number(report.cycle_number) || '',
    starttime,
    endtime,
    content: report.content ?? '',
    finish: report.finish ?? '',
    question: report.question ?? '',
    contentfiles,
    finishfiles,
    questionfiles,
    receiver_user_id: Number(report.receiver_user_id) || '',
    duplicate_user_id: copied.map(({ id }) => Number(id)),
    names: { project: report.proname, type: report.typename, receiver: report.receiver_user?.name },
  }
}

function toSend(form: ReportForm) {
  const { proid, type, cyclenumber, starttime, endtime, receiver_user_id, duplicate_user_id } = form
  const written = reportSections.flatMap(({ text, pictures }) => [
    [text, form[text]],
    [pictures, form[pictures].map(({ id }) => id)],
    [`${text}filedata`, form[pictures].map(({ remark }) => remark ?? '')],
  ])
  const period = { cycle: cycleText(form), cyclenumber, starttime, endtime }
  return { proid, type, ...period, receiver_user_id, duplicate_user_id, ...Object.fromEntries(written) }
}

/** Here an answer may say that nothing was kept without being a refusal. */
async function keptOrFailed(sending: Promise<Answer<unknown>>, failed: string) {
  const answer = await sending
  if (Number(answer.status) === 1000) return answer
  p.t(failed)
  throw new Error(failed)
}

/** Servers change line ends, and drop empty lines at the end. */
const plain = (text?: string | null) => (text ?? '').replace(/\s/g, '')

export const addReport = addOnce('工作报告', {
  toSend,
  send: report => keptOrFailed(api.addworkreport(report), '添加失败'),
  async list() {
    const own = { userid: storedUser()?.ID }
    // Many are written on the last evening of a month.
    const last = m().subtract(1, 'month')
    const lists = await Promise.all([
      api.reportgetcurrentmonth<ReportRow[]>(own),
      api.reportgetmonthlist<ReportRow[]>({ ...own, year: last.format('YYYY'), month: last.format('M') }),
    ])
    return lists.flatMap(answer => listOf(answer).map(({ id, content }) => ({ id, text: plain(content) })))
  },
  counts: ({ text }, sent) => text === plain(sent.content),
  showsEnough: true,
  change: ({ id }, sent) => keptOrFailed(api.workreportsave({ ...sent, id }), '修改失败'),
})
export const changeReport = (id: string, form: ReportForm) =>
  keptOrFailed(api.workreportsave({ ...toSend(form), id }), '修改失败')

interface NamedRow {
  ID: Id
  Name: string
}

const toOption = ({ ID, Name }: NamedRow) => ({ id: Number(ID), name: Name })

export const listReportProjects = async () => listOf(await api.worklogproject<NamedRow[]>()).map(toOption)

export const listReportTypes = async () =>
  listOf(await api.workreporttype<{ id: Id; name: string }[]>()).map(({ id, name }) => ({ id: Number(id), name }))

export async function listParts(period: ReportPeriod) {
  const { type } = period
  const year = cycleText(period)
  return year && type && !cycleOf(type).isWhole ? partsOf(type, listOf(await api.getyearmonet<Bounds[]>({ type, year }))) : []
}

/** Who can get a report about a project; a new one goes to its manager unless somebody else is chosen. */
export async function listReceivers(proid: number | '', isNew: boolean) {
  if (proid === '') return []
  const people = listOf(await api.signedgetuserdata<NamedRow[]>({ proid })).map(toOption)
  const asking = isNew && api.getDefaultmanager<{ managerid: Id }>({ proid }).then(settingsOf, () => undefined)
  const manager = Number((await asking || {}).managerid)
  return people.map(person => ({ ...person, isUsual: person.id === manager }))
}

/** The photos in a project's journals that suit a section of its report. */
export async function listJournalPhotos(proid: number | '', section: ReportSection) {
  const type = reportSections.indexOf(section) + 1
  const place = { departmentid: '', userid: '', starttime: '', endtime: '' }
  const photos = listOf(await api.getworklogimg<{ url: string; id: Id }[]>({ type, proid, ...place }))
  return photos.map(({ url, id }): MediaItem => ({ url: getImg(url), id: Number(id), type: 'image', remark: '', status: 'success' }))
}
