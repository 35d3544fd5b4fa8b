import { listOf, numbered } from '@/common/answers'
import { api } from '@/common/api'
import { deleteOnce } from '@/common/saving'

export interface Firm {
  id: number
  name: string
}

/** The firms with which the company makes contracts. */
export const listFirms = async () => numbered(listOf(await api.getcompany<Firm[]>()))
export const addFirm = (name: string) => api.addfirm({ name })
export const renameFirm = (id: number, name: string) => api.projectsettlementsavefirm({ id, name })
export const deleteFirm = (id: number) =>
  deleteOnce(api.delfirm({ id }), async () => (await listFirms()).some(firm => firm.id === id))
