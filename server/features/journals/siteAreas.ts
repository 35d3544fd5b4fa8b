import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one } from '../../state'
import { companyOf } from '../account/people'
import { seenProject } from '../project/projectFiles'

declare module '../../state' {
  interface State { siteAreas: SiteArea[] }
}

/** A part of a building site by the name that people there give it. */
interface SiteArea {
  id: number
  companyId: number
  /** 0 for an area of the company's own. */
  projectId: number
  name: string
}

export const siteAreas: Feature = {
  tables: ['siteAreas'],

  seed(state, { contractor: { id: companyId }, housing, tunnel }) {
    const add = (projectId: number, name: string) => state.add(state.siteAreas, { companyId, projectId, name })
    for (const name of ['A地块1#楼', 'A地块2#楼', 'B地块地下车库']) add(housing.id, name)
    for (const name of ['K0+200～K0+350段', '3号工作井']) add(tunnel.id, name)
    add(0, '总部办公楼')
  },

  operations: [
    get('v5/worklog/construction-area/index', call => areasAt(call).map(describe)),
    post('v5/worklog/construction-area/add', call => {
      const place = placeOf(call)
      return describe(call.state.add(call.state.siteAreas, { ...place, name: newName(call) }))
    }),
    post('v5/worklog/construction-area/edit', call => {
      const area = one(areasAt(call), call.params.number('id'))
      area.name = newName(call, area)
      return describe(area)
    }),
    post('v5/worklog/construction-area/del', call => {
      const { siteAreas } = call.state
      siteAreas.splice(siteAreas.indexOf(one(areasAt(call), call.params.number('id'))), 1)
    }),
  ],
}

const describe = ({ id, name }: SiteArea) => ({ id, construction_area: name })

/** Requests say twice whether they mean a project (1) or the company (2). */
function placeOf(call: MemberCall) {
  const projectId = call.params.number('project_id')
  if (call.params.number('type') !== (projectId ? 1 : 2)) throw new Refusal('施工区域类型不符')
  return { companyId: companyOf(call.state, call.person).id, projectId: projectId && seenProject(call).id }
}

function areasAt(call: MemberCall) {
  const place = placeOf(call)
  return call.state.siteAreas.filter(({ companyId, projectId }) => companyId === place.companyId && projectId === place.projectId)
}

function newName(call: MemberCall, area?: SiteArea) {
  const name = call.params.text('construction_area').trim()
  if (areasAt(call).some(other => other !== area && other.name === name)) throw new Refusal('该施工区域已存在')
  return name
}
