import { addOnce } from '@/common/addOnce'
import { settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import { m } from '@/common/m'
import { p } from '@/common/p'
import { removeLocalFiles } from '@/components/upload/localFile'
import { dataAddress, readFile } from '@/kit/files'
import { displayAddress, shownPhotos, type LabourEntryOrder } from './entryForm'
import { entryIdOf, entryStore, type CreatedEntry, type Submission } from './entryStore'
import { numberOf } from './siteCode'

/** The contract as the server fills it in for this worker; empty when it has none. Fails with the reason, as requests do. */
export async function readContract() {
  const submission = entryStore.get('submit')
  const fault = faultOfJob(submission)
  if (!submission || fault) {
    p.t(fault)
    throw fault
  }
  const { data } = await api.laborEntryPreviewContract<{ preview_file_url?: string } | null>(withJob(submission))
  return { fileUrl: displayAddress(data?.preview_file_url) }
}

/** What the record itself doesn't name comes from the code. */
function withJob({ submit, scanParams }: Submission): LabourEntryOrder {
  const idOf = (name: 'company_id' | 'project_id' | 'specialty_id') => submit[name] || numberOf(scanParams[name])
  return { ...submit, company_id: idOf('company_id'), project_id: idOf('project_id'), specialty_id: idOf('specialty_id') }
}

function faultOfJob(submission?: Submission) {
  if (!submission || withJob(submission).company_id <= 0) return '缺少公司信息'
  return withJob(submission).specialty_id > 0 ? '' : '缺少用工模版信息'
}

/** Why the registration can't be sent. */
export function getMissingCreateFields({ specialty_id, name, mobile, superior_mobile }: LabourEntryOrder) {
  if (!specialty_id) return '缺少用工模版信息'
  if (!name.trim()) return '缺少姓名'
  if (!mobile.trim()) return '缺少手机号'
  return superior_mobile.trim() ? '' : '缺少直属上级电话'
}

const withDrawing = async ({ signature, ...order }: LabourEntryOrder & { signature: string }) =>
  ({ ...order, signature: await dataAddress(await readFile(signature)) })

/** Without its number nobody can look for a registration. */
const register = addOnce('入场登记', {
  toSend: (order: LabourEntryOrder & { signature: string }) => order,
  send: async order => api.laborEntryCreate<CreatedEntry | null>(await withDrawing(order)),
  // The next worker registers on the same phone.
  about: ({ name, id_number }) => `${name}（${id_number.slice(-4)}）`,
})

/** Sends the registration with the drawn signature. Once accepted, whatever the answer tells, nothing of it is a draft any more. */
export async function sendEntry(submission: Submission, signature: string) {
  const order = { ...withJob(submission), signature }
  const answer = await (Number(order.id) > 0 ? withDrawing(order).then(api.laborEntryEdit<CreatedEntry | null>) : register(order))
  entryStore.set('create', createdEntry(settingsOf(answer), order))
  entryStore.take('submit')
  const draft = entryStore.take('draft')
  // That of the bank card may never have got through.
  if (draft) removeLocalFiles(shownPhotos(draft.form))
}

type Sent = Pick<LabourEntryOrder, 'id' | 'company_id' | 'name'>

export function createdEntry({ id: givenId, entry_id, company_id, next_step }: CreatedEntry, sent: Sent): CreatedEntry {
  const id = numberOf(givenId || entry_id || sent.id)
  return {
    name: sent.name,
    id,
    entry_id: entryIdOf({ entry_id, id }),
    company_id: numberOf(company_id || sent.company_id),
    next_step,
    createTime: m().format('YYYY-MM-DD HH:mm:ss'),
    timestamp: Date.now(),
  }
}
