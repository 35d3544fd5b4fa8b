import type { Id, Named } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { getImg } from '@/common/pictures'
import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'
import { uploadSignature } from '@/features/approvalFlow/decision'
import { isStanding, ofFlow } from '@/features/approvalFlow/ownRequest'
import { postAt, type Place } from '@/features/approvalFlow/place'
import type { ChosenFlow } from '@/features/approvalFlow/tryFlow'
import { borrowerOf, sumOf, type Claim } from './expenses'
import { itemsToSend, totalOf, type FormItem, type OpenItem } from './items'
import { listOwnClaims } from './ownClaims'

/** What every claim tells, whichever way its approval takes. */
export interface ClaimContent {
  category: Named
  voucher: Named
  /** Whose money was borrowed. */
  borrower: string
  loanId: Id
  items: FormItem[]
  openItem?: OpenItem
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

export const named = (id?: Id | null, name?: string | null): Named => (Number(id) ? { id: id!, name: name ?? '' } : nothing)

/** What of an earlier claim goes into a form; whoever sends it signs anew. */
export const contentOf = (claim: Partial<Claim>): ClaimContent => ({
  category: named(claim.type, claim.typename),
  voucher: named(claim.invoice_id, claim.invoice_name),
  borrower: borrowerOf(claim) ?? '',
  loanId: Number(claim.loan_expense_id) ? claim.loan_expense_id! : '',
  items: (claim.detail ?? []).map(item => ({ ...item, time: item.time?.slice(0, 10) ?? '', total: totalOf(item) })),
  openItem: undefined,
  remark: claim.remark ?? '',
  photos: (claim.file ?? []).flatMap(({ xfileid, id, thumb_url, url, save_url }) => {
    const [small, whole] = [thumb_url || url || save_url, url || save_url || thumb_url]
    return small && whole ? [{ url: getImg(small), fullUrl: getImg(whole), id: xfileid ?? id }] : []
  }),
  signature: [],
})

/** A new claim, or one that begins with an earlier: to change it, or to make it once more. */
export function beginClaim(earlier?: Claim, isChange = false): ClaimForm {
  const { id, signature_xfileid, signature_thumb_url, billing_entity_id, billing_entity_name } = earlier ?? {}
  return {
    ...contentOf(earlier ?? {}),
    ...(isChange && { id }),
    signature: signature_xfileid && signature_thumb_url ? [{ url: getImg(signature_thumb_url), id: signature_xfileid }] : [],
    billingEntity: named(billing_entity_id, billing_entity_name),
    project: named(earlier?.reimburse_project_id, earlier?.reimburse_project_name),
  }
}

/** What somebody has put into it, and not the form itself. */
export function isBegun({ items, openItem, remark, photos, signature }: ClaimContent) {
  const { name, num, price } = openItem?.item ?? {}
  return Boolean(items.length || name || num || price || remark || photos.length || signature.length)
}

/** The fields that claims send alike. */
export async function contentToSend({ category, voucher, items, remark, photos, signature: [signature] }: ClaimContent) {
  signature!.id ||= await uploadSignature(signature!.url)
  return {
    type: category.id,
    invoice_id: voucher.id,
    detailed: itemsToSend(items),
    remark,
    xfileids: photoIds(photos),
    signature_xfileid: signature!.id,
  }
}

async function toSend(form: ClaimForm, place: Place, flow: ChosenFlow, identity_desc: string) {
  const { id, billingEntity, project, loanId, borrower } = form
  const { category, identities_id, project_id, division_id, person_id } = postAt(place)
  return {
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
  }
}

export const addClaim = addOnce('费用申请', {
  toSend,
  send: api.expenseAdd,
  list: async (_, page) => ofFlow(await listOwnClaims({ search: '', ...page })),
  // The list tells only the sum of its items.
  counts: (claim, { detailed }) => isStanding(claim) && Number(claim.total) === Number(sumOf(detailed)),
  showsEnough: true,
  change: ({ ID: id }, sent) => api.expenseAdd({ ...sent, id }),
})
export const changeClaim = async (...given: Parameters<typeof toSend>) => api.expenseAdd(await toSend(...given))
