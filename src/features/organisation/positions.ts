import { listIn, settingsOf } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import type { MemberPlace } from './member'

interface PositionRecord {
  id: number
  name: string
  display_name?: string | null
  /** 1 for one of the organisation's own, 0 for one of the system. */
  type: number
  org_sys_pos_id?: number | null
}

/** Whoever has one of these approves for their department unless its flows say otherwise. */
const DEFAULT_APPROVERS = [266, 321, 269, 294]

export async function listPositions({ node_id, org_type }: Pick<MemberPlace, 'node_id' | 'org_type'>) {
  const { position } = settingsOf(await api.orgSelfPersonParam<{ position: PositionRecord[] }>({ node_id, org_type }))
  return listIn(position).map(readPosition)
}

/** Positions of the system are the same everywhere, and nobody changes them. */
function readPosition({ id, name, display_name, type, org_sys_pos_id }: PositionRecord) {
  const isOfSystem = Number(type) !== 1
  const approves = isOfSystem && DEFAULT_APPROVERS.includes(Number(org_sys_pos_id))
  return { id: Number(id), name, label: display_name || name, note: approves ? '(默认部门审批人)' : undefined, isOfSystem }
}

export type OrgPosition = ReturnType<typeof readPosition>

const fieldsOf = ({ identities_id, node_id, org_type }: MemberPlace, name: string) => ({ identities_id, node_id, name, org_type })

const addPosition = addOnce('职位', {
  toSend: fieldsOf,
  send: position => api.orgSelfPositionAdd({ ...position, id: false }),
  list: async place => (await listPositions(place)).filter(({ isOfSystem }) => !isOfSystem),
  isUnique: true,
  change: ({ id }, position) => api.orgSelfPositionAdd({ ...position, id }),
})

/** Adds a position, or gives one another name. */
export const savePosition = (place: MemberPlace, name: string, position?: OrgPosition) =>
  (position ? api.orgSelfPositionAdd({ ...fieldsOf(place, name), id: position.id }) : addPosition(place, name))

export const deletePosition = ({ id }: OrgPosition) => api.orgSelfPositionDel({ id })
