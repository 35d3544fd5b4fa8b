/*
 * Files buildings, floors and sections under a type of work as flat rows in state.typedParts, and
 * builds the nested answer from them. New rows go through file, which skips those already there;
 * deletions go through erase, which also restores the level above. A separate operation lists the
 * project's buildings from its building nodes, independent of these rows. The last two let a
 * company add and delete its own types of work.
 */
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf } from '../account/people'
import { below, type BuildingNode } from '../project/buildings'
import { regions } from '../project/projectCodes'
import { editedProject, mustEdit, seenProject } from '../project/projectFiles'

declare module '../../state' {
  interface State { typedParts: TypedPart[] }
}

/** A building, one of its floors or a section of that, as an older page files it under a type of work. */
interface TypedPart {
  id: number
  projectId: number
  typeId: number
  region: string
  building: number
  /**
   * Absent when the row stands for the building as a whole.
   */
  floor?: number
  /**
   * Absent when the row stands for the whole floor.
   */
  section?: number
}

export const typedBuildings: Feature = {
  tables: ['typedParts'],

  operations: [
    get('project/getprovince', () => regions.map(({ id, name }) => ({ id, xprovince_name: name }))),

    get('project/getbulidingfloormajortype', call => {
      const parts = partsIn(call)
      // Gives the distinct numbers of one level; rows that don't reach that level add nothing. The
      // compare function matters, as a plain sort goes by text and puts 10 before 2.
      const within = (parts: TypedPart[], level: 'building' | 'floor' | 'section') =>
        [...new Set(parts.flatMap(part => part[level] ?? []))].sort((one, other) => one - other)
      // Rows for building 1, for its floor 3 and for section 2 on that floor become one building
      // with one floor with one section. Floor 1000 gets the name 屋面层, others their number with 层.
      return within(parts, 'building').map(building => {
        const own = parts.filter(part => part.building === building)
        return {
          BuildingNumber: building,
          region: own[0]!.region,
          LayerNumber: within(own, 'floor').map(floor => ({
            LayerNumber: floor,
            LayerCode: floor === 1000 ? '屋面层' : `${floor}层`,
            UnitNumber: within(own.filter(part => part.floor === floor), 'section').map(UnitNumber => ({ UnitNumber })),
          })),
        }
      })
    }),

    post('project/addbulidingfloormajortype', call => {
      const { state, params } = call
      const projectId = editedProject(call, 'proid').id
      const region = params.text('region')
      for (const typeId of params.numbers('majortype')) {
        // Pairs each type with each building: two types and three buildings make up to six rows,
        // less those already filed.
        for (const building of params.numbers('numbers')) file(state, { projectId, typeId, region, building })
      }
    }),
    post('project/addmajoryypelayernumber', call => {
      const { state, params } = call
      const part = {
        projectId: editedProject(call, 'proid').id,
        typeId: params.number('majortype'),
        region: params.text('region', ''),
        building: params.number('number'),
        floor: params.number('layernumber'),
      }
      const sections = params.numbers('unitnumber', [])
      // Without sections the loop runs once with undefined and files the floor itself; over an
      // empty list it would file nothing.
      for (const section of sections.length ? sections : [undefined]) file(state, { ...part, section })
    }),

    post('project/delbuildingnumber', call => erase(call, [])),
    post('project/dellayernumber', call => erase(call, ['layernumber'])),
    post('project/delunitnumber', call => erase(call, ['layernumber', 'unitnumber'])),

    post('v2/app/project/buildUnitFloorNumberList', call => {
      const { state } = call
      const projectId = seenProject(call, 'proid').id
      // "3" becomes the number 3, while a value like "A" gives NaN and stays text. "0" stays text
      // too, because 0 is falsy.
      const name = ({ value }: BuildingNode) => ({ name: Number(value) || value })
      return below(state, projectId).map(building => {
        const floors = below(state, projectId, building.id)
        // Keyed by value, so a section that occurs on several floors is listed once for the
        // building.
        const sections = new Map(floors.flatMap(floor => below(state, projectId, floor.id)).map(section => [section.value, name(section)]))
        // A building without sections still gets one entry, with the name 0.
        return { ...name(building), LayerNumber: floors.map(name), UnitNumber: sections.size ? [...sections.values()] : [{ name: 0 }] }
      })
    }),

    post('workmajortype/add', call => {
      mustEdit(call)
      const { state, person, params } = call
      const { id: companyId } = companyOf(state, person)
      state.add(state.projectTypes, { companyId, name: params.text('name'), specifications: [], processes: [] })
    }),
    post('workmajortype/del', call => {
      mustEdit(call)
      const { state, person, params } = call
      const type = one(state.projectTypes, params.number('id'))
      // A type may be deleted only from within the company that it belongs to.
      if (type.companyId !== companyOf(state, person).id) throw new Refusal('无法删除此类型')
      state.projectTypes.splice(state.projectTypes.indexOf(type), 1)
    }),
  ],
}

/**
 * Needs proid and majortype in the request, so every operation that calls this must receive both.
 */
const partsIn = (call: MemberCall) => {
  const { id } = seenProject(call, 'proid')
  return call.state.typedParts.filter(({ projectId, typeId }) => projectId === id && typeId === call.params.number('majortype'))
}

/**
 * Equal means the same project, type, building, floor and section, where a missing floor equals
 * only a missing floor. The region isn't compared: filing a part again keeps the first row with
 * its region.
 */
function file(state: State, part: Omit<TypedPart, 'id'>) {
  const isThere = state.typedParts.some(({ projectId, typeId, building, floor, section }) => projectId === part.projectId
    && typeId === part.typeId && building === part.building && floor === part.floor && section === part.section)
  if (!isThere) state.add(state.typedParts, part)
}

function erase(call: MemberCall, deeper: ('layernumber' | 'unitnumber')[]) {
  // Called for its check alone, since partsIn below goes through seenProject and not
  // editedProject.
  editedProject(call, 'proid')
  // Names that aren't in deeper leave floor or section undefined, which matches everything below.
  // Number 2 alone takes building 2 with all its floors; with layernumber 3 it takes floor 3 and
  // its sections.
  const [building, floor, section] = ['number', ...deeper].map(name => call.params.number(name))
  const gone = partsIn(call).filter(part => part.building === building
    && [undefined, part.floor].includes(floor) && [undefined, part.section].includes(section))
  if (!gone.length) throw new Refusal('部位不存在')
  call.state.typedParts = call.state.typedParts.filter(part => !gone.includes(part))
  // What lay around it stays.
  const { projectId, typeId, region } = gone[0]!
  // Read from a removed row, since that may have been the last one to hold the region.
  const around = { projectId, typeId, region, building: gone[0]!.building }
  // Removing section 2 of floor 3 files floor 3 again, and removing floor 3 files the building,
  // unless such a row is there. A removed building leaves nothing behind.
  if (section !== undefined) file(call.state, { ...around, floor })
  else if (floor !== undefined) file(call.state, around)
}
