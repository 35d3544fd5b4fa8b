import { isSet, recordOf, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { m } from '@/common/m'
import type { Answer } from '@/common/request'
import { ownApprover } from '@/features/approvalFlow/approver'
import { statusOf, type Decision } from '@/features/approvalFlow/decision'
import type { FlowRow } from '@/features/approvalFlow/flowRow'
import { requestStatus } from '@/features/approvalFlow/requestStatus'
import type { TryTrailItem } from '@/features/approvalFlow/tryTrail'
import { dataAddress, readFile } from '@/kit/files'
import { openPage } from '@/kit/pages'
import { storage } from '@/kit/storage'

/** Somebody who wants to come or to leave. */
export interface PeopleOrder {
  id: Id
  /** Of a worker who has registered on a site. */
  is_labor_entry?: unknown
  /** 2 for a request that follows a flow of the company. */
  servicenameid?: Id
  try_recordid?: Id
  company_id?: Id
  username?: string
  typename?: string
  dname?: string
  tname?: string
  userphone?: string
  because?: string
  AddTime?: string
  AddDate?: string
  addtime?: string
  status_name?: string
  approval_status?: Numeric
  approve_reason?: string
  gender?: string
  id_number?: string
  work_type?: string
  wage?: Numeric
  residence?: string
  superior_name?: string
  superior_mobile?: string
  contract_file_url?: string
}

interface Orders {
  serviceorders?: PeopleOrder[]
}

/** The orders that wait, or in the second tab those that were decided. */
export async function listOrders({ tab }: { tab: number }) {
  const ask = tab ? api.serviceOrderUserHistory : api.v2AppServiceOrderUserList
  return { rows: settingsOf(await ask<Orders>(ownApprover())).serviceorders ?? [] }
}

export const isEntry = ({ is_labor_entry }: PeopleOrder) => isSet(is_labor_entry)

export const titleOf = ({ username, typename }: PeopleOrder) => `${username || '--'}提交的${typename || '人员申请'}`
const orDash = (text?: Numeric | null) => String(text ?? '') || '-'

export function factsOf(order: PeopleOrder): Record<string, string | undefined> {
  const { because, typename } = order
  return {
    申请人: orDash(order.username),
    申请类型: orDash(typename),
    申请部门: orDash(order.dname),
    申请职位: orDash(order.tname),
    手机号码: orDash(order.userphone),
    ...(isEntry(order) && {
      '性别': orDash(order.gender),
      '身份证号': orDash(order.id_number),
      '工种': orDash(order.work_type),
      '日薪(元)': orDash(order.wage),
      '现居住地': orDash(order.residence),
      '直属上级': orDash(order.superior_name || order.superior_mobile),
      '入职说明': because || undefined,
    }),
    离职原因: typename === '离职' ? because ?? '' : undefined,
  }
}

/** The step of an entry that waits now. */
export interface EntryNode {
  can_approve?: unknown
  need_sign?: unknown
  sign_node_name?: string
  node_name?: string
}

export const needsSignature = (node?: EntryNode | null) => isSet(node?.need_sign)
const mayApprove = (node?: EntryNode | null) => !node || isSet(node.can_approve)

const nodeName = (node?: EntryNode | null) => node?.sign_node_name || node?.node_name || ''
/** What the pad is called: by the step, when all that want a signature share one. */
export function signLabel(nodes: readonly (EntryNode | null | undefined)[]) {
  const names = new Set(nodes.map(nodeName).filter(Boolean))
  return names.size === 1 ? `${[...names][0]}签名` : '手写签名'
}

/** A picture as requests hold it. */
export async function toSignatureBase64(path: string) {
  if (!path || /^data:image\//i.test(path)) return path
  return dataAddress(await readFile(path))
}

interface EntryOrder extends PeopleOrder {
  name?: string
  mobile?: string
  position?: string
  approval_started?: Numeric | null
  current_node?: EntryNode | null
  approval_nodes?: {
    node_name?: string
    status?: Numeric
    status_name?: string
    approver_name?: string
    approve_reason?: string
    approve_time?: Numeric
  }[]
}

/** The order's own, else the one where the user works. */
export const companyOf = (id?: Id) => {
  const company_id = id || storage.get<Id>('group')
  return company_id ? { company_id } : {}
}

export const readEntryOrder = async (id?: Id, company?: Id) =>
  recordOf(await api.laborEntryDetail<EntryOrder>({ id, ...companyOf(company) }))

/** The steps that may want a signature. */
export const readNodes = (orders: readonly PeopleOrder[]) => Promise.all(orders.filter(isEntry)
  .map(({ id, company_id }) => readEntryOrder(id, company_id).then(({ current_node }) => current_node)))

export const openEntry = ({ id, company_id }: PeopleOrder) => openPage('/pages/user/approval/laborEntryArv', { entry: { id, company_id } })
export const decideEntry = ({ id, company_id }: PeopleOrder, { isAgreed, remark: reason, signature }: Decision) =>
  api.laborEntryApprove({ id, action: statusOf({ isAgreed }), reason, ...(company_id && { company_id }), ...(signature && { signature }) })

/** Each kind of order has an operation of its own. Gives what the server says first. */
export async function decideOrders(orders: readonly PeopleOrder[], decision: Decision) {
  const entries = orders.filter(isEntry)
  const others = orders.filter(order => !isEntry(order))
  const flowing = others.filter(({ servicenameid }) => Number(servicenameid) === 2)
  const older = others.filter(order => !flowing.includes(order))
  const sent: Promise<Answer<unknown>>[] = entries.map(entry => decideEntry(entry, decision))
  const said = { status: statusOf(decision), reason: decision.remark }
  if (flowing.length) {
    const list = flowing.map(({ id, try_recordid }) => ({ ID: id, try_recordid }))
    sent.push(api.orgTryRecordStatus({ list, ...said }))
  }
  if (older.length) {
    const list = older.map(({ id, try_recordid, servicenameid, is_labor_entry, company_id }) =>
      ({ id, try_recordid, servicenameid, is_labor_entry, company_id }))
    sent.push(api.v2AppUserDimissionStatus({ list, ...said }))
  }
  const results = await Promise.allSettled(sent)
  const failure = results.find(result => result.status === 'rejected')
  if (failure) throw new PartlyFailed(results.length > 1 && results.some(({ status }) => status === 'fulfilled'))
  return (results[0] as PromiseFulfilledResult<Answer<unknown>>).value.message || '操作成功'
}

/** Some orders may be decided all the same. */
export class PartlyFailed extends Error {
  constructor(readonly isPartly: boolean) { super('部分审批未成功，请核对后重试') }
}

interface EntryStatus {
  text: string
  /** The state that all requests have; a newcomer's is counted in another way. */
  status?: number
}

/** Where the approval of a newcomer stands. */
export function entryStatus({ approval_status, approval_started }: EntryOrder): EntryStatus {
  const isDue = approval_started !== undefined && Number(approval_started ?? 0) === 0
  const statuses: Record<number, EntryStatus> = {
    0: { text: '初始', status: 0 },
    1: { text: isDue ? '待考试' : '审批中', status: 0 },
    2: { text: '已拒绝', status: 2 },
    3: { text: '已通过', status: 1 },
    4: { text: '已通过', status: 1 },
  }
  return statuses[Number(approval_status ?? NaN)] ?? { text: '-' }
}

export const isDecidable = (order: EntryOrder) => entryStatus(order).text === '审批中' && mayApprove(order.current_node)

/** A date without its seconds, or a count of seconds as a date. */
export function formatNodeTime(time?: Numeric | null) {
  const text = String(time ?? '')
  if (/^\d{4}-\d{2}-\d{2}/.test(text)) return text.slice(0, 16)
  return Number(text) > 1e9 ? m.unix(Number(text)).format('YYYY-MM-DD HH:mm') : text
}

const nodeTexts = ['待审批', '已通过', '已拒绝', '已跳过']

export const trailOf = ({ approval_nodes = [] }: EntryOrder): TryTrailItem[] => approval_nodes.map(node => ({
  mark: 1,
  share_name: node.node_name || '审批节点',
  u_name: node.approver_name || '无',
  status: Number(node.status) || 0,
  status_text: node.status_name || (nodeTexts[Number(node.status)] ?? '待审批'),
  reason: node.approve_reason ?? '',
  time: formatNodeTime(node.approve_time),
}))

interface FlowStep {
  is_ask?: unknown
  is_end?: unknown
  is_send?: unknown
  share_name?: string
  status?: Numeric
  u_name?: string
  position?: string
  reason?: string
  node_time?: Numeric
}

export async function readSteps({ id, try_recordid }: PeopleOrder): Promise<FlowRow[]> {
  if (!(Number(try_recordid) > 0)) return []
  const { list = [] } = settingsOf(await api.orgTryRecordApproval<{ list?: FlowStep[] }>({ try_recordid, service_id: id }))
  const texts = ['待审批', '已通过', '已拒绝', '已撤销']
  // A step that is sent on to others may have been somebody's decision all the same.
  return list.filter(({ is_end, is_send, u_name }) => !isSet(is_end) && (!isSet(is_send) || u_name)).map(step => {
    const status = Number(step.status) || 0
    return {
      title: isSet(step.is_ask) ? '申请人提交' : step.share_name || '审批节点',
      people: step.u_name ? [{ name: step.u_name, position: step.position }] : [],
      time: formatNodeTime(step.node_time || ''),
      // Nobody approves what the applicant has sent; it can only be taken back.
      status: isSet(step.is_ask) && !status ? undefined : { text: texts[status] ?? '待审批', color: requestStatus(status).color },
      remark: step.reason && `意见：${step.reason}`,
    }
  })
}
