import { post, type Feature, type MemberCall } from '../../feature'
import { one, type State } from '../../state'
import { below, isArchived, levelNames, nodeIn, remove, renameNode, show, type BuildingNode } from '../project/buildings'
import { regions } from '../project/projectCodes'
import { editedProject, fileOf, seenProject } from '../project/projectFiles'
import { projectsInView } from '../staff/memberProjects'
import { finishedParts } from './progress'

/** The buildings of a project that can be accepted, by the regions where they are archived. */
export const archivedBuildings: Feature = {
  operations: [
    post('v2/app/project/getRepairProject', ({ state, person }) => projectsInView(state, person)
      .filter(project => fileOf(state, project).status === 1)
      .map(project => ({
        ID: project.id,
        Name: project.name,
        is_accept: isArchived(state, project) ? 1 : 0,
        field_name: levelNames(fileOf(state, project)),
      }))),

    post('v3/app/project/acceptancePartProvince', call => {
      const file = fileOf(call.state, seenProject(call))
      const used = new Set(below(call.state, file.id).map(({ regionId }) => regionId))
      return regions.filter(({ id }) => used.has(id)).map(({ id, name }) => ({ id, name }))
    }),

    post('v3/app/project/processBuilding', call => archivedIn(call).map(({ id }) => id)),

    post('v3/app/project/buildingMajorType', call => {
      const { state, params } = call
      const file = fileOf(state, seenProject(call))
      const wanted = params.numbers('building_id', [])
      const buildings = archivedIn(call).filter(({ id }) => !wanted.length || wanted.includes(id))
      return {
        body: buildings.map(building => show(state, file, building)), nav: file.levels, body_cate_name: levelNames(file),
      }
    }),

    post('v3/app/project/ajaxBuildingMajorType', call => {
      const { state, params } = call
      const file = fileOf(state, seenProject(call))
      const building = one(below(state, file.id), params.number('building_id'))
      const finished = finishedParts(state, file.id)
      const showPart = (node: BuildingNode) => ({ ...show(state, file, node), is_finish: finished.has(node.id) ? 1 : 0 })
      return below(state, file.id, building.id)
        .map(floor => ({ ...showPart(floor), UnitNumber: below(state, file.id, floor.id).map(showPart) }))
    }),

    post('v2/app/project/updateBuildingMajorType', call => {
      const file = fileOf(call.state, editedProject(call))
      renameNode(call.state, file, nodeIn(call, file), call.params.text('value', ''))
    }),
    post('v2/app/project/destroyBuildingMajorType', call => {
      remove(call.state, nodeIn(call, fileOf(call.state, editedProject(call))))
    }),
  ],
}

export const archivedIn = (call: MemberCall) => {
  const regionId = call.params.number('province_id')
  return below(call.state, seenProject(call).id).filter(building => building.regionId === regionId)
}

/** A part with what it lies in, from the building down. */
export function pathOf(state: State, id: number): BuildingNode[] {
  const node = state.buildingNodes.find(node => node.id === id)
  return node ? [...pathOf(state, node.parentId), node] : []
}
