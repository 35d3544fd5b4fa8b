import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one } from '../../state'
import { nameOf } from '../account/people'
import { received, sum } from '../devices/amounts'
import { mustUse } from '../organisation/menu'
import { seenProject } from '../project/projectFiles'
import { projectsInView } from '../staff/memberProjects'
import {
  cardMaterials, cardSuppliers, groupsBy, loadsOf, materialsOf, optionsBy, passes, suppliersOf, tankOptions,
  type TankLoad,
} from './tanks'

/** What came into the tanks of a project, with the tickets that came along. */
export const tankReceiving: Feature = {
  operations: [
    post('v2/app/device/receiptMaterialBaseData', call => {
      mustReceive(call)
      return optionsBy(call, {
        device: project => tankOptions(call.state, project),
        material_type: project => materialsOf(call.state, project),
      })
    }),
    post('v2/app/device/receiptMaterial', call => {
      mustReceive(call)
      const { state } = call
      const loads = loadsOf(state, seenProject(call), true)
        .filter(({ materialId, tankId, at }) => passes(call, { material_type: materialId, deviceinout_id: tankId }, at))
      return groupsBy(loads, ({ materialId }) => materialId).map(group => ({
        materialmain_id: group[0]!.materialId,
        materialmain_name: one(cardMaterials, group[0]!.materialId).name,
        record: group.map(load => ({
          id: load.id,
          device_code: one(state.cardTanks, load.tankId).number,
          company: one(cardSuppliers, load.supplierId).name,
          receipt_date: load.at,
          receipt_user_name: nameOf(state, load.receiverId),
          material_receipt_before_balance: load.before,
          material_receipt_after_balance: load.after,
          material_receipt_balance: received([load]),
          ticket_balance: load.ticket,
          merge_level: load.isJoined ? 1 : 0,
        })),
      }))
    }),
    post('v2/app/device/addReceiptMaterialBalance', call => {
      mustReceive(call)
      const { state, params } = call
      one(loadsOf(state, seenProject(call), true), params.number('deviceinout_card_material_record_id')).ticket = params.number('balance')
    }),
    post('v2/app/device/mergeByIds', call => {
      const { state } = call
      const loads = namedLoads(call)
      const isAlike = (load: TankLoad) => load.tankId === loads[0]!.tankId && load.supplierId === loads[0]!.supplierId
      if (loads.length < 2 || !loads.every(isAlike)) throw new Refusal('请选择相同的类别')
      const parts = loads.flatMap(load => (load.isJoined ? state.tankLoads.filter(({ joinedInto }) => joinedInto === load.id) : [load]))
      state.tankLoads = state.tankLoads.filter(load => !(load.isJoined && loads.includes(load)))
      const first = parts[0]!
      const { id } = state.add(state.tankLoads, {
        ...first,
        id: state.newId(),
        after: sum([first.before, received(parts)]),
        ticket: sum(loads.map(({ ticket }) => ticket)),
        isJoined: true,
        joinedInto: undefined,
      })
      for (const part of parts) part.joinedInto = id
    }),
    post('v2/app/device/restoreMerge', call => {
      const { state } = call
      const [joined] = namedLoads(call)
      if (!joined?.isJoined) throw new Refusal('该记录未合并')
      state.tankLoads = state.tankLoads.filter(load => load !== joined)
      for (const load of state.tankLoads) if (load.joinedInto === joined.id) load.joinedInto = undefined
    }),

    post('v2/app/device/receiveStatFilterOptions', call => {
      mustReceive(call)
      const project = seenProject(call)
      return { materials: materialsOf(call.state, project), suppliers: suppliersOf(call.state, project) }
    }),
    post('v2/app/device/receiveStat', call => {
      mustReceive(call)
      const { state, params } = call
      const materials = params.numbers('materialmain_id', [])
      const loads = loadsOf(state, seenProject(call), true).filter(({ materialId, supplierId }) =>
        (!materials.length || materials.includes(materialId)) && [0, supplierId].includes(params.number('supplier_id', 0)))
      return groupsBy(loads, ({ supplierId }) => supplierId).map(group => ({
        record: groupsBy(group, ({ tankId }) => tankId).map(rows => ({
          supplier: one(cardSuppliers, rows[0]!.supplierId).name,
          device: one(state.cardTanks, rows[0]!.tankId).number,
          material: one(cardMaterials, rows[0]!.materialId).name,
          ...tons(rows),
          merge_level: rows.some(({ isJoined }) => isJoined) ? 1 : 0,
        })),
        summary: tons(group),
      }))
    }),
  ],
}

const mustReceive = (call: MemberCall) => mustUse(call, 'project_receive_material')

const tons = (loads: TankLoad[]) => ({ receive_ton: received(loads), ticket_ton: sum(loads.map(({ ticket }) => ticket)) })

/** The loads that a request names by their ids, in the projects that the caller sees. */
function namedLoads(call: MemberCall) {
  mustReceive(call)
  const { state, person, params } = call
  const seen = projectsInView(state, person).flatMap(project => loadsOf(state, project, true))
  return params.numbers('id').map(id => one(seen, id))
}

