/*
 * Records whether parts of a building are finished, and links journals and negotiation forms to
 * those parts. Reports are added to state.progressReports without changing earlier ones, and
 * finishedParts lets the last one for a part count. Journals and form records meet in recordsIn,
 * which gives both one shape; the monthly lists and relink build on it. Each record carries a link
 * function that writes to its source, so relink needn't know which kind it holds.
 */
import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { newestFirst, one, TIME, type State } from '../../state'
import { fileUrls } from '../account/files'
import { userOf } from '../account/people'
import { nodeIn } from '../project/buildings'
import { fileOf, mustAccept, seenProject } from '../project/projectFiles'
import { NEGOTIATION } from '../sheets/records'

declare module '../../state' {
  interface State { progressReports: ProgressReport[] }
}

/** Somebody says that a part is finished, or that it isn't after all. */
interface ProgressReport {
  id: number
  userId: number
  projectId: number
  regionId: number
  buildingId: number
  partId: number
  /**
   * False takes back an earlier report, which itself stays in the table.
   */
  isFinished: boolean
  addedAt: string
}

/** How far the parts of a building are, and what has been written about them. */
export const progress: Feature = {
  tables: ['progressReports'],

  seed(state, { housing, manager }) {
    const parts = state.buildingNodes.filter(({ projectId }) => projectId === housing.id)
    // The assertions rely on building nodes seeded before: a building at level 1, at least two
    // floors below it, and a section on the last floor but one.
    const building = parts.find(({ level }) => level === 1)!
    const floor = parts.filter(({ parentId }) => parentId === building.id).at(-2)!
    const section = parts.find(({ parentId }) => parentId === floor.id)!
    state.add(state.progressReports, {
      userId: manager.id, projectId: housing.id, regionId: building.regionId!, buildingId: building.id, partId: section.id,
      isFinished: true, addedAt: state.ago(1),
    })
  },

  operations: [
    post('v2/app/projectTaskReport/employUpReport', call => {
      // Comes first, so that nothing is read or stored for somebody who fails this check.
      mustAccept(call)
      const { state, user, params } = call
      const project = seenProject(call)
      state.add(state.progressReports, {
        userId: user.id,
        projectId: project.id,
        regionId: params.number('province_id'),
        buildingId: params.number('building_id'),
        partId: nodeIn(call, fileOf(state, project), 'floor_construction_id').id,
        isFinished: params.number('status') === 1,
        addedAt: state.now().format(TIME),
      })
    }),

    post('v2/app/projectAcceptanceData/processRecord', call =>
      recordsIn(call).filter(({ partIds }) => partIds.includes(call.params.number('id')))
        .map(({ id, username, time, content, excel_file }) => ({ id, username, time, content, excel_file }))),
    post('v2/app/projectAcceptanceData/updateProcessRecord', call => relink(call, (partIds, id) => [...new Set([...partIds, id])])),
    post('v2/app/projectAcceptanceData/destroyProcessRecord', call => relink(call, (partIds, id) => partIds.filter(other => other !== id))),

    post('v2/app/workLog/employWorkLog', listMonths),
    post('v2/app/projectAcceptanceData/projectChangeNegotiate', listMonths),
    post('v2/app/workLog/employMonthWorkLog', call => listMonth(call, 'workLog')),
    post('v2/app/projectAcceptanceData/userProjectChangeNegotiate', call => listMonth(call, 'negotiateLog')),
  ],
}

/** The parts that were last said to be finished. */
export function finishedParts(state: State, projectId: number) {
  // A Map keeps the last entry for a repeated key, so the order of the table decides. If part 7
  // was reported finished and then unfinished, the map holds the second report and part 7 is
  // missing from the result.
  const last = new Map(state.progressReports.filter(report => report.projectId === projectId).map(report => [report.partId, report]))
  return new Set([...last.values()].filter(({ isFinished }) => isFinished).map(({ partId }) => partId))
}

interface PartRecord {
  id: number
  userId: number
  username: string
  time: string
  content: string
  /**
   * Set for negotiations only; journals leave it out.
   */
  excel_file?: string
  partIds: number[]
  /**
   * Replaces the whole list of parts in the record's source, so callers pass the complete new list
   * and not just the change.
   */
  link: (partIds: number[]) => void
}

/** The journals or the negotiations of a project, the newest first. */
export function recordsIn(call: MemberCall, type = call.params.text('type')): PartRecord[] {
  const { state } = call
  const project = seenProject(call)
  // The type comes from the request unless the caller fixes it, as the monthly lists do.
  if (type === 'workLog') {
    return newestFirst(state.journals.filter(({ projectId }) => projectId === project.id), ({ writtenAt }) => writtenAt).map(journal => {
      const author = userOf(state, one(state.persons, journal.authorId))
      return {
        id: journal.id,
        userId: author.id,
        username: author.name,
        time: journal.writtenAt,
        content: Object.values(journal.texts).find(Boolean) ?? '',
        partIds: journal.partIds,
        link: (partIds: number[]) => { journal.partIds = partIds },
      }
    })
  }
  // Any other type is refused instead of being answered with an empty list.
  if (type !== 'negotiateLog') throw new Refusal('记录类型不存在')
  const form = state.formDocuments.find(({ name }) => name === NEGOTIATION)!
  // Form records keep their parts as text: "3,5" becomes [3, 5]. Without filter(Boolean) an empty
  // text would become [0], since splitting it gives one empty string. The order is that of the
  // table turned round, not a sort by time.
  return state.formRecords.filter(({ projectId, documentId }) => projectId === project.id && documentId === form.id).map(record => ({
    id: record.id,
    userId: record.userId,
    username: one(state.users, record.userId).name,
    time: record.addedAt,
    content: String(record.content.qiashang?.B2 ?? ''),
    excel_file: fileUrls(state, [record.fileId])[0],
    partIds: record.partIds.split(',').filter(Boolean).map(Number),
    // join puts commas between the ids, which is what the split above expects.
    link: (partIds: number[]) => { record.partIds = partIds.join() },
  })).reverse()
}

/**
 * Two ids take part: floor_construction_id names the part and id the record. When linking, the Set
 * of the caller keeps a part from appearing twice; unlinking a part that isn't linked leaves the
 * list as it was.
 */
function relink(call: MemberCall, change: (partIds: number[], partId: number) => number[]) {
  mustAccept(call)
  const { id } = nodeIn(call, fileOf(call.state, seenProject(call)), 'floor_construction_id')
  const { partIds, link } = one(recordsIn(call), call.params.number('id'))
  link(change(partIds, id))
}

/**
 * Relies on times that begin with year and month: "2024-05-17" gives "2024-05".
 */
const monthOf = ({ time }: PartRecord) => time.slice(0, 7)

/** For everybody who has written something the months in which it was. */
function listMonths(call: MemberCall) {
  const records = recordsIn(call)
  // A Set keeps the order of insertion, and the records come newest first. So whoever wrote last
  // leads the list, and each person's months run backwards.
  return [...new Set(records.map(({ userId }) => userId))].map(user_id => {
    const own = records.filter(({ userId }) => userId === user_id)
    return {
      name: own[0]!.username,
      time: [...new Set(own.map(monthOf))].map(month => ({ name: month.replace('-', '年') + '月', user_id, time: month })),
    }
  })
}

/**
 * The month must be sent in the form that monthOf gives, which is the time field of listMonths and
 * not its displayed name.
 */
const listMonth = (call: MemberCall, type: string) => recordsIn(call, type)
  .filter(record => record.userId === call.params.number('user_id') && monthOf(record) === call.params.text('month'))
  .map(({ id, time, content }) => ({ id, time, content }))
