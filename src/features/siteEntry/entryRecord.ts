import { recordOf, settingsOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { requestStatus } from '@/features/approvalFlow/requestStatus'
import type { EntryRecord } from './entryForm'
import { endEntryExam, entryIdOf, entryStore, knownIds, type CreatedEntry } from './entryStore'
import { numberOf } from './siteCode'

const EntryStatus = { pending: 1, refused: 2, approved: 3 } as const

export const isExamDue = ({ approval_status, approval_started }: EntryRecord) =>
  Number(approval_status) === EntryStatus.pending && Number(approval_started) === 0

/** Where the approval stands; nothing for a status that the app doesn't know. */
export function approvalStatusText(entry: EntryRecord) {
  switch (Number(entry.approval_status)) {
    case EntryStatus.pending: return { text: isExamDue(entry) ? '待考试' : '审批中', color: requestStatus(0).color }
    case EntryStatus.refused: return { text: '审批拒绝', color: requestStatus(2).color }
    case EntryStatus.approved: return { text: '审批通过', color: requestStatus(1).color }
  }
}

/** Whoever was taken on has an account, and no password yet unless they had one before. */
export const loginHint = ({ approval_status, mobile }: EntryRecord) => (Number(approval_status) === EntryStatus.approved
  ? `手机号${mobile}，没有密码时先点“忘记密码”`
  : undefined)

export const canEdit = ({ approval_status }: EntryRecord) => Number(approval_status) === EntryStatus.refused

/** The registration that a page is told of, else the last one of this phone. */
export function entryToView({ entry_id, company_id }: { entry_id?: Id; company_id?: Id }) {
  const last = entryStore.get('create') ?? {}
  return knownIds({ entry_id: numberOf(entry_id) || entryIdOf(last), company_id: numberOf(company_id) || last.company_id })
}

export async function readEntry({ entry_id, company_id }: ReturnType<typeof entryToView>): Promise<EntryRecord | undefined> {
  if (entry_id) return recordOf(await api.laborEntryPublicDetail<EntryRecord>({ id: entry_id, ...knownIds({ company_id }) }))
}

/** The answer to a passed exam may have been lost on its way: whoever comes back from it asks. */
export async function checkExam(entry: CreatedEntry) {
  const id = entryIdOf(entry)
  const ids = knownIds({ id, company_id: entry.company_id })
  const now = settingsOf(await api.laborEntryPublicDetail<EntryRecord>(ids, { isSilent: true }))
  if (approvalStatusText(now) && !isExamDue(now)) endEntryExam(id)
}

const orDash = (text?: string) => text || '-'

/** What the worker told, as a page lists it. */
export const entryFacts = (entry: EntryRecord) => ({
  姓名: entry.name,
  性别: entry.gender,
  工种: entry.work_type,
  岗位: entry.position_name || entry.position || '',
  '日薪标准(元)': entry.wage,
  劳动合同: '',
  开户银行: entry.bank_name,
  开户名称: entry.bank_account_name,
  银行卡号: orDash(entry.bank_card_no),
  身份证号: entry.id_number,
  手机号: entry.mobile,
  现住址: entry.residence,
  紧急联系人: orDash(entry.emergency_contact),
  紧急联系电话: orDash(entry.emergency_phone),
  身份证: '',
})
