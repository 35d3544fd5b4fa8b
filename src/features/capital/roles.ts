import type { Id } from '@/common/answers'
import { isOwn, storedUser } from '@/features/account/userRecord'

const role = () => Number(storedUser()?.TypeID)

/** Who may change what a project is worth. */
export const mayEditCapital = () => [1, 7, 9, 12, 22, 31, 110].includes(role())

export const mayAddPayments = () => [1, 12, 31, 110].includes(role())

/** Invoices and payments are changed by whoever has entered them, and by the super administrator. */
export const mayChange = (entry: { userid?: Id }) => isOwn(entry) || role() === 1
