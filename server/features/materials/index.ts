import type { Feature } from '../../feature'
import { applications } from './applications'
import { approvals } from './approvals'
import { dispatch } from './dispatch'
import { purchaseRequests } from './purchaseRequests'
import { purchases } from './purchases'
import { receiving } from './receiving'
import { sitePurchases } from './sitePurchases'
import { stock } from './stock'
import { suppliers } from './suppliers'

export default [
  stock, suppliers, applications, receiving, approvals, purchases, purchaseRequests, sitePurchases, dispatch,
] satisfies Feature[]
