import { post, type Feature, type MemberCall } from '../../feature'
import { one, type State } from '../../state'
import { received, sum } from '../devices/amounts'
import { mustUse } from '../organisation/menu'
import type { Project } from '../organisation/organisation'
import { seenProject } from '../project/projectFiles'
import { projectsInView } from '../staff/memberProjects'

declare module '../../state' {
  interface State {
    cardTanks: CardTank[]
    tankLoads: TankLoad[]
    cardDraws: CardDraw[]
  }
}

/** A silo that gives out material to whoever holds a card. */
interface CardTank {
  id: number
  projectId: number
  number: string
  materialId: number
  place: string
  /** 0 offline, 1 running, 2 stopped. */
  power: 0 | 1 | 2
}

/** Material that came into a tank. */
export interface TankLoad {
  id: number
  tankId: number
  materialId: number
  supplierId: number
  at: string
  receiverId: number
  /** Tons in the tank before and after. */
  before: number
  after: number
  /** Tons on the delivery ticket. */
  ticket: number
  /** Of several loads one has been made; they stay, so that they can be parted again. */
  joinedInto?: number
  isJoined?: boolean
}

/** Material that somebody drew with their card. */
interface CardDraw {
  id: number
  cardId: number
  tankId: number
  materialId: number
  at: string
  before: number
  tons: number
}

export const cardMaterials = [{ id: 1, name: '水泥' }, { id: 2, name: '河沙' }, { id: 3, name: '粉煤灰' }]
export const cardSuppliers = [
  { id: 1, name: '上海砾石建材有限公司', contact: '顾建军', phone: '13916620418,021-59530012' },
  { id: 2, name: '太仓浏河砂石码头', contact: '陆永兴', phone: '13862280935' },
]

const powerNames = ['离线', '运行中', '已停机']

export const cardTanks: Feature = {
  tables: ['cardTanks', 'tankLoads', 'cardDraws'],

  seed(state, { housing, tunnel, foremanOnSite, buyerOnSite }) {
    const place = ({ id: projectId }: { id: number }, number: string, materialId: number, place: string, power: CardTank['power']) =>
      state.add(state.cardTanks, { projectId, number, materialId, place, power })
    const fill = (tank: CardTank, days: number, supplierId: number, tons: number, ticket: number, receiverId = buyerOnSite.id) => {
      const before = stockOf(state, tank)
      const { id: tankId, materialId } = tank
      state.add(state.tankLoads, {
        tankId, materialId, supplierId, at: state.ago(days), receiverId, before, after: sum([before, tons]), ticket,
      })
    }
    const cement = place(housing, 'LG-01', 1, '2号楼东侧', 1)
    fill(cement, 20, 1, 29.84, 30)
    fill(cement, 6, 1, 14.9, 15, foremanOnSite.id)
    fill(cement, 6, 1, 15.06, 15)
    const sand = place(housing, 'LG-02', 2, '', 0)
    fill(sand, 12, 2, 41.3, 41.5)
    place(housing, 'LG-03', 3, '大门 & 地磅旁', 2)
    fill(place(tunnel, 'LG-11', 1, '盾构井口', 1), 9, 1, 25.2, 25)
  },

  operations: [
    post('v2/app/project/materialProject', call => {
      mustUse(call, 'device_manager')
      return projectOptions(call)
    }),
    post('v2/app/device/projectDeviceAll', call => {
      mustUse(call, 'device_manager')
      const { state } = call
      return tanksOf(state, seenProject(call)).map(tank => ({
        device_code: tank.number,
        device_status: tank.power,
        device_status_name: powerNames[tank.power],
        material_name: one(cardMaterials, tank.materialId).name,
        location_remark: tank.place,
        scrap_material: stockOf(state, tank),
      }))
    }),

    post('v2/app/support/queryBaseData', call => {
      mustUse(call, 'support_manager')
      return optionsBy(call, { support: project => suppliersOf(call.state, project) })
    }),
    post('v2/app/support/list', call => {
      mustUse(call, 'support_manager')
      const { state, params } = call
      const loads = loadsOf(state, seenProject(call))
        .filter(({ supplierId }) => [0, supplierId].includes(params.number('materialsupport_id', 0)))
      return groupsBy(loads, ({ supplierId, materialId }) => `${supplierId} ${materialId}`).map(group => {
        const { name: company, contact, phone } = one(cardSuppliers, group[0]!.supplierId)
        return { company, contact, phone, material_name: one(cardMaterials, group[0]!.materialId).name, total: received(group) }
      })
    }),
  ],
}

export const drawn = (draws: CardDraw[]) => sum(draws.map(({ tons }) => tons))

export const tanksOf = (state: State, { id }: Pick<Project, 'id'>) => state.cardTanks.filter(({ projectId }) => projectId === id)

const areIn = (state: State, project: Pick<Project, 'id'>) => {
  const ids = tanksOf(state, project).map(({ id }) => id)
  return ({ tankId }: { tankId: number }) => ids.includes(tankId)
}
/** As they came, or with those that were made of several in their place. */
export const loadsOf = (state: State, project: Pick<Project, 'id'>, isJoined = false) => state.tankLoads.filter(areIn(state, project))
  .filter(load => (isJoined ? !load.joinedInto : !load.isJoined))
export const drawsOf = (state: State, project: Pick<Project, 'id'>) => state.cardDraws.filter(areIn(state, project))

export const stockOf = (state: State, { id }: CardTank) => {
  const isHere = ({ tankId }: TankLoad | CardDraw) => tankId === id
  return sum([received(state.tankLoads.filter(load => isHere(load) && !load.isJoined)), -drawn(state.cardDraws.filter(isHere))])
}

/** The projects with tanks: the others have no use for cards. */
export const projectOptions = ({ state, person }: MemberCall) => projectsInView(state, person)
  .filter(project => tanksOf(state, project).length)
  .map(({ id, name }) => ({ id, name }))

/** What the filters of a page offer: each kind by the id of its project. With nothing to offer it is written as a list. */
export function optionsBy(call: MemberCall, kinds: Record<string, (project: Pick<Project, 'id'>) => unknown[]>) {
  const project = projectOptions(call)
  if (!project.length) return []
  const lists = Object.entries(kinds).map(([kind, list]) => [kind, Object.fromEntries(project.map(one => [one.id, list(one)]))])
  return { project, ...Object.fromEntries(lists) }
}

export const materialsOf = (state: State, project: Pick<Project, 'id'>) =>
  cardMaterials.filter(({ id }) => tanksOf(state, project).some(({ materialId }) => materialId === id))
export const suppliersOf = (state: State, project: Pick<Project, 'id'>) => cardSuppliers
  .filter(({ id }) => loadsOf(state, project).some(({ supplierId }) => supplierId === id)).map(({ id, name }) => ({ id, name }))
export const tankOptions = (state: State, project: Pick<Project, 'id'>) =>
  tanksOf(state, project).map(({ id, number }) => ({ id, name: number }))

/** In the order in which each key came up. */
export function groupsBy<Row>(rows: Row[], keyOf: (row: Row) => unknown) {
  const groups = new Map<unknown, Row[]>()
  for (const row of rows) groups.set(keyOf(row), [...groups.get(keyOf(row)) ?? [], row])
  return [...groups.values()]
}

/** Whether a request's filters let something pass: what they leave open lets everything pass. */
export function passes({ params }: MemberCall, wanted: Record<string, number | string>, at: string) {
  const day = at.slice(0, 10)
  return Object.entries(wanted).every(([name, value]) => !params.has(name) || params.text(name) === String(value))
    && day >= params.text('start_time', '') && day <= params.text('end_time', '9999')
}
