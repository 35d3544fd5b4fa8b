import { pageOf, recordOf, type Id, type Numeric, type PageQuery } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { openDocument } from '@/common/exports'
import { getImg } from '@/common/pictures'
import { p } from '@/common/p'
import { uploadSignature } from '@/features/approvalFlow/decision'
import type { FlowRow } from '@/features/approvalFlow/flowRow'
import { isPending, requestStatus } from '@/features/approvalFlow/requestStatus'

/** A contract that the user signs in the app, in their list. */
interface OwnContract {
  id: Id
  cate_name: string
  filename?: string
  filesize?: string
  contract_status_name: string
  draft_username?: string
  signatory_username?: string
  audit_time?: string
  expire_date?: string
  /** Why it was voided. */
  reason?: string
}

export const listOwnContracts = async (page: PageQuery) =>
  pageOf(await api.v2CovenantMyContract<OwnContract[]>(page), page.pagesize)

/** As requests number their states; what no longer holds comes last. */
const states: Record<string, number> = { 待签署: 0, 审批中: 0, 盖章中: 0, 已生效: 1, 未通过: 2, 已撤销: 3 }
export const stateOf = ({ contract_status_name }: { contract_status_name: string }) => states[contract_status_name] ?? 4

interface TrailStep {
  job_name?: string
  /** 0 pending, 1 agreed, 2 refused. */
  status?: Numeric
  status_name?: string
  time?: string
  name?: string
  signature_img?: string
  reason?: string
}

export interface LabourContract {
  name: string
  xfile_url?: string
  contract_status_name: string
  create_date?: string
  effective_date?: string
  expire_date?: string
  code?: string
  memo?: string
  approval_user?: TrailStep[] | null
  /** Both are 0 while the reader, who leads the signer, has to decide. */
  cur_leader_approval?: Numeric
  is_adopt?: Numeric
}

export const readLabourContract = async (id: Id) => recordOf(await api.v2CovenantContractInfo<LabourContract>(id))

export const waitsForLeader = ({ cur_leader_approval, is_adopt }: LabourContract) =>
  [cur_leader_approval, is_adopt].every(flag => String(flag) === '0')

const decisionText = ({ status }: TrailStep) => ['审批处理中...', '已通过', '已拒绝'][Number(status)] ?? '已驳回'
const textForSigner = (step: TrailStep) => (isPending(step) ? '处理中...' : `已${step.status_name ?? ''}`)

/** Who has said what. */
export const trailOf = ({ approval_user }: LabourContract, isApproval: boolean): FlowRow[] => (approval_user ?? []).map(step => {
  const { job_name = '', name, status, time, signature_img, reason } = step
  const text = isApproval ? decisionText(step) : textForSigner(step)
  return {
    title: job_name,
    people: [{ name }],
    time,
    status: { text, color: requestStatus(status).color },
    signature: signature_img ? getImg(signature_img) : undefined,
    remark: reason,
  }
})

/** What it is about, and for how long it holds. */
export const contractFacts = ({ name, code, memo, effective_date, expire_date }: LabourContract) =>
  ({ 合同名称: name, 合同编号: code, 合同摘要: memo, 生效时间: effective_date, 截止时间: expire_date })

export const openContract = ({ xfile_url }: LabourContract) =>
  (xfile_url ? openDocument(getImg(xfile_url)) : p.t('还没有合同文件'))

export const isUnsigned = ({ contract_status_name }: LabourContract) => contract_status_name === '待签署'

/** Once a contract isn't waiting any more, its signature has arrived. */
const signed = async (id: Id, waits: (contract: LabourContract) => boolean) =>
  (waits(await readLabourContract(id)) ? [] : [{}])

export const signContract = addOnce('合同签字', {
  toSend: (id: Id, signature: string) => ({ id, signature }),
  send: async ({ id, signature }) => api.v2CovenantMySignature(id, { xfileid: await uploadSignature(signature) }),
  list: ({ id }) => signed(id, isUnsigned),
  isOnly: true,
  filledIn: ['signature'],
  said: '审批成功',
})

export const agreeToContract = addOnce('合同审批', {
  toSend: (id: Id, signature: string) => ({ id, signature }),
  send: async ({ id, signature }) => api.v2CovenantLeaderAuditContract(id, { type: 1, xfileid: await uploadSignature(signature) }),
  list: ({ id }) => signed(id, waitsForLeader),
  isOnly: true,
  filledIn: ['signature'],
  said: '审批成功',
})

export const refuseContract = (id: Id, reason: string) =>
  api.v2CovenantLeaderAuditContract(id, { reason, companyOrgId: id, xfileid: '', type: 2 })

/** Where the photos of a stamped contract go. */
export const stampedAddress = () => api.uploadworklog()
export const sendStamped = (id: Id, xfileid: number[]) => api.v2CovenantSaveSeal(id, { xfileid })
