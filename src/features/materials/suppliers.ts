import { listOf } from '@/common/answers'
import { api } from '@/common/api'
import type { Id } from './requests'

export interface Supplier {
  ID: Id
  Company: string
  Address?: string
  Contact?: string
  Phone?: string
  /** What it supplies. */
  MaterialType?: Id
  typename?: string
}

export const listSuppliers = async () => listOf(await api.materialsupportgetusersupport<Supplier[]>())

/** Those of one material, from whom whoever has something bought may recommend one. */
export const listSuppliersOf = async (materialtype: Id | undefined) =>
  listOf(await api.materialsupportgetsupport<Supplier[]>({ materialtype }))

/** One of the company's suppliers, or a name alone. */
export interface SupplierChoice {
  id: Id
  name: string
}

export const noSupplier = (): SupplierChoice => ({ id: '', name: '' })

/** The server knows a typed name by the number 0. */
export const supplierFields = ({ id, name }: SupplierChoice) => ({ support_name: name, supplyid: id || (name && 0) })
