/*
 * Offers the positions that can be held in a department or post, and lets callers who may manage
 * that node add, rename and delete the stored ones. `positionsAt` joins a fixed list, chosen by
 * whether the node belongs to a project, with the rows stored for the node. Seats hold a position
 * by its name, not its id, so a rename has to rewrite them too.
 */
import { post, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import type { OrgNode } from './organisation'
import { nodeToChange } from './rights'

declare module '../../state' {
  interface State { positions: Position[] }
}

/** What people of one department or post can be, besides what every company knows. */
interface Position {
  id: number
  nodeId: number
  name: string
}

/** With the numbers by which the rules of approvals know them. */
const system = (firstId: number, positions: Record<string, number>) =>
  Object.entries(positions).map(([name, org_sys_pos_id], index) => ({ id: firstId + index, name, type: 0, org_sys_pos_id }))

/**
 * Ids follow the order of the entries, 1 to 6 here and 101 to 108 on site, so an entry put in
 * between shifts those after it.
 */
export const inOffices = system(1, { 部门经理: 266, 工程师: 270, 预算员: 271, 资料员: 272, 会计: 273, 文员: 274 })
const onSites = system(101, { 施工员: 280, 安全员: 281, 班长: 321, 钢筋工: 282, 木工: 283, 混凝土工: 284, 普工: 285, 项目经理: 294 })

export const positionsAt = (state: State, { id, projectId }: OrgNode) => [
  ...projectId ? onSites : inOffices,
  ...state.positions.filter(({ nodeId }) => nodeId === id).map(({ id, name }) => ({ id, name, type: 1, org_sys_pos_id: 0 })),
]

export const positions: Feature = {
  tables: ['positions'],

  /** Whoever was taken on from the start has a position that can be chosen again. */
  seed(state) {
    for (const { nodeId, position: name } of state.seats) {
      // Needs seats and nodes to be there already. Each row added is seen by the next round, so
      // two seats with one name on a node add it once.
      const isMissing = nodeId && !positionsAt(state, one(state.nodes, nodeId)).some(position => position.name === name)
      if (isMissing) state.add(state.positions, { nodeId, name })
    }
  },

  operations: [
    post('v5/org-self-person/param', call => ({ position: positionsAt(call.state, nodeToChange(call, call.params.number('node_id'))) })),

    post('v5/org-self-position/add', call => {
      const { state, params } = call
      const node = nodeToChange(call, params.number('node_id'))
      const name = params.text('name').trim()
      if (positionsAt(state, node).some(position => position.name === name)) throw new Refusal('该职位已存在')

      // `false` for a new one.
      const id = params.number('id', 0)
      if (!id) return void state.add(state.positions, { nodeId: node.id, name })
      const position = one(state.positions.filter(({ nodeId }) => nodeId === node.id), id)
      // Must run before the position itself is renamed, since seats are matched by the old name.
      for (const seat of state.seats) if (seat.nodeId === node.id && seat.position === position.name) seat.position = name
      position.name = name
    }),

    post('v5/org-self-position/del', call => {
      const { state, params } = call
      const position = one(state.positions, params.number('id'))
      // The right is checked on the node stored with the position, as the request names none.
      nodeToChange(call, position.nodeId)
      state.positions = state.positions.filter(other => other !== position)
    }),
  ],
}
