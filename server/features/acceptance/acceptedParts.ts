import { post, type Feature, type MemberCall } from '../../feature'
import type { State } from '../../state'
import { keepFile } from '../account/files'
import { userOf } from '../account/people'
import { fileOf, seenProject, type ProjectFile } from '../project/projectFiles'
import { regions } from '../project/projectCodes'
import { below, show, type BuildingNode } from '../project/buildings'
import { rebarInspection } from '../sheets/rebarInspection'
import { draw, type FormRecord } from '../sheets/records'
import { archivedIn, pathOf } from './archivedBuildings'
import { filingOf } from './filings'
import { documentsFor, subItems, supportTables } from './processes'

const filledIn = await draw(rebarInspection, {})

/** What a part of a building goes through, which documents that takes, and which parts have some already. */
export const acceptedParts: Feature = {
  seed(state, { housing, managerOnSite }) {
    const file = fileOf(state, housing)
    const building = below(state, file.id)[0]!
    const floor = below(state, file.id, building.id)[0]!
    const section = below(state, file.id, floor.id)[0]!
    const { id: documentId, name } = state.formDocuments.find(({ witnessed }) => witnessed)!
    state.add(state.formRecords, {
      projectId: file.id,
      regionId: file.regionId,
      userId: userOf(state, managerOnSite).id,
      documentId,
      partName: [building, floor, section].map(node => show(state, file, node).name).join('/'),
      partIds: String(section.id),
      processIds: subItems.find(({ name }) => name === '钢筋')!.processes.map(({ id }) => id),
      addedAt: state.ago(2),
      content: {},
      fileId: keepFile(state, filledIn.bytes, filledIn.type, name).id,
      witnessed: {},
    })
  },

  operations: [
    /** For a region the sub-items of its buildings; for a part what it goes through. */
    post('v3/app/project/acceptancePart', call => {
      const { state, params } = call
      const file = fileOf(state, seenProject(call))
      const partName = params.text('inspection_part_name', '')
      const wanted = params.number('building_id', 0)
      const steps = stepsOf(state, file, archivedIn(call).filter(({ id }) => !partName || id === wanted))
      if (!partName) {
        return {
          is_multi: 1,
          part: [...new Set(steps.map(({ division }) => division))]
            .map(name => ({ name, part: steps.filter(({ division }) => division === name) })),
          default_part: steps[0]?.part_tag_id.map(id => ({ id })) ?? [],
        }
      }
      const isMulti = steps.length > 1
      return {
        is_multi: isMulti ? 1 : 0,
        part: steps.map(step => ({ name: step.name, part_tag_id: step.part_tag_id, part: [step] })),
        default_part: isMulti || !steps[0] ? [] : documentsFor(state, steps[0].part_tag_id, file.id, partName),
      }
    }),

    post('v3/app/project/acceptancePartDocument', call => documentsFor(
      call.state, call.params.numbers('part_tag_id'), seenProject(call).id, call.params.text('inspection_part_name'),
    )),

    post('v2/app/acceptanceCategorySupportTable/content', ({ params }) => (params.numbers('part_tag_id').length ? supportTables : [])),

    post('v3/app/projectAcceptanceData/history', call => {
      const file = fileOf(call.state, seenProject(call))
      const records = acceptances(call.state).filter(({ projectId, regionId }) =>
        projectId === file.id && regionId === call.params.number('province_id'))
      const last = new Map(records.map(record => [`${record.partIds} ${record.processIds}`, record]))
      return {
        inspection_part: [...last.values()].reverse()
          .map(record => ({ id: record.id, name: record.partName, ...describePart(call.state, file, record) })),
        acceptance_ids: [...new Set(records.flatMap(({ partIds }) => partIds.split(',').map(Number)))],
      }
    }),

    post('v2/app/operateHistoryRecord/pervProjectAcceptancePart', lastPart),
  ],
}

/** What is done to these buildings; those that go through the same stand together. */
function stepsOf(state: State, file: ProjectFile, buildings: readonly BuildingNode[]) {
  const steps = new Map<string, { division: string; name: string; part_tag_id: number[]; building_id: number[] }>()
  for (const building of buildings) {
    for (const { part_third_id, part_tag_id } of filingOf(state, file, building).rows) {
      const key = `${part_third_id} ${part_tag_id}`
      const item = subItems.find(({ id }) => id === part_third_id)
      const step = steps.get(key) ?? { division: item?.division ?? '其他', name: item?.name ?? '施工流程', part_tag_id, building_id: [] }
      step.building_id.push(building.id)
      steps.set(key, step)
    }
  }
  return [...steps.values()]
}

/** Forms that were filled in for parts which are still there. */
const acceptances = (state: State) => state.formRecords.filter(({ documentId, partIds }) =>
  state.processDocuments.some(({ id }) => id === documentId) && pathOf(state, parseInt(partIds)).length)

function describePart(state: State, file: ProjectFile, { partIds, partName, processIds }: FormRecord) {
  const parents = pathOf(state, parseInt(partIds)).slice(0, -1).map(node => show(state, file, node))
  return {
    building_id: parents[0]?.id ?? parseInt(partIds),
    part_cur_parent: parents.map(({ name }) => name),
    position_id: partIds,
    part_name: partName,
    part_body_name: partName.split('/').slice(parents.length).join('/'),
    part_tag_id: processIds,
  }
}

/** Where the caller has worked last: which part was accepted, and whose progress reported. */
function lastPart({ state, user, params }: MemberCall) {
  const isOwn = ({ userId, projectId }: { userId: number; projectId: number }) =>
    userId === user.id && [0, projectId].includes(params.number('project_id', 0))
  const record = acceptances(state).filter(isOwn).at(-1)
  const report = state.progressReports.filter(isOwn).at(-1)
  const place = record ?? report
  if (!place) return { proid: '' }

  const path = report && pathOf(state, report.partId).slice(0, -1)
  return {
    proid: place.projectId,
    province_id: place.regionId,
    region: regions.find(({ id }) => id === place.regionId)?.name ?? '',
    ...record && { ...describePart(state, fileOf(state, { id: record.projectId }), record), inspection_part_name: record.partName },
    process_info: report && path!.length > 0 && {
      proid: report.projectId,
      province_id: report.regionId,
      building_id: report.buildingId,
      part_cur_parent: path!.map(node => show(state, fileOf(state, { id: report.projectId }), node).name),
    },
  }
}
