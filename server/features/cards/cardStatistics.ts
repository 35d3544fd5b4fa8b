import { post, type Feature, type MemberCall } from '../../feature'
import { one } from '../../state'
import { nameOf } from '../account/people'
import { received, sum } from '../devices/amounts'
import { mustUse } from '../organisation/menu'
import { seenProject } from '../project/projectFiles'
import { balancesOf, cardsOf, holdersOf } from './materialCards'
import {
  cardMaterials, cardSuppliers, drawn, drawsOf, groupsBy, loadsOf, materialsOf, optionsBy, passes, stockOf, suppliersOf, tankOptions,
  tanksOf,
} from './tanks'

/** Loads and draws, summed up by material, card, holder and supplier. */
export const cardStatistics: Feature = {
  operations: [
    post('v2/app/device/materialSummaryBaseData', call => {
      mustSee(call)
      const { state } = call
      return optionsBy(call, {
        material: project => materialsOf(state, project).map(({ id, name }) => ({ materialmain_id: id, materialmain_name: name })),
        device: project => tanksOf(state, project).map(({ id, number }) => ({ deviceinout_id: id, device_code: number })),
      })
    }),
    post('v2/app/device/materialSummary', call => {
      mustSee(call)
      const { state } = call
      const project = seenProject(call)
      return materialsOf(state, project).map(({ id, name }) => {
        const isIt = ({ materialId }: { materialId: number }) => materialId === id
        const tanks = tanksOf(state, project).filter(isIt)
        return {
          materialmain_id: id,
          materialmain_name: name,
          clout_balance: sum(tanks.map(tank => stockOf(state, tank))),
          device: tanks.map(({ number }) => number),
          receive_balance: received(loadsOf(state, project).filter(isIt)),
          material_used_balance: drawn(drawsOf(state, project).filter(isIt)),
        }
      })
    }),
    post('v2/app/device/materialSummaryList', call => {
      mustSee(call)
      const { state } = call
      const project = seenProject(call)
      const tanks = tanksOf(state, project).filter(({ id, materialId }) =>
        passes(call, { materialmain_id: materialId, deviceinout_id: id }, call.params.text('start_time', '2000')))
      const isAskedFor = ({ at }: { at: string }) => passes(call, {}, at)
      return groupsBy(tanks, ({ materialId }) => materialId).map(group => {
        const record = group.map(tank => ({
          materialmain_name: one(cardMaterials, tank.materialId).name,
          device_code: tank.number,
          receive_balance: received(loadsOf(state, project).filter(load => load.tankId === tank.id && isAskedFor(load))),
          material_used_balance: drawn(drawsOf(state, project).filter(draw => draw.tankId === tank.id && isAskedFor(draw))),
          clout_balance: stockOf(state, tank),
        }))
        const total = (field: 'receive_balance' | 'material_used_balance' | 'clout_balance') => sum(record.map(row => row[field]))
        return {
          record,
          summary: {
            receive_balance_summary: total('receive_balance'),
            material_used_balance_summary: total('material_used_balance'),
            clout_balance_summary: total('clout_balance'),
          },
        }
      })
    }),

    post('v2/app/device/materialDetailBaseData', call => {
      mustSee(call)
      const { state } = call
      return optionsBy(call, {
        material: project => materialsOf(state, project),
        device: project => tankOptions(state, project),
        user: project => holdersOf(state, project),
        card: project => cardsOf(state, project).map(({ id, number }) => ({ deviceinout_card_id: id, card_code: number })),
      })
    }),
    post('v2/app/device/materialDetailList', call => {
      mustSee(call)
      return drawsAskedFor(call).map(({ card, material, tank, draw }) => ({
        materialmain_name: material.name,
        device_code: tank.number,
        group_name: nameOf(call.state, card.holderId),
        card_code: card.number,
        cur_card_balance: balancesOf(call.state, card).find(({ name }) => name === material.name)?.balance ?? 0,
        used_balance: draw.tons,
        time: draw.at,
      }))
    }),

    post('v2/app/support/userBaseData', call => {
      mustSee(call)
      const { state } = call
      return optionsBy(call, {
        user: project => holdersOf(state, project),
        material: project => materialsOf(state, project),
        device: project => tankOptions(state, project),
        card: project => cardsOf(state, project).map(({ number }) => ({ card_code: number })),
      })
    }),
    post('v2/app/support/userList', call => {
      mustSee(call)
      return groupsBy(drawsAskedFor(call), ({ card }) => card.holderId).map(group => ({
        record: group.map(({ card, material, tank, draw }) => ({
          group_name: nameOf(call.state, card.holderId),
          card_code: card.number,
          material_name: material.name,
          device_code: tank.number,
          clq_balance: draw.before,
          clh_balance: sum([draw.before, -draw.tons]),
          cl_balance: draw.tons,
          time: draw.at,
        })),
        summary: {
          clq_summary: sum(group.map(({ draw }) => draw.before)),
          clh_summary: sum(group.map(({ draw }) => draw.before - draw.tons)),
          cl_summary: drawn(group.map(({ draw }) => draw)),
        },
      }))
    }),

    post('v2/app/support/supportBaseData', call => {
      mustSee(call)
      const { state } = call
      return optionsBy(call, {
        support: project => suppliersOf(state, project),
        material: project => materialsOf(state, project),
      })
    }),
    post('v2/app/support/supportList', call => {
      mustSee(call)
      const loads = loadsOf(call.state, seenProject(call)).filter(({ supplierId, materialId, at }) =>
        passes(call, { materialsupport_id: supplierId, material_type: materialId }, at))
      return groupsBy(loads, ({ supplierId }) => supplierId).map(group => ({
        record: group.map(load => ({
          materialsupport_name: one(cardSuppliers, load.supplierId).name,
          material_name: one(cardMaterials, load.materialId).name,
          receive_balance: received([load]),
          time: load.at,
        })),
        summary: received(group),
      }))
    }),
  ],
}

const mustSee = (call: MemberCall) => mustUse(call, 'statistical_summary')

/** The pages name a card by its id or number, and a material in two ways. */
function drawsAskedFor(call: MemberCall) {
  const { state } = call
  return drawsOf(state, seenProject(call)).map(draw => ({
    draw,
    card: one(state.materialCards, draw.cardId),
    tank: one(state.cardTanks, draw.tankId),
    material: one(cardMaterials, draw.materialId),
  })).filter(({ draw, card, tank, material }) => passes(call, {
    materialmain_id: material.id,
    material_type: material.id,
    deviceinout_id: tank.id,
    username: card.holderId,
    deviceinout_card_id: card.id,
    card_code: card.number,
  }, draw.at))
}
