import { api } from '@/common/api'
import { getImg } from '@/common/pictures'
import { addOnce } from '@/common/saving'
import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'
import { uploadSignature } from '@/features/approvalFlow/decision'
import { isStanding } from '@/features/approvalFlow/ownRequest'
import { postAt, type Place } from '@/features/approvalFlow/place'
import type { ChosenFlow } from '@/features/approvalFlow/tryFlow'
import { readClaim, sumOf, type Claim } from './expenses'
import { itemsToSend, type FormItem } from './items'
import type { Id, Named } from './options'
import { listOwnClaims } from './ownClaims'

/** What every claim tells, whichever way its approval takes. */
export interface ClaimContent {
  category: Named
  voucher: Named
  /** Whose money was borrowed. */
  borrower: string
  loanId: Id
  items: FormItem[]
  remark: string
  photos: MediaItem[]
  /** At most one picture; with an id where the server has it already. */
  signature: MediaItem[]
}

export interface ClaimForm extends ClaimContent {
  /** Of the claim that is changed. */
  id?: Id
  billingEntity: Named
  /** The project that bears the costs, where one does. */
  project: Named
}

export const nothing: Named = { id: '', name: '' }

export const beginContent = (): ClaimContent =>
  ({ category: nothing, voucher: nothing, borrower: '', loanId: '', items: [], remark: '', photos: [], signature: [] })

const named = (id?: Id | null, name?: string | null): Named => (Number(id) ? { id: id!, name: name ?? '' } : nothing)

/** What of an earlier claim goes into a form, also one of the older kind. */
export const contentOf = ({ type, typename, invoice_id, invoice_name, user_loan_company, loan_expense_id, detail, remark }: Claim) => ({
  category: named(type, typename),
  voucher: named(invoice_id, invoice_name),
  borrower: user_loan_company && user_loan_company !== '0' ? user_loan_company : '',
  loanId: Number(loan_expense_id) ? loan_expense_id! : '',
  items: (detail ?? []).map(item => ({ ...item, time: item.time?.slice(0, 10) ?? '' })),
  remark: remark ?? '',
})

/** A new claim, or one that begins with an earlier: to change it, or to make it once more. */
export function beginClaim(earlier?: Claim, isChange = false): ClaimForm {
  if (!earlier) return { ...beginContent(), billingEntity: nothing, project: nothing }
  const { id, file, signature_xfileid, signature_thumb_url, billing_entity_id, billing_entity_name } = earlier
  return {
    ...contentOf(earlier),
    ...(isChange && { id }),
    photos: (file ?? []).flatMap(({ xfileid, id = xfileid, thumb_url, url, save_url = '' }) => {
      const small = thumb_url || url || save_url
      return small ? [{ url: getImg(small), fullUrl: getImg(url || save_url || small), id: xfileid ?? id }] : []
    }),
    signature: signature_xfileid && signature_thumb_url ? [{ url: getImg(signature_thumb_url), id: signature_xfileid }] : [],
    billingEntity: named(billing_entity_id, billing_entity_name),
    project: named(earlier.reimburse_project_id, earlier.reimburse_project_name),
  }
}

/** What somebody has put into it, and not the form itself. */
export const isBegun = ({ items, remark, photos, signature }: ClaimContent) =>
  Boolean(items.length || remark || photos.length || signature.length)

/** The fields that claims send alike. */
export const contentToSend = async ({ category, voucher, items, remark, photos, signature: [signature] }: ClaimContent) => ({
  type: category.id,
  invoice_id: voucher.id,
  detailed: itemsToSend(items),
  remark,
  xfileids: photoIds(photos),
  signature_xfileid: signature!.id || await uploadSignature(signature!.url),
})

export const sendClaim = addOnce(async (form: ClaimForm, place: Place, flow: ChosenFlow, identity_desc: string) => {
  const { id, billingEntity, project, loanId, borrower } = form
  const { category, identities_id, project_id, division_id, person_id } = postAt(place)
  return api.expenseAdd({
    ...(id && { id }),
    category,
    identities_id,
    project_id,
    division_id,
    person_id,
    ...await contentToSend(form),
    ...(loanId && { loan_expense_id: loanId }),
    ...(borrower && { user_loan_company: borrower }),
    billing_entity_id: billingEntity.id,
    billing_entity_name: billingEntity.name,
    reimburse_project_id: project.id || 0,
    reimburse_project_name: project.name,
    ...(identity_desc && { identity_desc }),
    ...flow,
  })
}, async form => {
  const { rows: [last] } = await listOwnClaims({ search: '', pagenum: 1, pagesize: 1 })
  if (form.id || !last || !isStanding(last) || Number(last.total) !== Number(sumOf(form.items))) return false
  const { remark, detail } = await readClaim({ id: last.ID, try_recordid: last.try_recordid })
  return (remark ?? '') === form.remark && detail?.map(({ name }) => name).join() === form.items.map(({ name }) => name).join()
})
