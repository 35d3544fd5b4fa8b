import type { Id, Named } from '@/common/answers'
import { ownPost } from '@/features/account/userRecord'
import { storage } from '@/kit/storage'
import type { ClaimForm } from './claimForm'

/** A new claim begins with the choices of the last one that was sent from the same post. */
const keys = { billingEntity: 'cost_last_billing_entity', kinds: 'cost_last_category_selection', project: 'cost_last_reimburse_project' }
const owner = () => {
  const { identities_id = '', person_id = '' } = ownPost()
  return { identities_id, person_id }
}

function lastChoice<Choice extends object>(key: string) {
  const choice = storage.get<Choice & Partial<ReturnType<typeof owner>>>(key)
  const { identities_id, person_id } = owner()
  const isOwn = choice && String(choice.identities_id) === String(identities_id)
    && (!choice.person_id || String(choice.person_id) === String(person_id))
  return isOwn ? choice : undefined
}
export const lastBillingEntity = () => lastChoice<Named>(keys.billingEntity)
export const lastKinds = () => lastChoice<{ type: Id; invoice_id: Id }>(keys.kinds)
export const lastProject = () => lastChoice<Named>(keys.project)

export function rememberChoices({ billingEntity, category, voucher, project }: ClaimForm) {
  storage.set(keys.billingEntity, { ...owner(), ...billingEntity })
  storage.set(keys.kinds, { ...owner(), type: category.id, invoice_id: voucher.id })
  storage.set(keys.project, { ...owner(), ...project })
}
