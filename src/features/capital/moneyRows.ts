import { listOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { toCents, toNumber, today } from '@/common/format'
import { getImg } from '@/common/pictures'
import { deleteOnce } from '@/common/saving'
import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'
import { deleteSettlement, readCapital, type StoredFile } from './capital'

/** An amount of a form with its day and what proves it. */
export interface MoneyRow {
  /** Missing while the server doesn't have the amount. */
  id?: Id
  time: string
  money: string
  remark: string
  photos: MediaItem[]
  /** What was sent of it, while nobody knows whether that has arrived. */
  sent?: string
}

/** The contracts of a project, or its settlements: all of them are sent together. */
export interface MoneyForm {
  /** Of what is stored. */
  id?: Id
  rows: MoneyRow[]
}

export const beginRow = (): MoneyRow => ({ time: today(), money: '', remark: '', photos: [] })

interface StoredRow {
  id?: Id
  time?: string
  money?: Numeric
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

/** All that tells one from another. */
export const contentOf = ({ time, money, remark, photos }: MoneyRow) =>
  JSON.stringify([time, toCents(toNumber(money)), remark, photoIds(photos).sort()])

/**
 * Rows whose answer was lost may have arrived: they are changed from then on, not added once more. One that is `known` from
 * before, or holds anything else, is another one.
 */
export function takeIds(rows: readonly MoneyRow[], stored: readonly MoneyRow[], known: readonly Id[]) {
  const others = stored.filter(({ id }) => id && !known.includes(id))
  for (const row of rows) {
    const place = others.findIndex(other => contentOf(other) === row.sent)
    if (place >= 0) row.id = others.splice(place, 1)[0]!.id
    row.sent = undefined
  }
}

/** What a form begins with: what is stored, and what somebody has added before an interruption. */
export const joinRows = (stored: readonly MoneyRow[], added: readonly MoneyRow[]) => [
  ...stored.filter(({ id }) => id || !added.length).map(row => added.find(({ id }) => id && id === row.id) ?? row),
  ...added.filter(({ id }) => !id),
]

const isAmong = (rows: readonly MoneyRow[], { id }: MoneyRow) => rows.some(row => row.id === id)

interface ContractForm extends MoneyForm {
  firm_b: Id
  firm_build: Id
  /** What the firms are called. */
  names: { firm_b?: string; firm_build?: string }
}

export async function readContracts(proid: Id): Promise<ContractForm> {
  const { id, this_money, time, file, child, firm_b, firm_build, firm_b_name, firm_build_name } = await readCapital(proid)
  const rows = id ? [{ id, money: this_money, time, file }, ...child ?? []].map(rowFrom) : [beginRow()]
  const names = { firm_b: firm_b_name, firm_build: firm_build_name }
  return { id, firm_b: Number(firm_b) || '', firm_build: Number(firm_build) || '', names, rows }
}
export const saveContracts = (proid: Id, { id, firm_b, firm_build, rows }: ContractForm) => api.projectsettlementaddcontract({
  proid, id, firm_b, firm_build, detail: rows.map(row => ({ cid: row.id ?? 0, ...rowToSend(row) })),
})
export const deleteContract = (proid: Id, contract: MoneyRow) => deleteOnce(
  api.projectsettlementdelcontract({ cid: contract.id }), async () => isAmong((await readContracts(proid)).rows, contract),
)

export const readSettlements = async (cid: Id): Promise<MoneyForm> => ({
  rows: listOf(await api.projectsettlementsettlementlist<StoredRow[]>({ cid })).map(rowFrom),
})
export const saveSettlements = (cid: Id, { rows }: MoneyForm) => api.projectsettlementadd({
  cid, detail: rows.map(row => ({ id: row.id ?? 0, remark: row.remark, ...rowToSend(row), money: row.money || 0 })),
})
export const eraseSettlement = (cid: Id, settlement: MoneyRow) => deleteOnce(
  deleteSettlement(settlement), async () => isAmong((await readSettlements(cid)).rows, settlement),
)
