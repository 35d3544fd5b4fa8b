import { listOf, numbered, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { toNumber, today } from '@/common/format'
import { getImg } from '@/common/pictures'
import { addOnce, deleteOnce } from '@/common/saving'
import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'
import { deleteSettlement, readCapital, type StoredFile } from './card'

/** An amount of a form with its day and what proves it. */
export interface MoneyRow {
  /** None while the server doesn't have it. */
  id?: Id
  time: string
  money: string
  remark: string
  photos: MediaItem[]
}

export const beginRow = (): MoneyRow => ({ time: today(), money: '', remark: '', photos: [] })

interface StoredRow {
  id?: Id
  time?: string
  money?: Id
  remark?: string | null
  file?: StoredFile[] | null
}

/** An amount of 0 is one that somebody has left open. */
const rowFrom = ({ id, time, money, remark, file }: StoredRow): MoneyRow => ({
  id,
  time: time?.slice(0, 10) ?? '',
  money: toNumber(money) ? String(money) : '',
  remark: remark ?? '',
  photos: (file ?? []).map(({ id, url }) => ({ id, url: getImg(url) })),
})

/** What both forms send of a row, each with a name of its own for the id. */
const rowToSend = ({ time, money, photos }: MoneyRow) => ({ time, money, files: photoIds(photos).join() })

/** Rows whose answer was lost may have arrived: they are changed from then on, not added once more. */
function takeIds(rows: readonly MoneyRow[], stored: readonly MoneyRow[]) {
  const arrived = stored.filter(({ id }) => id && !rows.some(row => row.id === id))
  for (const row of rows) row.id ??= arrived.shift()?.id
}

const isAmong = (rows: readonly MoneyRow[], { id }: MoneyRow) => rows.some(row => row.id === id)

export interface ContractForm {
  proid: Id
  /** Of what is stored. */
  id?: Id
  firm_b: Id
  firm_build: Id
  contracts: MoneyRow[]
}

/** The contracts of a project, with what its firms are called. */
export async function readContracts(proid: Id) {
  const { id, this_money, time, file, child, firm_b = '', firm_build = '', firm_b_name, firm_build_name } = await readCapital(proid)
  const contracts = id ? [{ id, money: this_money, time, file }, ...child ?? []].map(rowFrom) : [beginRow()]
  const form: ContractForm = { proid, id, firm_b: firm_b || '', firm_build: firm_build || '', contracts }
  return { form, names: { firm_b: firm_b_name, firm_build: firm_build_name } }
}

export const saveContracts = addOnce(({ contracts, ...form }: ContractForm) => api.projectsettlementaddcontract({
  ...form, detail: contracts.map(row => ({ cid: row.id ?? 0, ...rowToSend(row) })),
}), async form => {
  const { form: stored } = await readContracts(form.proid)
  form.id = stored.id
  takeIds(form.contracts, stored.contracts)
})
export const deleteContract = (proid: Id, contract: MoneyRow) => deleteOnce(
  api.projectsettlementdelcontract({ cid: contract.id }), async () => isAmong((await readContracts(proid)).form.contracts, contract),
)

export const readSettlements = async (cid: Id) => ({
  rows: listOf(await api.projectsettlementsettlementlist<StoredRow[]>({ cid })).map(rowFrom),
})
export const saveSettlements = addOnce((cid: Id, rows: readonly MoneyRow[]) => api.projectsettlementadd({
  cid, detail: rows.map(row => ({ id: row.id ?? 0, remark: row.remark, ...rowToSend(row), money: row.money || 0 })),
}), async (cid, rows) => takeIds(rows, (await readSettlements(cid)).rows))
export const eraseSettlement = (cid: Id, settlement: MoneyRow) => deleteOnce(
  deleteSettlement(settlement), async () => isAmong((await readSettlements(cid)).rows, settlement),
)

export interface Firm {
  id: number
  name: string
}

/** Those with which the company makes contracts. */
export const listFirms = async () => numbered(listOf(await api.getcompany<Firm[]>()))
export const addFirm = (name: string) => api.addfirm({ name })
export const renameFirm = (id: number, name: string) => api.projectsettlementsavefirm({ id, name })
export const deleteFirm = (id: number) =>
  deleteOnce(api.delfirm({ id }), async () => (await listFirms()).some(firm => firm.id === id))
