import type { Feature } from '../../feature'
import { applications } from './applications'
import { approvals } from './approvals'
import { purchaseRequests } from './purchaseRequests'
import { dispatch } from './dispatch'
import { purchases } from './purchases'
import { receiving } from './receiving'
import { stock } from './stock'
import { suppliers } from './suppliers'

export default [stock, suppliers, applications, receiving, approvals, purchases, purchaseRequests] satisfies Feature[]
export default [stock, suppliers, applications, receiving, approvals, purchases, dispatch] satisfies Feature[]
