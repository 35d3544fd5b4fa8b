import { listIn, listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { minuteText, toNumber } from '@/common/format'
import type { TableColumn } from '@/components/list/tableLines'
import { isStanding } from '@/features/approvalFlow/ownRequest'
import { requestStatus } from '@/features/approvalFlow/requestStatus'
import { openPage } from '@/kit/pages'

/** What a device costs a project. */
export interface Cost {
  ID: Id
  Type: Id
  DateTime?: string | null
  /** Missing, or 0, until somebody fills it in. */
  Cost?: Numeric | null
  Remark?: string | null
  Status?: Numeric
}

export const costTypes = ['进场', '出场', '设备维修', '设备保养', '设备租赁'].map((name, index) => ({ id: index + 1, name }))
const typeOf = ({ Type }: Cost) => costTypes.find(({ id }) => id === Number(Type))?.name ?? '设备租赁'

export const hasAmount = ({ Cost }: Cost) => toNumber(Cost) !== 0

export const costColumns: TableColumn<Cost>[] = [
  { label: '类别', of: typeOf },
  { label: '时间', of: ({ DateTime }) => minuteText(DateTime) },
  { label: '费用', of: cost => (hasAmount(cost) ? cost.Cost : '无') },
  { label: '说明', of: ({ Remark }) => Remark || '无' },
]

export function statusOf({ Status }: Cost) {
  const status = Math.min(Number(Status), 2)
  return { text: ['审批中', '已通过'][status] ?? '已拒绝', color: requestStatus(status).color }
}

export const listDevicesIn = async (proid: Id) => listOf(await api.getDevice<{ DeviceID: string }[]>({ proid }))
export const listCosts = async (proid: Id, deviceid: string) => listOf(await api.getDeviceMoney<Cost[]>({ proid, deviceid }))

export const setAmount = ({ ID: id }: Cost, amount: string) => api.setCost({ id, money: toNumber(amount) })
export const setRemark = ({ ID: id }: Cost, remark: string) => api.setRemark({ id, remark })

interface CostLists {
  device?: { DeviceID: string; deviceinout?: Cost[] | null }[] | null
  /** What belongs to no device. */
  deviceinout?: Cost[] | null
}

/** All costs of a project, by device. Without any the server answers with an empty list. */
export async function readCosts(proid: Id) {
  const answer = await api.seeCost<CostLists | []>({ proid })
  if (Array.isArray(answer.data)) return []
  const { device, deviceinout } = recordOf(answer) as CostLists
  const devices = listIn(device)
  return [
    ...devices.map(({ DeviceID: title, deviceinout }, index) => ({ title, rows: deviceinout ?? [], isOpen: index === 0 })),
    { title: '其他', rows: deviceinout ?? [], isOpen: devices.length === 1 },
  ]
}

interface Approver {
  ID: Id
  username: string
  typename: string
}

type Approvers = Partial<Record<'department' | 'manager' | 'accountant', Approver[] | null>>

export async function readApprovers(project_id: Id) {
  const { department, manager, accountant } = recordOf(await api.deviceprojectGetuser<Approvers>({ project_id }))
  const named = (list?: Approver[] | null) =>
    (list ?? []).map(({ ID: id, username, typename }) => ({ id, name: `${username}（${typename}）` }))
  return { department: named(department), manager: named(manager), accountant: named(accountant) }
}

interface NewCost {
  proid: Id
  deviceid: string
  devicetime: string
  type: Id
  money: string
  remark: string
  department_userid: Id
  manager_userid: Id
  finance_userid: Id
}

export const addCost = addOnce('设备费用', {
  toSend: (cost: NewCost) => ({
    ...cost, money: toNumber(cost.money), remark: cost.remark || null, department_userid: cost.department_userid || 0,
  }),
  send: api.addDevice,
  list: ({ proid, deviceid }) => listCosts(proid, deviceid),
  counts: ({ Status: status }) => isStanding({ status }),
  asSent: ({ DateTime, Cost }) => ({ devicetime: minuteText(DateTime), money: toNumber(Cost) }),
  showsEnough: true,
  open: ({ ID: id }) => openPage('/pages/cost/costHisDetail', { id, costType: 2 }),
})
