/*
 * Reads and sets what is accepted of each building in a project: its region, its specification and
 * the rows of parts with their processes. A request first resolves its project, through
 * seenProject for reading or editedProject for changing, and then a building among those below it.
 * The writing operations here store through keep, which leaves one filing per building in
 * state.filings. Reading goes through filingOf, which works out a default from the project where
 * nothing is stored.
 */
import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { specificationsFor } from '../account/professionalCategory'
import { may } from '../organisation/rights'
import { below, show, type BuildingNode } from '../project/buildings'
import { bodyCategories, partCategories, regions } from '../project/projectCodes'
import { editedProject, fileOf, seenProject, type ProjectFile } from '../project/projectFiles'
import { subItems } from './processes'

declare module '../../state' {
  interface State { filings: Filing[] }
}

/** What is accepted of a building; one without a filing takes every part of the work. */
interface Filing {
  /** Of the building. */
  id: number
  specificationId: number
  rows: FilingRow[]
}

/**
 * The fields are named as in requests and answers, so that a row can be spread into an answer
 * without renaming. The first three ids lead down the tree of divisions, and part_tag_id holds the
 * ids of the processes chosen below the third.
 */
interface FilingRow {
  part_id: number
  part_two_id: number
  part_third_id: number
  part_tag_id: number[]
}

export const filings: Feature = {
  tables: ['filings'],

  operations: [
    post('v2/app/project/typeArchive', call => {
      const file = fileOf(call.state, seenProject(call))
      // The cast tells the compiler that there is a first level, so a project needs at least one
      // entry in its levels.
      const [{ name: field, ename }] = file.levels as [ProjectFile['levels'][number]]
      return {
        is_manager: isManager(call) ? 1 : 0,
        is_setting_acceptance_category: 1,
        is_general_contract_company: 1,
        unsetting_acceptance_category_notice: '',
        data: below(call.state, file.id).map(building => ({ name: show(call.state, file, building).name, value: building.value })),
        province: regions.map(({ id, name }) => ({ id, name })),
        ename,
        field,
        province_id: file.regionId,
        acceptance_specification_id: file.specificationId,
      }
    }),

    /** Managers say by which rules a building is accepted, others only what is done to it. */
    post('v3/app/acceptanceDocument/getCategory', call => {
      const { params } = call
      const [regionId, categoryId] = [params.number('province_id'), params.number('cate_id', 0)]
      const professional = specificationsFor(regionId, categoryId)
      // Professional specifications win for managers and others alike; the role matters only when
      // this list is empty.
      if (professional.length) return professional.map(({ id, name, cate }) => ({ id, name, cate }))
      if (!isManager(call)) return subItems.flatMap(({ processes }) => processes)
      // Every specification of the region gets the same tree, because divisions doesn't depend on
      // the specification.
      return one(regions, regionId).acceptance_specification.map(({ id, name }) => ({ id, name, cate: divisions }))
    }),

    post('v3/app/project/buildingNumberMajorType', call => {
      const file = fileOf(call.state, seenProject(call))
      return below(call.state, file.id).map(building => ({
        id: building.id,
        is_acceptance: building.regionId ? 1 : 0,
        region: regions.find(({ id }) => id === building.regionId)?.name ?? '',
        building_code: show(call.state, file, building).name,
      }))
    }),

    post('v3/app/project/buildingNumberMajorTypeInfo', call => {
      const { state } = call
      const file = fileOf(state, seenProject(call))
      const building = buildingIn(call, file)
      const region = one(regions, building.regionId ?? 0)
      // Where nothing is stored this is the worked-out default, so a building that only has a
      // region still gets rows.
      const { specificationId, rows } = filingOf(state, file, building)
      // Sought in all regions and not just the building's own, because a default filing takes its
      // specification from the project, whose region is kept separately.
      const specification = regions.flatMap(region => region.acceptance_specification).find(({ id }) => id === specificationId)!
      // The second level is flattened across all divisions, so that a row's name is found by its
      // id alone.
      const [firsts, seconds] = [partCategories, partCategories.flatMap(({ children }) => children)]
      // An id in a row that matches no category leaves its name empty instead of failing the
      // answer.
      return {
        province_id: region.id,
        region: region.name,
        acceptance_specification_id: specificationId,
        acceptance_specification_name: specification.name,
        building_id: building.id,
        building_code: show(state, file, building).name,
        part: rows.map(row => ({
          ...row,
          part_name: firsts.find(({ id }) => id === row.part_id)?.label ?? '',
          part_two_name: seconds.find(({ id }) => id === row.part_two_id)?.label ?? '',
          part_third_name: subItems.find(({ id }) => id === row.part_third_id)?.name ?? '',
          project_acceptance_document_id: building.id,
        })),
      }
    }),

    post('v3/app/project/addBuildingMajorTypeAndProvince', call => {
      const { state, params } = call
      const file = fileOf(state, editedProject(call))
      const region = one(regions, params.number('province_id'))
      // The request may carry 3 or "3", while a building's value is text, so both are compared as
      // text.
      const wanted = params.list<string | number>('numbers').map(String)
      // Values that match no building are dropped without notice. With ["1", "9"] and no building
      // 9, building 1 is still filed; the refusal comes only when nothing is left.
      const buildings = below(state, file.id).filter(({ value }) => wanted.includes(value))
      if (!buildings.length) throw new Refusal('请选择楼号')
      // Read before the loop, so that a refusal over the rows leaves no building with a changed
      // region.
      const rows = rowsIn(call)
      for (const building of buildings) {
        building.regionId = region.id
        // The filings of all chosen buildings share one rows array. Replace a filing through keep
        // instead of editing its rows in place, or the other buildings change with it.
        keep(state, { id: building.id, specificationId: params.number('acceptance_specification_id', 0), rows })
      }
    }),
    post('v3/app/project/updateBuildingMajorTypeAndProvince', call => {
      const building = buildingIn(call, fileOf(call.state, editedProject(call)))
      // Replaces the filing as a whole; the building's region stays as it was.
      keep(call.state, { id: building.id, specificationId: call.params.number('acceptance_specification_id', 0), rows: rowsIn(call) })
    }),
    post('v3/app/project/destroyBuildingMajorType', call => {
      const building = buildingIn(call, fileOf(call.state, editedProject(call)))
      // Region and filing go together: without the region the list shows is_acceptance 0, and
      // without the filing filingOf falls back to the default.
      building.regionId = undefined
      call.state.filings = call.state.filings.filter(({ id }) => id !== building.id)
    }),
  ],
}

/**
 * Decided by the right to edit projects, not by a role.
 */
const isManager = ({ state, person }: MemberCall) => may(state, person, 'editProjects')

/**
 * Searches only below the given project, so the id of a building elsewhere doesn't match.
 */
const buildingIn = ({ state, params }: MemberCall, file: ProjectFile) => one(below(state, file.id), params.number('building_id'))

/**
 * Drops an earlier filing of the same building before adding the new one, which lets filingOf take
 * the first match.
 */
function keep(state: State, filing: Filing) {
  state.filings = [...state.filings.filter(({ id }) => id !== filing.id), filing]
}

function rowsIn({ params }: MemberCall): FilingRow[] {
  // The type given to list is a claim and converts nothing, hence Number on each id. Picking the
  // four fields also keeps anything else that was sent out of the state.
  const rows = params.list<FilingRow>('part').map(({ part_id, part_two_id, part_third_id, part_tag_id }) => ({
    part_id: Number(part_id), part_two_id: Number(part_two_id), part_third_id: Number(part_third_id), part_tag_id: part_tag_id.map(Number),
  }))
  // There must be a row, and each row needs a process: one row with an empty part_tag_id refuses
  // the whole request.
  if (!rows.length || rows.some(({ part_tag_id }) => !part_tag_id.length)) throw new Refusal('请选择施工流程')
  return rows
}

/** The parts of the work with their processes below them, as far as these are known. */
const divisions = partCategories.map(division => ({
  ...division,
  children: division.children.map(sub => ({
    ...sub,
    children: sub.children.map(item => ({
      ...item,
      children: subItems.find(({ id }) => id === item.id)?.processes.map(({ id, name }) => ({ id, label: name })) ?? [],
    })),
  })),
}))

/** What the file's buildings consist of says what is done to them. */
export function filingOf(state: State, file: ProjectFile, { id }: BuildingNode): Filing {
  const own = state.filings.find(filing => filing.id === id)
  if (own) return own
  const { id: bodyId } = one(bodyCategories, file.bodyId)
  // Takes the sub-items that subItems lists for the project's body type, each with all its
  // processes. For body 51, sub-item 725 gives part_tag_id [734, 735], while 721 belongs to body
  // 52 and is left out.
  const rows = divisions.flatMap(division => division.children.flatMap(sub => sub.children
    .filter(item => subItems.some(known => known.id === item.id && known.bodyId === bodyId))
    .map(item => ({ part_id: division.id, part_two_id: sub.id, part_third_id: item.id, part_tag_id: item.children.map(({ id }) => id) }))))
  // The default isn't stored, so it follows the project's specification and body type until keep
  // saves a filing of the building's own.
  return { id, specificationId: file.specificationId, rows }
}
