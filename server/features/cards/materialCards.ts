import { post, type Feature, type MemberCall } from '../../feature'
import { newestFirst, one, type State } from '../../state'
import { nameOf, type Person } from '../account/people'
import { sum } from '../devices/amounts'
import { mustUse } from '../organisation/menu'
import type { Project } from '../organisation/organisation'
import { seenProject } from '../project/projectFiles'
import { cardMaterials, drawn, drawsOf, optionsBy, projectOptions, stockOf, tankOptions, tanksOf, materialsOf } from './tanks'

declare module '../../state' {
  interface State {
    materialCards: MaterialCard[]
    cardPurchases: CardPurchase[]
  }
}

/** Lets its holder draw material from the tanks of a project. */
export interface MaterialCard {
  id: number
  projectId: number
  number: string
  holderId: number
  openedAt: string
  /** 0 in use, 1 refunded, 2 deleted. */
  state: 0 | 1 | 2
}

interface CardPurchase {
  id: number
  cardId: number
  materialId: number
  tons: number
  price: number
  kind: string
  at: string
}

export const materialCards: Feature = {
  tables: ['materialCards', 'cardPurchases'],

  seed(state, { housing, tunnel, workerOnSite, foremanOnSite, guestOnSite }) {
    const open = (project: Project, number: string, holder: Person, days: number, now: MaterialCard['state'] = 0) =>
      state.add(state.materialCards, { projectId: project.id, number, holderId: holder.id, openedAt: state.ago(days), state: now })
    const buy = ({ id: cardId }: MaterialCard, materialId: number, tons: number, price: number, days: number, kind = '购料') =>
      state.add(state.cardPurchases, { cardId, materialId, tons, price, kind, at: state.ago(days) })
    const draw = ({ id: cardId, projectId }: MaterialCard, number: string, tons: number, days: number) => {
      const tank = tanksOf(state, { id: projectId }).find(tank => tank.number === number)!
      const { id: tankId, materialId } = tank
      state.add(state.cardDraws, { cardId, tankId, materialId, at: state.ago(days), before: stockOf(state, tank), tons })
    }
    const returned = open(housing, 'K0418002', guestOnSite, 40, 1)
    buy(returned, 1, 2, 960, 38)
    draw(returned, 'LG-01', 2, 15)
    const steel = open(housing, 'K0418001', foremanOnSite, 45)
    buy(steel, 1, 12, 5760, 44)
    buy(steel, 2, 8.5, 0, 20, '领料')
    draw(steel, 'LG-01', 3.25, 5)
    draw(steel, 'LG-02', 2.4, 3)
    draw(steel, 'LG-01', 1.15, 1)
    const walls = open(housing, 'K0418003', workerOnSite, 10)
    buy(walls, 1, 5, 2400, 9)
    draw(walls, 'LG-01', 4.6, 2)
    buy(open(tunnel, 'K0511001', foremanOnSite, 8), 1, 6, 2880, 8)
  },

  operations: [
    post('v2/app/device/materialCard', call => {
      mustUse(call, 'material_card')
      return projectOptions(call).map(project => ({ ...project, user: holdersOf(call.state, project) }))
    }),
    post('v2/app/device/materialCardList', call => {
      mustUse(call, 'material_card')
      const { state, params } = call
      return cardsOf(state, seenProject(call))
        .filter(({ holderId }) => [0, holderId].includes(params.number('name', 0)))
        .map(card => ({
          id: card.id,
          card_code: card.number,
          name: nameOf(state, card.holderId),
          material_name: balancesOf(state, card),
          is_lock: card.state,
        }))
    }),
    post('v2/app/device/cardInfo', call => {
      mustUse(call, 'material_card')
      const { state } = call
      const project = seenProject(call)
      const card = namedCard(call, 'id')
      const materials = balancesOf(state, card)
      const usable = tanksOf(state, project).filter(tank => materials.some(({ name }) => name === one(cardMaterials, tank.materialId).name))
      return {
        card_code: card.number,
        group_name: nameOf(state, card.holderId),
        material_name: materials.length ? materials.map(({ name }) => name).join('、') : [],
        item_name: project.name,
        device: usable.map(({ number }) => number).join('、'),
        open_time: card.openedAt,
      }
    }),
    post('v2/app/device/materialRecordList', call => {
      mustUse(call, 'material_card')
      return { history: purchasesOf(call.state, namedCard(call, 'id')) }
    }),
    post('v2/app/device/cardUseRecord', call => {
      mustUse(call, 'material_card')
      const { state } = call
      const card = namedCard(call, 'id')
      const draws = state.cardDraws.filter(({ cardId }) => cardId === card.id)
      return {
        history: newestFirst(draws, ({ at }) => at).map(({ tankId, materialId, tons, at }) => ({
          device_code: one(state.cardTanks, tankId).number,
          material_name: one(cardMaterials, materialId).name,
          balance: tons,
          time: at,
        })),
      }
    }),

    post('v2/app/device/baseShipment', call => {
      mustUse(call, 'deliver_product_manager')
      const { state } = call
      return optionsBy(call, {
        device: project => tankOptions(state, project),
        material_type: project => materialsOf(state, project),
        user: project => holdersOf(state, project),
        card_code: project => cardsOf(state, project).map(({ number }) => number),
      })
    }),
    post('v2/app/device/shipmentList', call => {
      mustUse(call, 'deliver_product_manager')
      const { state, params } = call
      const project = seenProject(call)
      const cards = cardsOf(state, project)
      const isAskedFor = (name: string, value: number | string) => !params.has(name) || params.text(name) === String(value)
      return tanksOf(state, project)
        .filter(tank => isAskedFor('deviceinout_id', tank.id) && isAskedFor('materialmain_id', tank.materialId))
        .map(tank => ({ tank, draws: state.cardDraws.filter(({ tankId }) => tankId === tank.id) }))
        .filter(({ draws }) => !(params.has('username') || params.has('card_code')) || draws.some(({ cardId }) => {
          const card = one(cards, cardId)
          return isAskedFor('username', card.holderId) && isAskedFor('card_code', card.number)
        }))
        .map(({ tank, draws }) => ({
          device_id: tank.id,
          device_code: tank.number,
          tank_stock: stockOf(state, tank),
          materialmain: draws.length
            ? [{ name: one(cardMaterials, tank.materialId).name, balance: drawn(draws), is_current: true }]
            : [],
          card_total: new Set(draws.map(({ cardId }) => cardId)).size,
        }))
    }),
    post('v2/app/device/shipmentDetail', call => {
      mustUse(call, 'deliver_product_manager')
      const { state } = call
      const project = seenProject(call)
      const tank = namedTank(call)
      const material = one(cardMaterials, tank.materialId)
      const cards = cardsOf(state, project).filter(card => drawsWith(state, card, tank.id).length)
      return {
        name: project.name,
        device_code: tank.number,
        project_id: project.id,
        deviceinout_id: tank.id,
        record: cards.map(card => ({
          deviceinout_card_id: card.id,
          materialmain_id: material.id,
          material_name: material.name,
          is_current: true,
          username: nameOf(state, card.holderId),
          card_code: card.number,
          is_refund_card: card.state,
          cur_card_surplus_weight: balancesOf(state, card).find(({ name }) => name === material.name)?.balance ?? 0,
          total_balance: drawn(drawsWith(state, card, tank.id)),
        })),
      }
    }),
    post('v2/app/device/shipmentCardUsed', call => {
      const { head, draws } = cardAtTank(call)
      return { ...head, record: newestFirst(draws, ({ at }) => at).map(({ at, tons }) => ({ time: at, balance: tons })) }
    }),
    post('v2/app/device/pickMaterialList', call => {
      const { head, card } = cardAtTank(call)
      return { ...head, record: purchasesOf(call.state, card, call.params.number('materialmain_id')) }
    }),
  ],
}

export const cardsOf = (state: State, { id }: { id: number }) => state.materialCards.filter(({ projectId }) => projectId === id)

export function holdersOf(state: State, project: { id: number }) {
  const ids = new Set(cardsOf(state, project).map(({ holderId }) => holderId))
  return [...ids].map(id => ({ id, name: nameOf(state, id) }))
}

const drawsWith = (state: State, { id }: MaterialCard, tankId: number) =>
  state.cardDraws.filter(draw => draw.cardId === id && draw.tankId === tankId)

/** What is left on a card of each material. */
export function balancesOf(state: State, { id, projectId }: MaterialCard) {
  const bought = state.cardPurchases.filter(({ cardId }) => cardId === id)
  return cardMaterials.filter(material => bought.some(({ materialId }) => materialId === material.id)).map(material => {
    const draws = drawsOf(state, { id: projectId }).filter(draw => draw.cardId === id && draw.materialId === material.id)
    const tons = bought.filter(({ materialId }) => materialId === material.id).map(purchase => purchase.tons)
    return { name: material.name, balance: sum([...tons, -drawn(draws)]) }
  })
}

const purchasesOf = (state: State, { id }: MaterialCard, material?: number) => newestFirst(state.cardPurchases, ({ at }) => at)
  .filter(({ cardId, materialId }) => cardId === id && (material ?? materialId) === materialId)
  .map(({ materialId, tons, price, kind, at }) =>
    ({ material_name: one(cardMaterials, materialId).name, balance: tons, price, type_name: kind, time: at }))

const namedCard = (call: MemberCall, name: string) => one(cardsOf(call.state, seenProject(call)), call.params.number(name))
const namedTank = (call: MemberCall) => one(tanksOf(call.state, seenProject(call)), call.params.number('deviceinout_id'))

/** One card at one tank, for whoever may see shipments. */
function cardAtTank(call: MemberCall) {
  mustUse(call, 'deliver_product_manager')
  const { state, params } = call
  const card = namedCard(call, 'deviceinout_card_id')
  const draws = drawsWith(state, card, namedTank(call).id)
  const head = {
    name: seenProject(call).name,
    device_code: namedTank(call).number,
    material_name: one(cardMaterials, params.number('materialmain_id')).name,
    card_code: card.number,
    username: nameOf(state, card.holderId),
    total_balance: drawn(draws),
  }
  return { head, card, draws }
}
