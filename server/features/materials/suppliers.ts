/*
 * Keeps the suppliers that each company registers and lets it extend the list of materials.
 * Requests to change something pass mustUse first, while the two lists of suppliers do without it.
 * Supplier lookups start from ownSuppliers, which narrows state.suppliers to the caller's company,
 * and answers go out through show. A supplier points to its material by id, so a material that is
 * removed is only marked and its record stays.
 */
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf } from '../account/people'
import { mustUse } from '../organisation/menu'
import { categories, typeNamed, typesOf } from './stock'

declare module '../../state' {
  interface State { suppliers: Supplier[] }
}

interface Supplier {
  id: number
  companyId: number
  name: string
  address: string
  contact: string
  phone: string
  /** What it supplies. */
  typeId: number
}

export const suppliers: Feature = {
  tables: ['suppliers'],

  seed(state, { contractor }) {
    const know = (name: string, address: string, contact: string, phone: string, material: string) =>
      state.add(state.suppliers, { companyId: contractor.id, name, address, contact, phone, typeId: typeNamed(state, material).id })
    know('上海砾石建材有限公司', '嘉定区曹安公路1615号', '顾建军', '13916620418', '普通硅酸盐水泥')
    know('嘉定安亭五金经营部', '嘉定区墨玉路88号 & 90号', '沈燕', '13585741936', '扎丝')
  },

  operations: [
    get('materialsupport/getusersupport', call => ownSuppliers(call).map(supplier => show(call.state, supplier))),

    get('materialsupport/getsupport', call => {
      // The number is tried as the id of a purchase first and taken as a material's id only if no
      // purchase has it. With purchase 7 for material 2, asking for 7 lists the suppliers of
      // material 2.
      const asked = call.params.number('materialtype')
      // Whoever orders names what is to be bought, rather than its material.
      const typeId = call.state.dispatchPurchases.find(({ id }) => id === asked)?.typeId ?? asked
      return ownSuppliers(call).filter(supplier => supplier.typeId === typeId).map(supplier => show(call.state, supplier))
    }),

    post('materialsupport/addpost', call => {
      mustUse(call, 'gongyingshangzhuce')
      call.state.add(call.state.suppliers, { companyId: companyOf(call.state, call.person).id, ...read(call) })
    }),

    post('materialsupport/modifypost', call => {
      mustUse(call, 'gongyingshangzhuce')
      // Searched among the caller's own suppliers, so the id of another company's supplier finds
      // no match here.
      const supplier = one(ownSuppliers(call), call.params.number('id'))
      // read finishes before anything is assigned, so a refused field leaves the supplier as it
      // was.
      Object.assign(supplier, read(call, supplier))
    }),

    post('materialsupport/addmaterialusertype', call => {
      mustUse(call, 'gongyingshangzhuce')
      const { state, person, params } = call
      const name = params.text('name')
      // Compared with the common types and the company's own that aren't deleted. A removed name
      // can therefore be added again, as a new record with a new id.
      if (typesOf(state, person).some(type => type.name === name)) throw new Refusal('该种类已存在')
      const { id: categoryId } = one(categories, params.number('mainid'))
      state.add(state.materialTypes, { categoryId, name, companyId: companyOf(state, person).id })
    }),

    post('materialsupport/remove', call => {
      mustUse(call, 'gongyingshangzhuce')
      const type = one(typesOf(call.state, call.person), call.params.number('id'))
      // Common types have company 0 and are shared by all companies, so none of them may take one
      // away.
      if (!type.companyId) throw new Refusal('系统自带的种类不能删除')
      type.isDeleted = true
    }),
  ],
}

export const ownSuppliers = ({ state, person }: MemberCall) =>
  state.suppliers.filter(({ companyId }) => companyId === companyOf(state, person).id)

/**
 * The name is looked up among all types, deleted ones included, or suppliers of a removed material
 * couldn't be listed.
 */
const show = (state: State, { id, name, address, contact, phone, typeId }: Supplier) => ({
  ID: id,
  Company: name,
  Address: address,
  Contact: contact,
  Phone: phone,
  MaterialType: typeId,
  typename: one(state.materialTypes, typeId).name,
})

/** One that is known keeps what it supplies, also where that can't be chosen any more. */
function read({ state, person, params }: MemberCall, known?: Supplier) {
  const typeId = params.number('materialtype')
  return {
    name: params.text('company'),
    address: params.text('address'),
    contact: params.text('contact'),
    phone: params.text('phone'),
    typeId: typeId === known?.typeId ? typeId : one(typesOf(state, person), typeId).id,
  }
}
