/*
 * Answers questions about how construction goes: the projects in view, the archived buildings of
 * one, the progress reports of a building and the negotiations. It has no table of its own but
 * draws on state.progressReports and recordsIn, and renames their fields for the answers.
 */
import { get, post, type Feature } from '../../feature'
import { fileOf, seenProject } from '../project/projectFiles'
import { show } from '../project/buildings'
import { projectsInView } from '../staff/memberProjects'
import { archivedIn, pathOf } from './archivedBuildings'
import { recordsIn } from './progress'

/** How construction goes, for those who talk business with the client. */
export const situation: Feature = {
  operations: [
    get('project/getrepairproject', ({ state, person }) => projectsInView(state, person).map(({ id, name }) => ({ ID: id, Name: name }))),
    post('v2/app/projectTaskReport/constructSituate', call => {
      const file = fileOf(call.state, seenProject(call))
      return { nav: archivedIn(call).map(building => show(call.state, file, building)) }
    }),
    post('v2/app/projectTaskReport/employPartTaskReport', call => {
      const { state, params } = call
      const file = fileOf(state, seenProject(call))
      // Lists every report of the building, also those that a later one overrides, with the last
      // added first. The filter has already made a new array, so reverse doesn't disturb the order
      // in the state, on which finishedParts depends.
      return state.progressReports
        .filter(({ projectId, buildingId }) => projectId === file.id && buildingId === params.number('building_id'))
        .map(({ partId, addedAt, isFinished }) => ({
          project_part_name: pathOf(state, partId).map(node => show(state, file, node).name).join('/'),
          addtime: addedAt,
          status_name: isFinished ? '已完成' : '未完成',
          floor_construction_id: partId,
        })).reverse()
    }),
    post('v2/app/projectTaskReport/negotiateReport', call => recordsIn(call, 'negotiateLog')
      .map(({ content, username, time, excel_file }) => ({ memo: content, username, addtime: time, excel_file }))),
  ],
}
