import { recordOf, rowsOf, type Id, type Named, type PageQuery } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { getImg } from '@/common/pictures'
import { deleteOnce } from '@/common/saving'
import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'

/** The photographed contract of somebody, in the list. */
export interface ArchivedContract {
  id: Id
  owner_name: string
  entry_time?: string
  /** The name of its kind. */
  type: string
  expire_time?: string
  /** When it expires, in groups. */
  covenant_time?: string
}

interface ContractGroup {
  name: string
  covenants?: ArchivedContract[] | null
}

export const listContracts = async (page: PageQuery) => rowsOf(await api.v2covenant<ArchivedContract[]>(page))
export const listContractGroups = async (page: PageQuery) => rowsOf(await api.v2covenantlist<ContractGroup[]>(page))

interface ContractDetail {
  owner_name: string
  type: string
  department_name?: string
  job_name?: string
  expire_time?: string
  covenant_img?: string[] | null
}

export const readContract = async (id: Id) => recordOf(await api.v2covenantshow<ContractDetail>(id))

const listAll = async () => (await listContractGroups({ pagenum: 1, pagesize: 30 })).rows.flatMap(({ covenants }) => covenants ?? [])

export const deleteContract = (id: Id) =>
  deleteOnce(api.v2covenantdestroy(id), async () => (await listAll()).some(contract => String(contract.id) === String(id)))

/** What the form offers. */
interface Choices {
  /** Kinds of contracts, those who answer for somebody, and posts. */
  covenants?: Named[] | null
  heads?: Named[] | null
  jobs?: Named[] | null
}

export interface ContractForm {
  code: string
  cate_id: Id
  owner_name: string
  leader_user_id: Id
  usertype_id: Id
  start_time: string
  expire_time: string
  entry_time: string
  photos: MediaItem[]
}

const beginContract = (): ContractForm => ({
  code: '', cate_id: '', owner_name: '', leader_user_id: '', usertype_id: '', start_time: '', expire_time: '', entry_time: '', photos: [],
})

interface StoredContract extends Omit<ContractForm, 'photos'> {
  xfileid?: Id[] | null
  /** In the order of their ids. */
  covenant_img?: string[] | null
}

/** A form with what it offers; with an id that of a stored contract. */
export async function readContractForm(id?: Id) {
  if (!id) return { form: beginContract(), choices: choicesOf(recordOf(await api.v2covenantparameter<Choices>())) }
  const { info: stored, ...lists } = recordOf(await api.v2covenantedit<Choices & { info: StoredContract }>(id))
  const choices = choicesOf(lists)
  /** What is offered no longer has to be chosen anew. */
  const offered = (list: Named[], id: Id) => list.find(choice => String(choice.id) === String(id))?.id ?? ''
  const form: ContractForm = {
    code: stored.code || '',
    owner_name: stored.owner_name || '',
    start_time: stored.start_time || '',
    expire_time: stored.expire_time || '',
    entry_time: stored.entry_time || '',
    cate_id: offered(choices.covenants, stored.cate_id),
    leader_user_id: offered(choices.heads, stored.leader_user_id),
    usertype_id: offered(choices.jobs, stored.usertype_id),
    photos: (stored.covenant_img ?? []).map((url, index) => ({ url: getImg(url), id: stored.xfileid?.[index], type: 'image' })),
  }
  return { form, choices }
}

const choicesOf = ({ covenants, heads, jobs }: Choices) => ({ covenants: covenants ?? [], heads: heads ?? [], jobs: jobs ?? [] })

const fieldsOf = ({ photos, ...form }: ContractForm) => ({ ...form, xfileid: photoIds(photos) })
const changeContract = (id: Id, contract: ReturnType<typeof fieldsOf>) => api.v2covenantstore({ ...contract, id: Number(id) })

export const addContract = addOnce('纸质合同', {
  toSend: fieldsOf,
  send: api.v2covenantstore,
  list: listAll,
  // Colleagues add theirs to the same archive.
  counts: ({ owner_name }, sent) => owner_name === sent.owner_name,
  asSent: async ({ id }) => (await readContractForm(id)).form,
  change: ({ id }, contract) => changeContract(id, contract),
})

export const saveContract = (form: ContractForm, id?: Id) => (id ? changeContract(id, fieldsOf(form)) : addContract(form))
