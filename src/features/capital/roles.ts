import { storedUser } from '@/features/account/userRecord'

const role = () => Number(storedUser()?.TypeID)

/** Who may change what a project is worth. */
export const mayEditCapital = () => [1, 7, 9, 12, 22, 31, 110].includes(role())

export const mayAddPayments = () => [1, 12, 31, 110].includes(role())

export const isOwn = ({ userid }: { userid?: number | string }) => Number(userid) === Number(storedUser()?.ID)

/** Invoices and payments are changed by whoever has entered them, and by the super administrator. */
export const mayChange = (entry: { userid?: number | string }) => isOwn(entry) || role() === 1
