import { addOnce } from '@/common/addOnce'
import { listOf, type Id, type Named } from '@/common/answers'
import { api } from '@/common/api'
import { deleteOnce } from '@/common/saving'
import { listCategories, listMaterialTypes, type MaterialType } from './requests'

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

/** The suppliers of one material: whoever has it bought may recommend one of them. */
export const listSuppliersOf = async (materialtype: Id | undefined) =>
  listOf(await api.materialsupportgetsupport<Supplier[]>({ materialtype }))

export const noSupplier = (): Named => ({ id: '', name: '' })

/** Of a supplier of the company, or of a name alone, which the server knows by the number 0. */
export const supplierFields = ({ id, name }: Named) => ({ support_name: name, supplyid: id || (name && 0) })

export interface SupplierForm {
  company: string
  address: string
  contact: string
  phone: string
  /** What it supplies. */
  materialtype: Id
}

export const formOf = (supplier?: Supplier): SupplierForm => ({
  company: supplier?.Company ?? '',
  address: supplier?.Address ?? '',
  contact: supplier?.Contact ?? '',
  phone: supplier?.Phone ?? '',
  materialtype: supplier?.MaterialType ?? '',
})

export const changeSupplier = (id: Id, form: SupplierForm) => api.materialsupportmodifypost({ ...form, id })
export const addSupplier = addOnce('供应商', {
  toSend: (form: SupplierForm) => ({ ...form }),
  send: api.postaddypeclass,
  list: listSuppliers,
  change: ({ ID }, form) => changeSupplier(ID, form),
})

const isThere = async (isMeant: (type: MaterialType) => boolean) =>
  (await listCategories()).some(({ child }) => child?.some(isMeant))

export const deleteMaterialType = (id: Id) => deleteOnce(api.postdeletetypeclass({ id }), () => isThere(({ ID }) => ID === id))
export const addMaterialType = addOnce('供应种类', {
  toSend: (name: string, mainid: Id) => ({ name, mainid }),
  about: ({ name }) => name,
  send: api.postaddtypeclass,
  list: listMaterialTypes,
  isUnique: true,
  // It stands under another category.
  change: ({ ID }, sent) => deleteMaterialType(ID).then(() => api.postaddtypeclass(sent)),
})
