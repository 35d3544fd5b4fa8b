import { addOnce, type Making } from '@/common/addOnce'
import { listOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { glance } from '@/common/request'
import { isOwn, storedUser } from '@/features/account/userRecord'
import type { FlowRow } from '@/features/approvalFlow/flowRow'
import { olderColor, requestStatus } from '@/features/approvalFlow/requestStatus'
import { askModal } from '@/kit/feedback'

/** One material of a request. It is decided, delivered and bought by itself. */
export interface MaterialLine {
  id: Id
  typename?: string
  num?: Numeric
  /** 0 waits, 1 agreed, 2 refused, 3 completed. */
  status?: Numeric
  statusname?: string
}

/** What was sent together. */
export interface MaterialRequest<Line extends MaterialLine = MaterialLine> {
  addtime?: string
  proname?: string
  remark?: string
  detail?: Line[] | null
}

/** Whoever looks after the company's materials hands them out or has them bought, and may change how much was asked for. */
export const isMaterialManager = () => [1, 14].includes(Number(storedUser()?.TypeID))

/** An amount that doesn't fit what is known by now goes out only if the user means it. */
export async function confirmAmount(known: string, action: string, num: Numeric) {
  const isMeant = await askModal({ text: `${known}，本次${action}${num}。`, confirmText: `仍然${action}` })
  if (!isMeant) throw new Error('The user sends another amount')
}

/** A colleague may have changed how much is asked for since the user has `seen` it. */
export async function checkAsked(read: () => Promise<{ num?: Numeric }>, seen: unknown, action: string, num: Numeric) {
  const now = await glance(read)
  const known = now ? `申请数量已改为${now.num}` : '没有查到现在申请多少，同事可能已经修改'
  // Nothing equals what isn't known.
  const asked = Number(now?.num)
  if (asked !== Number(seen) && asked !== Number(num)) await confirmAmount(known, action, num)
}

/** The colour of a word about it. */
export const statusColor = (status: unknown) => requestStatus(status).color

export const stamps: Record<number, string> = { 0: '待审批', 1: '已同意', 2: '已拒绝', 3: '已完成' }
/** Of the decisions in a trail. */
const icons: Record<number, string> = { 0: 'more', 1: 'checked', 2: 'clear' }

/** Who has asked, and then who has decided or is to decide. */
export interface TrailNode {
  userid?: Id
  username?: string
  position?: string
  status?: Numeric
  addtime?: string
  remark?: string
}

/** One material by itself, with what has become of it. */
export interface LineRecord extends MaterialLine {
  addtime?: string
  proname?: string
  remark?: string
  detail?: TrailNode[] | null
}

export const trailRows = (nodes?: readonly TrailNode[] | null): FlowRow[] => (nodes ?? []).map((node, index) => {
  const { username, position, status, addtime: time, remark } = node
  const name = isOwn(node) ? '我' : username ?? ''
  const step = { title: `${name}（${index ? position ?? '' : '申请人'}）`, people: [], time, remark }
  if (!index) return step
  return { ...step, status: { text: stamps[Math.min(Number(status), 2)]!, color: olderColor(status), icon: icons[Number(status)] } }
})

export interface MaterialType {
  ID: Id
  Name: string
  /** 0 for those that all companies have. */
  GroupID?: Id
}

interface Category {
  ID: Id
  NAME: string
  child?: MaterialType[] | null
}

export const listCategories = async () => listOf(await api.materialsupportgetalltype<Category[]>())
export const typesIn = (categories: readonly Category[]) => categories.flatMap(({ child }) => child ?? [])
export const listMaterialTypes = async () => typesIn(await listCategories())
/** Its number, where a record tells only the name. */
export const typeNamed = async (name?: string) => (await listMaterialTypes()).find(({ Name }) => Name === name)?.ID

export interface Colleague {
  ID: Id
  Name: string
}

export const listPeople = async () => listOf(await api.materiallibgetall<Colleague[]>())
export const personNamed = async (name?: string) => (await listPeople()).find(({ Name }) => Name === name)?.ID
export const listProjects = async () => listOf(await api.materialdealapplygetall<{ id: Id; Name: string }[]>())
export const projectNamed = async (name?: string) => (await listProjects()).find(({ Name }) => Name === name)?.id

/** What a request asks for. */
export interface MaterialForm {
  /** Empty where it belongs to no project. */
  proid: Id
  list: { typeid: Id; num: string }[]
  remark: string
}

export const beginLine = () => ({ typeid: '', num: '' })

export const fieldsOf = ({ proid, list, remark }: MaterialForm) =>
  ({ ...(proid && { proid }), remark, typeid: list.map(({ typeid }) => typeid), num: list.map(({ num }) => num) })

export interface RequestHistory {
  /** "材料申请" */
  name: string
  ask(query: { status: string }): Promise<{ rows: readonly MaterialRequest[] }>
  open(line: MaterialLine): unknown
}

/** A request itself has no number, but each of its materials. */
export const requestOnce = <Answer>(
  { name, ask, open }: RequestHistory, send: (fields: ReturnType<typeof fieldsOf>) => Promise<Answer>,
) => addOnce(name, {
  toSend: fieldsOf,
  send,
  list: async () => (await ask({ status: '' })).rows.map(({ remark, detail }) => {
    const lines = detail ?? []
    return { id: Math.max(...lines.map(({ id }) => Number(id))), remark, lines }
  }),
  // Whoever sends a refused one again means a second.
  counts: ({ lines }) => lines.some(({ status }) => Number(status) !== 2),
  async asSent({ lines, remark }) {
    const types = await listMaterialTypes()
    return {
      remark,
      typeid: lines.map(({ typename }) => String(types.find(({ Name }) => Name === typename)?.ID)),
      num: lines.map(({ num }) => String(num)),
    }
  },
  showsEnough: true,
  open: ({ lines: [first] }) => open(first!),
})

/** A kind of request that names several materials: all that `LineRequest` has to know. */
export interface LineRequestKind extends RequestHistory {
  /** What it is for, where it belongs to no project. */
  purpose?: string
  /** Whoever has asked buys it too, once that is agreed. */
  isBought?: boolean
  /** The name of its draft. */
  draft: string
  send: { (form: MaterialForm): Promise<unknown>; lookAhead(): Making }
}
