import { paged, post, Reply, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { fileUrls } from '../account/files'
import { companyOf, identitiesOf, needOperator, userOf } from '../account/people'
import { devicesOf, type Device } from './devices'

declare module '../../state' {
  interface State { deviceContracts: DeviceContract[] }
}

/** A device that a company buys or leases from the service. */
interface DeviceContract {
  id: number
  /** `record_id` */
  recordId: number
  companyId: number
  device: string
  kind: Device['kind']
  from: string
  /** Absent where it is sold. */
  to?: string
  rent?: number
  content: string
  fileIds: number[]
  /** Whoever has applied for it, and what has become of that: 0 waits, 1 agreed, 2 refused. The service's own are agreed. */
  applicantId?: number
  status: 0 | 1 | 2
}

/** The service's word for a question that must be answered first. */
const ASKS = 1004

export const deviceContracts: Feature = {
  tables: ['deviceContracts'],

  seed(state, { contractor, labour, administrator, guestInLabour }) {
    const day = (ago: number) => state.ago(ago).slice(0, 10)
    const add = (contract: Omit<DeviceContract, 'id' | 'recordId' | 'fileIds'>) =>
      state.add(state.deviceContracts, { recordId: state.newId(), fileIds: [], ...contract })
    add({ companyId: contractor.id, device: 'QR-0831', kind: 1, from: day(281), content: '含两年保修', status: 1 })
    add({ companyId: contractor.id, device: 'MV-2107', kind: 0, from: day(261), content: '', status: 1 })
    add({ companyId: labour.id, device: 'QR-2001', kind: 1, from: day(40), to: day(-140), rent: 18000, content: '', status: 1 })
    const applicant = { applicantId: administrator.id, status: 0 } as const
    add({ companyId: contractor.id, device: 'MV-2120', kind: 0, from: day(2), content: '三期扩建用', ...applicant })
    add({ companyId: contractor.id, device: 'QR-2002', kind: 1, from: day(-3), to: day(-93), rent: 9000, content: '', ...applicant })
    const { id: applicantId } = userOf(state, guestInLabour)
    add({ companyId: labour.id, device: 'QR-1107', kind: 1, from: day(12), content: '', applicantId, status: 1 })
  },

  operations: [
    post('v2/device/purchaseList', call => listOf(call, ({ to, status }) => !to && status === 1)),
    post('v2/device/leaseList', call => listOf(call, ({ to, status }) => Boolean(to) && status === 1)),
    post('v2/device/record', call => {
      const isReviewed = call.params.number('status') === 1
      return listOf(call, ({ applicantId, status }) => applicantId !== undefined && status > 0 === isReviewed)
    }),
    post('v2/device/recordInfo/:id', call => {
      needOperator(call)
      const { state, params, origin } = call
      const contract = state.deviceContracts.find(({ recordId }) => recordId === params.number('id'))
      if (!contract) throw new Refusal('记录不存在')
      const { name, phone } = one(state.users, contract.applicantId!)
      const { code, email } = one(state.companies, contract.companyId)
      return { ...show(state, origin, contract), user: name, mobile: phone, email, group_code: code }
    }),
    post('v2/device/addPost', call => {
      needOperator(call)
      const { state, params } = call
      const contract = one(state.deviceContracts, params.number('id'))
      if (contract.recordId !== params.number('record_id') || contract.status) throw new Refusal('该申请已审核')
      contract.status = params.number('status') === 1 ? 1 : 2
      if (contract.status === 1) handOver(state, contract)
    }),

    post('v2/device/model', call => {
      needOperator(call)
      const { state, person } = call
      const company = companyOf(state, person)
      const numbers = (kind: Device['kind']) =>
        devicesOf(state, company).filter(device => device.kind === kind).map(({ number }) => ({ name: number }))
      return {
        type: [{ code: 1, name: 'Quorrin', all_childs: numbers(1) }, { code: 0, name: 'Mervolt', all_childs: numbers(0) }],
        auth_company: { id: company.id, name: company.name },
      }
    }),
    post('v2/group/search', call => {
      needOperator(call)
      const { state, params } = call
      const text = params.text('name')
      const user = state.users.find(({ phone }) => phone === text)
      const own = user ? identitiesOf(state, user).map(({ companyId }) => companyId) : []
      return state.companies
        .filter(({ id, kind, name }) => kind === 1 && (name.includes(text) || own.includes(id)))
        .map(({ id, name }) => ({ id, name }))
    }),

    post('v2/device/storePurchase', call => {
      const contract = read(call)
      if (call.state.devices.some(({ number }) => number === contract.device)) throw new Refusal('设备编号已存在')
      handOver(call.state, call.state.add(call.state.deviceContracts, contract))
      return new Reply(null, { message: '购买成功' })
    }),
    post('v2/device/storeLease', call => {
      const { state, params } = call
      const lease = { ...read(call), from: params.text('lease_start_date'), to: params.text('lease_end_date'), rent: params.number('rent') }
      if (lease.to < lease.from) throw new Refusal('租赁日期不正确')
      const earlier = state.deviceContracts.find(({ device, to = '', status }) =>
        device === lease.device && to >= lease.from && status === 1)
      if (earlier && params.number('is_sure_update') !== 1) {
        throw new Refusal(`该设备已租给${one(state.companies, earlier.companyId).name}，确定要改租吗？`, ASKS)
      }
      if (earlier) state.deviceContracts.splice(state.deviceContracts.indexOf(earlier), 1)
      state.add(state.deviceContracts, lease)
      return new Reply(null, { message: '租赁成功' })
    }),
  ],
}

function read(call: MemberCall): Omit<DeviceContract, 'id'> {
  needOperator(call)
  const { state, params } = call
  return {
    recordId: state.newId(),
    companyId: one(state.companies, params.number('groupid')).id,
    device: params.text('deviceid'),
    kind: params.number('devicetype') ? 1 : 0,
    from: state.now().format('YYYY-MM-DD'),
    content: params.text('content', ''),
    fileIds: params.numbers('xfileids', []).map(id => one(state.files, id).id),
    status: 1,
  }
}

/** What is sold becomes the buyer's. */
function handOver(state: State, { device: number, companyId, kind, from, to }: Omit<DeviceContract, 'id'>) {
  if (!to) state.add(state.devices, { number, companyId, kind, power: 0, addedAt: `${from} 00:00:00` })
}

/** Newest first. */
function listOf(call: MemberCall, fits: (contract: DeviceContract) => boolean) {
  needOperator(call)
  const { state, params, origin } = call
  return paged(state.deviceContracts.filter(fits).reverse().map(contract => show(state, origin, contract)), params)
}

const show = (state: State, origin: string, { id, recordId, companyId, device, from, to, content, fileIds, status }: DeviceContract) => ({
  id,
  record_id: recordId,
  group_name: one(state.companies, companyId).name,
  device_id: device,
  type: to ? '租赁设备' : '购买设备',
  time: to ? `${from} 至 ${to}` : from,
  xfiles: fileUrls(state, fileIds).map(url => origin + url),
  content,
  status,
  status_name: ['待审核', '已同意', '已拒绝'][status],
})
