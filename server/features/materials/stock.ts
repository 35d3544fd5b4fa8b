import { get, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { TIME, type State } from '../../state'
import { companyOf, nameOf, type Person } from '../account/people'
import { mustUse } from '../organisation/menu'

declare module '../../state' {
  interface State {
    materialTypes: MaterialType[]
    stockMoves: StockMove[]
  }
}

interface MaterialType {
  id: number
  categoryId: number
  name: string
  /** Of a type that a company has added; 0 for those that all have. */
  companyId: number
  /** Can't be chosen any more; what was recorded with it keeps its name. */
  isDeleted?: boolean
}

/** The store's only book: what has come in, and what has gone out of that. */
export interface StockMove {
  id: number
  companyId: number
  typeId: number
  /** In thousandths of a unit, below 0 for what goes out. */
  amount: number
  /** Of one unit, in cents. */
  price: number
  /** Of all that came in, where somebody has said so: the price of one may be rounded. */
  total?: number
  /** What came in together and costs the same: the move that brought it. Absent in that one itself. */
  lotId?: number
  /** "采购入库" */
  reason: string
  /** Who has recorded what came in, or received what went out. */
  personId: number
  projectId: number
  /** Of what went out. */
  deliveryId?: number
  /** The delivery that something was left over of, and came back into store. */
  returnedFrom?: number
  supplier: string
  /** Where it was bought. */
  source: string
  at: string
}

export const categories = [{ id: 1, name: '水泥砂石' }, { id: 2, name: '钢材' }, { id: 3, name: '模板木材' }, { id: 4, name: '其他' }]

const cement = '普通硅酸盐水泥'
const commonTypes: Record<number, string[]> = {
  1: [cement, '中砂', '碎石'],
  2: ['螺纹钢', '盘圆', '扎丝'],
  3: ['木方', '覆膜胶合板'],
}

export const stock: Feature = {
  tables: ['materialTypes', 'stockMoves'],

  seed(state, { contractor, buyerOnSite }) {
    for (const [categoryId, names] of Object.entries(commonTypes)) {
      for (const name of names) state.add(state.materialTypes, { categoryId: Number(categoryId), name, companyId: 0 })
    }
    state.add(state.materialTypes, { categoryId: 4, name: '防火岩棉板', companyId: contractor.id })

    const buy = (days: number, name: string, units: number, yuan: number, supplier: string) => bringIn(state, buyerOnSite, {
      typeId: typeNamed(state, name).id,
      amount: inThousandths(units),
      price: inHundredths(yuan),
      reason: '采购入库',
      supplier,
      source: '上海市嘉定区',
      at: state.ago(days),
    })
    buy(40, cement, 12, 418.5, '上海砾石建材有限公司')
    buy(18, cement, 20, 432, '上海砾石建材有限公司')
    buy(30, '扎丝', 60, 12.8, '嘉定安亭五金经营部')
  },

  operations: [
    get('materialsupport/getalltype', ({ state, person }) => {
      const own = typesOf(state, person)
      return categories.map(({ id, name }) => ({
        ID: id,
        NAME: name,
        child: own.filter(({ categoryId }) => categoryId === id).map(type => ({ ID: type.id, Name: type.name, GroupID: type.companyId })),
      }))
    }),

    get('repertory/list', call => {
      mustUse(call, 'cailiaochaxun')
      const { state, person } = call
      const { id: companyId } = companyOf(state, person)
      return state.materialTypes
        .filter(({ id }) => state.stockMoves.some(move => move.companyId === companyId && move.typeId === id))
        .map(({ id, name }) => ({ materialtype: id, typename: name, num: stockOf(state, companyId, id) }))
    }),

    get('repertory/warehouse', call => showMoves(call, ({ amount }) => amount > 0)),
    get('repertory/uselist', call => showMoves(call, ({ amount }) => amount < 0)),
  ],
}

function showMoves(call: MemberCall, isShown: (move: StockMove) => boolean) {
  mustUse(call, 'cailiaochaxun')
  const { state, person, params } = call
  const { id: companyId } = companyOf(state, person)
  const typeId = params.number('materialtype')
  return state.stockMoves.filter(move => move.companyId === companyId && move.typeId === typeId && isShown(move)).reverse().map(move => ({
    typename: move.reason,
    num: inUnits(Math.abs(move.amount)),
    price: move.price / 100,
    total: (move.total ?? costOf(Math.abs(move.amount), move.price)) / 100,
    company: move.supplier,
    source: move.source,
    proname: state.projects.find(({ id }) => id === move.projectId)?.name ?? '',
    username: nameOf(state, move.personId),
    addtime: move.at,
  }))
}

export const typesOf = (state: State, person: Person) =>
  state.materialTypes.filter(({ companyId, isDeleted }) => !isDeleted && [0, companyOf(state, person).id].includes(companyId))

export const typeNamed = (state: State, name: string) => state.materialTypes.find(type => type.name === name)!

/** Money is reckoned in whole cents, and amounts in whole kilograms of a ton. */
export const inHundredths = (value: number) => Math.round(value * 100)
export const inThousandths = (value: number) => Math.round(value * 1000)
export const inUnits = (amount: number) => amount / 1000
/** In cents. */
export const costOf = (amount: number, price: number) => Math.round(inUnits(amount * price))

type Arrival = Pick<StockMove, 'typeId' | 'amount' | 'price' | 'reason'> & Partial<StockMove>

export const bringIn = (state: State, person: Person, arrival: Arrival) => state.add<StockMove>(state.stockMoves, {
  companyId: companyOf(state, person).id,
  personId: person.id,
  projectId: person.projectId,
  supplier: '',
  source: '',
  at: state.now().format(TIME),
  ...arrival,
})

const leftOf = (state: State, lot: StockMove) =>
  state.stockMoves.filter(({ lotId }) => lotId === lot.id).reduce((left, { amount }) => left + amount, lot.amount)

/** The lots of a material that still hold some, the oldest first. */
export const lotsOf = (state: State, companyId: number, typeId: number) => state.stockMoves
  .filter(move => move.companyId === companyId && move.typeId === typeId && !move.lotId)
  .map(lot => ({ lot, left: leftOf(state, lot) }))
  .filter(({ left }) => left > 0)

/** In units. */
export const stockOf = (state: State, companyId: number, typeId: number) =>
  inUnits(lotsOf(state, companyId, typeId).reduce((sum, { left }) => sum + left, 0))

export function takeOut(
  state: State, lot: StockMove, amount: number, taken: Pick<StockMove, 'reason' | 'personId' | 'projectId' | 'deliveryId' | 'at'>,
) {
  if (amount <= 0 || amount > leftOf(state, lot)) throw new Refusal('库存数量不足')
  const { id: lotId, companyId, typeId, price, supplier, source } = lot
  return state.add<StockMove>(state.stockMoves, { companyId, typeId, price, supplier, source, lotId, amount: -amount, ...taken })
}
