import { paged, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { WORD_TYPE, wordFile } from '../../word'
import { fileUrls, keepFile } from '../account/files'
import { companyOf, isEmployed, mainSeat, nameOf, type Person } from '../account/people'
import { administratorOver } from '../approvalFlow/requests'
import { sendMessage } from '../notices/messages'

declare module '../../state' {
  interface State { labourContracts: LabourContract[] }
}

/** A contract that is signed in the app: by the worker, then by who leads them, and stamped by who has drawn it up. */
interface LabourContract {
  id: number
  drafterId: number
  signerId: number
  leaderId: number
  kind: string
  code: string
  memo: string
  draftedAt: string
  from: string
  to: string
  /** The picture's file, and when it was signed. */
  signature?: { fileId: number; at: string }
  decision?: { isAgreed: boolean; reason: string; fileId?: number; at: string }
  /** The photographed pages with the company's stamp. */
  sealed?: { fileIds: number[]; at: string }
  /** Why it no longer holds. */
  voidReason?: string
  /** Once somebody has looked at it. */
  document?: string
}

export const labourContracts: Feature = {
  tables: ['labourContracts'],

  seed(state, { administrator, managerOnSite, workerOnSite, guestOnSite, foremanOnSite }) {
    const draft = (signer: Person, daysAgo: number, kind: string, more: Partial<LabourContract> = {}) =>
      state.add<LabourContract>(state.labourContracts, {
        drafterId: administrator.personId!,
        signerId: signer.id,
        leaderId: (signer === managerOnSite ? administrator.personId : managerOnSite.id)!,
        kind,
        code: `LD-${state.ago(daysAgo).slice(0, 10).replaceAll('-', '')}`,
        memo: '岗位：按项目部安排；工资按月结算，不低于约定标准。',
        draftedAt: state.ago(daysAgo),
        from: state.ago(daysAgo).slice(0, 10),
        to: state.now().subtract(daysAgo, 'day').add(1, 'year').format('YYYY-MM-DD'),
        ...more,
      })
    const signed = (daysAgo: number) => ({
      signature: { fileId: 0, at: state.ago(daysAgo) },
      decision: { isAgreed: true, reason: '', at: state.ago(daysAgo - 1) },
      sealed: { fileIds: [], at: state.ago(daysAgo - 1) },
    })
    for (let year = 10; year > 1; year--) draft(workerOnSite, year * 365, '劳动合同', signed(year * 365))
    draft(workerOnSite, 300, '安全生产责任书', { voidReason: '项目部调整，已重新签订' })
    draft(guestOnSite, 4, '劳动合同', { signature: { fileId: 0, at: state.ago(3) } })
    draft(foremanOnSite, 3, '劳动合同', signed(2))
    draft(workerOnSite, 1, '劳动合同（续签）')
  },

  operations: [
    post('v2/covenant/myContract', ({ state, person, params }) => paged(state.labourContracts
      .filter(({ signerId }) => signerId === person.id).reverse()
      .map(contract => ({
        id: contract.id,
        cate_name: contract.kind,
        filename: `${contract.kind}.docx`,
        filesize: '4KB',
        contract_status_name: statusOf(contract),
        draft_username: nameOf(state, contract.drafterId),
        signatory_username: nameOf(state, contract.signerId),
        audit_time: contract.draftedAt,
        expire_date: contract.to,
        reason: contract.voidReason ?? '',
      })), params)),

    post('v2/covenant/contractInfo/:id', async call => {
      const { state, origin, person } = call
      const contract = seen(call)
      const { kind, code, memo, from, to, draftedAt, leaderId, signerId, decision, signature } = contract
      const status = statusOf(contract)
      contract.document ??= keepFile(state, await wordFile(kind, [
        `甲方：${companyOf(state, one(state.persons, signerId)).name}`, `乙方：${nameOf(state, signerId)}`, `期限：${from} 至 ${to}`, memo,
      ]), WORD_TYPE, 'contract.docx').url
      return {
        name: `${nameOf(state, signerId)}的${kind}`,
        xfile_url: origin + contract.document,
        contract_status_name: status,
        status: ['已生效', '未通过', '作废'].includes(status) ? 1 : 0,
        create_date: draftedAt.slice(0, 10),
        effective_date: from,
        expire_date: to,
        code,
        memo,
        approval_user: [{
          job_name: mainSeat(state, one(state.persons, leaderId)).position,
          name: nameOf(state, leaderId),
          status: decision ? (decision.isAgreed ? 1 : 2) : 0,
          status_name: decision ? (decision.isAgreed ? '同意' : '拒绝') : '',
          time: decision?.at ?? '',
          signature_img: decision?.fileId ? origin + one(state.files, decision.fileId).url : '',
          reason: decision?.reason ?? '',
        }],
        cur_leader_approval: leaderId === person.id && signature ? 0 : 1,
        is_adopt: decision ? 1 : 0,
      }
    }),

    post('v2/covenant/mySignature/:id', call => {
      const { state, person, params } = call
      const contract = seen(call)
      if (contract.signerId !== person.id || statusOf(contract) !== '待签署') throw new Refusal('该合同不需要您签署')
      contract.signature = { fileId: one(state.files, params.number('xfileid')).id, at: state.now().format(TIME) }
      tell(state, contract.leaderId, 38, contract, '合同待审核')
    }),

    post('v2/covenant/leaderAuditContract/:id', call => {
      const { state, person, params } = call
      const contract = seen(call)
      if (contract.leaderId !== person.id || statusOf(contract) !== '审批中') throw new Refusal('该合同不需要您审批')
      const isAgreed = params.number('type') === 1
      contract.decision = {
        isAgreed,
        reason: isAgreed ? '' : params.text('reason'),
        fileId: isAgreed ? one(state.files, params.number('xfileid')).id : undefined,
        at: state.now().format(TIME),
      }
      if (isAgreed) tell(state, contract.drafterId, 40, contract, '合同待盖章')
      else {
        tell(state, contract.signerId, 39, contract, '合同未通过')
        tell(state, contract.drafterId, 37, contract, '合同未通过')
      }
    }),

    post('v2/covenant/saveSeal/:id', call => {
      const { state, person, params } = call
      const contract = seen(call)
      if (contract.drafterId !== person.id || statusOf(contract) !== '盖章中') throw new Refusal('该合同不需要您盖章')
      const fileIds = params.numbers('xfileid')
      if (!fileUrls(state, fileIds).length) throw new Refusal('请上传合同')
      contract.sealed = { fileIds, at: state.now().format(TIME) }
      tell(state, contract.signerId, 39, contract, '合同已生效')
    }),
  ],
}

function statusOf({ voidReason, signature, decision, sealed }: Partial<LabourContract>) {
  if (voidReason) return '作废'
  if (!signature) return '待签署'
  if (!decision) return '审批中'
  if (!decision.isAgreed) return '未通过'
  return sealed ? '已生效' : '盖章中'
}

/** What somebody has signed at the gate holds once they are let in. */
export function keepGateContract(state: State, signerId: number, leaderId: number, document: string) {
  const at = state.now().format(TIME)
  state.add<LabourContract>(state.labourContracts, {
    drafterId: leaderId,
    signerId,
    leaderId,
    kind: '劳动合同',
    code: '',
    memo: '入场时签署',
    draftedAt: at,
    from: at.slice(0, 10),
    to: '',
    signature: { fileId: 0, at },
    decision: { isAgreed: true, reason: '', at },
    sealed: { fileIds: [], at },
    document,
  })
}

/** What somebody who leaves was still to approve or stamp is for the administrator. */
export function handOverContracts(state: State, leaver: Person) {
  const administrator = administratorOver(state, leaver)
  const hasLeft = (id: number) => {
    const person = one(state.persons, id)
    return companyOf(state, person) === companyOf(state, leaver) && !isEmployed(state, person)
  }
  for (const contract of administrator ? state.labourContracts : []) {
    const status = statusOf(contract)
    if (['待签署', '审批中'].includes(status) && hasLeft(contract.leaderId)) {
      contract.leaderId = administrator!.id
      if (contract.signature) tell(state, contract.leaderId, 38, contract, '合同待审核')
    }
    if (!['已生效', '作废'].includes(status) && hasLeft(contract.drafterId)) {
      contract.drafterId = administrator!.id
      if (contract.decision?.isAgreed) tell(state, contract.drafterId, 40, contract, '合同待盖章')
    }
  }
}

/** Contracts concern nobody but those who sign, approve and stamp them. */
function seen({ state, person, params }: MemberCall) {
  const contract = one(state.labourContracts, params.number('id'))
  const { signerId, leaderId, drafterId } = contract
  if (![signerId, leaderId, drafterId].includes(person.id)) throw new Refusal('您无权查看该合同')
  return contract
}

const tell = (state: State, personId: number, type: number, { id: sendId, kind, signerId }: LabourContract, title: string) =>
  sendMessage(state, personId, { type, title, content: `${nameOf(state, signerId)}的${kind}`, sendId })
