import { listOf, recordOf, rowsOf, type Id, type PageQuery } from '@/common/answers'
import { api } from '@/common/api'
import { toNumber } from '@/common/format'
import { askThen } from '@/common/questions'
import type { Answer } from '@/common/request'
import { addOnce, save } from '@/common/saving'
import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'
import { statusOf } from '@/features/approvalFlow/decision'

/** A device that a company has bought or leased from the service. */
export interface DeviceContract {
  group_name: string
  device_id: string
  time: string
  /** Addresses of the pictures of the written contract. */
  xfiles?: string[] | null
  content?: string | null
}

/** The same, asked for by the company. */
export interface DeviceApplication extends DeviceContract {
  id: Id
  record_id: Id
  /** "购买设备" or something else. */
  type: string
  status?: Id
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

export const decideApplication = ({ record_id, id }: DeviceApplication, isAgreed: boolean) => askThen(
  { text: `确认要${isAgreed ? '同意' : '拒绝'}这条申请吗？`, isGrave: !isAgreed },
  () => save(() => api.v2deviceaddPost({ record_id, id, status: statusOf({ isAgreed }) }), '操作成功'),
)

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
  return { types: type ?? [], owner: auth_company }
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

export const addSale = addOnce((form: ContractForm) => api.v2devicestorePurchase(fieldsOf(form)))

interface LeaseForm extends ContractForm {
  device_oauth_company_id?: number
  lease_start_date: string
  lease_end_date: string
  rent: string
}

const sendLease = addOnce((form: LeaseForm, is_sure_update: 0 | 1) =>
  api.v2devicestoreLease({ ...fieldsOf(form), rent: toNumber(form.rent), is_sure_update }))

/** The server wants to be sure where the device is let already. */
export async function addLease(form: LeaseForm, isSure: 0 | 1): Promise<Answer<{ is_confirm: number }>> {
  const answer = await sendLease(form, isSure)
  return { ...answer, data: { is_confirm: answer.status === 1004 ? 1 : 0 } }
}
