import { listIn, listOf, recordOf, rowsOf, type Id, type Numeric, type PageQuery } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { toNumber } from '@/common/format'
import type { Answer } from '@/common/request'
import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'
import { statusOf } from '@/features/approvalFlow/decision'
import { askModal } from '@/kit/feedback'

/** A device that a company has bought or leased from the service. */
export interface DeviceContract {
  group_name: string
  device_id: string
  time: string
  /** Addresses of the pictures of the written contract. */
  xfiles?: string[] | null
  content?: string | null
}

/** A device for which a company has asked. */
export interface DeviceApplication extends DeviceContract {
  id: Id
  record_id: Id
  /** "购买设备" or something else. */
  type: string
  status?: Numeric
  status_name: string
  group_code?: string
  user?: string
  mobile?: string
  email?: string
}

export const listSales = async (query: PageQuery) => rowsOf(await api.v2devicepurchaseList<DeviceContract[]>(query))
export const listLeases = async (query: PageQuery) => rowsOf(await api.v2deviceleaseList<DeviceContract[]>(query))

export const listApplications = async ({ tab: status, pagenum, pagesize }: PageQuery & { tab: number }) =>
  rowsOf(await api.v2devicerecord<DeviceApplication[]>({ pagesize, pagenum, status }))
export const readApplication = async (id: Id) => recordOf(await api.v2devicerecordInfo<DeviceApplication>(id))

/** What whoever decides about it is told, in the list and by itself. */
export const applicationDecision = {
  titleOf: ({ group_name, device_id }: DeviceApplication) => `${group_name}，${device_id}`,
  factsOf: ({ group_name, device_id, type, time, content, xfiles }: DeviceApplication) =>
    ({ 企业名称: group_name, 设备编号: device_id, 申请类型: type, 日期: time, 说明: content, 合同照片: xfiles ?? [] }),
  decide: ({ record_id, id }: DeviceApplication, isAgreed: boolean) =>
    api.v2deviceaddPost({ record_id, id, status: statusOf({ isAgreed }) }),
}

export const timeLabel = ({ type }: Pick<DeviceApplication, 'type'>) => (type === '购买设备' ? '购买日期' : '有效日期')

interface DeviceType {
  code: number
  name: string
  /** The numbers of the service's own devices. */
  all_childs?: { name: string }[] | null
}

interface Options {
  type?: DeviceType[] | null
  auth_company?: { id: number; name: string } | null
}

/** What the service sells and leases, and in whose name. */
export async function readOptions() {
  const { type, auth_company } = recordOf(await api.v2devicemodel<Options>())
  return { types: listIn(type), owner: auth_company }
}

export const searchCompanies = async (name: string) => listOf(await api.v2groupsearch<{ id: number; name: string }[]>({ name }))

interface ContractForm {
  devicetype: number | ''
  deviceid: string
  groupid: Id
  content: string
  photos: MediaItem[]
}

const fieldsOf = <Form extends ContractForm>({ photos, ...fields }: Form) => ({ ...fields, xfileids: photoIds(photos) })

export const addSale = addOnce('购买设备', {
  toSend: fieldsOf<ContractForm>,
  send: api.v2devicestorePurchase<unknown>,
  list: (_, page) => listSales(page),
  showsEnough: true,
  said: '购买成功',
})

interface LeaseForm extends ContractForm {
  device_oauth_company_id?: number
  lease_start_date: string
  lease_end_date: string
  rent: string
}

/** The server wants to be sure where the device is let already. */
async function sendLease(lease: object, is_sure_update: 0 | 1 = 0): Promise<Answer<unknown>> {
  const answer = await api.v2devicestoreLease({ ...lease, is_sure_update })
  if (answer.status !== 1004) return answer
  if (!await askModal({ text: answer.message })) throw new Error('The device stays where it is')
  return sendLease(lease, 1)
}

export const addLease = addOnce('租赁设备', {
  toSend: (form: LeaseForm) => ({ ...fieldsOf(form), rent: toNumber(form.rent) }),
  send: lease => sendLease(lease),
  list: (_, page) => listLeases(page),
  showsEnough: true,
  said: '租赁成功',
})
