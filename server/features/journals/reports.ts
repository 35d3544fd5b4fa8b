import { download, get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { sheetFile } from '../../sheet'
import { one, TIME } from '../../state'
import { companyOf, isEmployed, isManager, nameOf, userOf, type Person } from '../account/people'
import { sendMessage } from '../notices/messages'
import { seenProject } from '../project/projectFiles'
import { projectsInView } from '../staff/memberProjects'
import { staffByDepartment } from '../staff/staff'
import { journalsInView, type ListName } from './journals'
import { periodsIn, reportTypes, typeName } from './reportPeriods'
import { writtenByTime } from './writtenByTime'

declare module '../../state' {
  interface State { workReports: WorkReport[] }
}

/** The texts of a report, with what answers call the pictures of each and from which photos of journals they are taken. */
const sections = {
  content: { title: '报告内容', stored: 'work_content', source: 'content_img' },
  finish: { title: '完成情况', stored: 'work_finished', source: 'material_enter_img' },
  question: { title: '存在问题', stored: 'work_question', source: 'question_img' },
} as const satisfies Record<string, { title: string; stored: string; source: ListName }>
type SectionName = keyof typeof sections
const names = Object.keys(sections) as SectionName[]

interface WorkReport {
  id: number
  authorId: number
  projectId: number
  writtenAt: string
  type: number
  /** "2026-12", or "2026" for quarters and longer. */
  cycle: string
  /** Which part of the cycle it covers, 0 for all of it. */
  part: number
  texts: Record<SectionName, string>
  pictures: Record<SectionName, { fileId: number; caption: string }[]>
  /** Persons; 0 for nobody. */
  receiverId: number
  copyIds: number[]
}

export const reports: Feature = {
  tables: ['workReports'],

  seed(state, { housing, tunnel, foremanOnSite, managerOnSite, managerInOffice, buyerOnSite, financier }) {
    const photo = state.journals.find(({ files }) => files.question_img)!.files.question_img![0]!
    const write = (
      days: number, author: Person, project: { id: number }, type: number, [content, finish, question]: [string, string, string],
      more: Partial<WorkReport> = {},
    ) => {
      const writtenAt = state.ago(days)
      const cycle = writtenAt.slice(0, type < 4 ? 7 : 4)
      const part = periodsIn(type, cycle).filter(({ starttime }) => starttime <= writtenAt).length
      state.add<WorkReport>(state.workReports, {
        authorId: author.id,
        projectId: project.id,
        writtenAt,
        type,
        cycle,
        part,
        texts: { content, finish, question },
        pictures: { content: [], finish: [], question: [] },
        receiverId: managerOnSite.id,
        copyIds: [],
        ...more,
      })
    }
    write(400, managerOnSite, housing, 6, ['年度施工总结：桩基和地下室结构完成', '年度产值完成九成五', ''], { receiverId: 0 })
    write(70, managerOnSite, housing, 4, ['主体结构施工至二层', '结构按计划，砌体滞后一周', ''], { receiverId: financier.id })
    write(40, foremanOnSite, housing, 3, ['一层钢筋工程全部完成', '比计划提前两天', ''])
    write(33, managerInOffice, tunnel, 2, ['工作井支护施工', '第一道支撑完成', '管线迁改等待批复'], { receiverId: 0 })
    write(1, buyerOnSite, housing, 1, ['周转材料盘点，钢管扣件进场两批', '到货率九成', '扣件短缺约三百只'], {
      pictures: { content: [], finish: [], question: [photo] }, copyIds: [financier.id],
    })
    write(0, foremanOnSite, housing, 1, ['二层墙柱和梁板钢筋绑扎', '完成约八成', ''], { copyIds: [buyerOnSite.id] })
  },

  operations: [
    get('worklog/project', ({ state, person }) => projectsInView(state, person).map(({ id, name }) => ({ ID: id, Name: name }))),
    get('workreport/type', () => reportTypes),
    get('workreport/getyearmonet', ({ params }) => periodsIn(params.number('type'), params.text('year'))),
    get('signed/getuserdata', call => receiversAt(call).map(({ id }) => ({ ID: id, Name: nameOf(call.state, id) }))),
    get('signed/getmanager', call => {
      const manager = receiversAt(call).find(({ role, projectId }) => role === 9 && projectId)
      return manager ? { managerid: manager.id } : []
    }),
    get('workreport/worklogimg', call => {
      const { state, person, params } = call
      const { id: projectId } = seenProject(call, 'proid')
      const name = names[params.number('type') - 1]
      if (!name) throw new Refusal('图片类型不存在')
      const photos = journalsInView(state, person).filter(journal => journal.projectId === projectId)
        .flatMap(({ files }) => files[sections[name].source] ?? [])
      return [...new Set(photos.map(({ fileId }) => fileId))].map(id => one(state.files, id))
        .filter(({ type }) => type.startsWith('image/')).map(({ id, url }) => ({ id, url }))
    }),

    post('workreport/add', call => {
      const { state, person } = call
      const report = state.add<WorkReport>(state.workReports, {
        ...read(call), authorId: person.id, writtenAt: state.now().format(TIME),
      })
      const about = { type: 34, title: '工作报告', content: `${nameOf(state, person.id)}提交了${typeName(report.type)}`, sendId: report.id }
      for (const id of [report.receiverId, ...report.copyIds].filter(Boolean)) sendMessage(state, id, about)
      return { id: report.id }
    }),
    post('workreport/save', call => {
      const report = one(call.state.workReports, call.params.number('id'))
      if (userOf(call.state, one(call.state.persons, report.authorId)) !== call.user) throw new Refusal('只能修改本人的报告')
      Object.assign(report, read(call))
    }),
    post('v2/workreport/one', call => {
      const { state } = call
      const report = seenReport(call)
      const { id, projectId, type, cycle, part, receiverId, copyIds, writtenAt, texts, pictures } = report
      return {
        id,
        proid: projectId,
        proname: one(state.projects, projectId).name,
        type,
        typename: typeName(type),
        cycle,
        cycle_number: part,
        ...boundsOf(report),
        ...texts,
        receiver_user_id: receiverId,
        receiver_user: receiverId ? { name: nameOf(state, receiverId) } : null,
        duplicate_user: copyIds.map(id => ({ id, name: nameOf(state, id) })),
        time: writtenAt.slice(0, 10),
        file: Object.fromEntries(names.map(name => [sections[name].stored, pictures[name].map(({ fileId, caption }) =>
          ({ xfileid: fileId, url: one(state.files, fileId).url, content: caption }))])),
      }
    }),
    download('excel/workreport', call => {
      const { state } = call
      const report = seenReport(call)
      const { starttime, endtime } = boundsOf(report)
      return sheetFile(`${typeName(report.type)}${report.cycle}`, [
        ['工程名称', one(state.projects, report.projectId).name],
        ['报告人', nameOf(state, report.authorId)],
        ['报告周期', report.cycle],
        ['起止日期', `${starttime} - ${endtime}`],
        ...names.map(name => [sections[name].title, report.texts[name]]),
      ])
    }),

    ...writtenByTime('workreport', call => {
      const author = call.params.number('userid')
      return reportsInView(call).filter(({ authorId }) => userOf(call.state, one(call.state.persons, authorId)).id === author)
    }, ({ state }, { id, projectId, writtenAt, texts }: WorkReport) =>
      ({ id, proname: one(state.projects, projectId).name, time: writtenAt.slice(0, 10), content: texts.content })),
    get('worklog/list', call => ({ user_data: staffByDepartment(call) })),
  ],
}

/** The company's managers, and whoever works in the project; who does both is there once. */
function receiversAt(call: MemberCall) {
  const { state, person } = call
  const { id: projectId } = seenProject(call, 'proid')
  const staff = state.persons.filter(other => isEmployed(state, other) && companyOf(state, other) === companyOf(state, person))
  const inOffice = staff.filter(other => !other.projectId && isManager(other))
  const onSite = staff.filter(other => other.projectId === projectId)
  return [...new Map([...inOffice, ...onSite].map(other => [other.identityId, other])).values()]
}

/** Managers read all reports of their company, others their own and those that were sent to them. */
function reportsInView({ state, person, user }: MemberCall) {
  const isUsers = (id: number) => id > 0 && userOf(state, one(state.persons, id)) === user
  return state.workReports.filter(({ authorId, receiverId, copyIds }) =>
    companyOf(state, one(state.persons, authorId)) === companyOf(state, person)
    && (isManager(person) || [authorId, receiverId, ...copyIds].some(isUsers))).reverse()
}

const seenReport = (call: MemberCall) => one(reportsInView(call), call.params.number('id'))

const boundsOf = ({ type, cycle, part }: Pick<WorkReport, 'type' | 'cycle' | 'part'>) =>
  periodsIn(type, cycle)[part - 1] ?? { starttime: '-', endtime: '-' }

function read(call: MemberCall): Omit<WorkReport, 'id' | 'authorId' | 'writtenAt'> {
  const { state, params } = call
  const period = { type: params.number('type'), cycle: params.text('cycle'), part: params.number('cyclenumber', 0) }
  const periods = periodsIn(period.type, period.cycle)
  if (periods.length ? !periods[period.part - 1] : period.part) throw new Refusal('请选择报告周期')
  const { starttime, endtime } = boundsOf(period)
  if (params.text('starttime') !== starttime || params.text('endtime') !== endtime) throw new Refusal('起止时间与报告周期不符')

  const receivers = receiversAt(call)
  const receiverId = params.number('receiver_user_id', 0)
  const each = <Value>(value: (name: SectionName) => Value) =>
    Object.fromEntries(names.map(name => [name, value(name)])) as Record<SectionName, Value>
  return {
    projectId: params.number('proid'),
    ...period,
    texts: each(name => params.text(name, '')),
    pictures: each(name => {
      const captions = params.list<string>(`${name}filedata`)
      return params.numbers(`${name}files`).map((id, index) => ({ fileId: one(state.files, id).id, caption: captions[index]! }))
    }),
    receiverId: receiverId && one(receivers, receiverId).id,
    copyIds: params.numbers('duplicate_user_id', []).map(id => one(receivers, id).id),
  }
}
