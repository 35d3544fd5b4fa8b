import { isSet, recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { formatMoney, toNumber } from '@/common/format'

export interface StoredFile {
  id: Id
  url: string
}

/** What was agreed at one time. */
interface Contract {
  id: Id
  money?: Numeric
  time?: string
  file?: StoredFile[] | null
}

export interface Settlement {
  id: Id
  time?: string
  total_money?: Numeric
  /** Sums of what was invoiced, received and is still owed, with the bonds. */
  total_invoice?: Numeric
  receivable_money?: Numeric
  total_arrears?: Numeric
  /** What has been received, in per cent. */
  proportion?: Numeric
}

/** What a project is worth. Without an `id` nobody has entered its contract. */
export interface Capital {
  id: Id
  proname: string
  contractname: string
  project_total: Numeric
  /** Of all contracts. */
  money: Numeric
  /** The first contract, and those that followed. */
  this_money: Numeric
  time: string
  file: StoredFile[] | null
  child: Contract[] | null
  firm_b: Id
  firm_b_name: string
  firm_build: Id
  firm_build_name: string
  SigedTime: string
  bid_money: Numeric
  bid_status: Numeric
  pledge_money: Numeric
  pledge_status: Numeric
  settlement: Settlement[] | null
  groundassign: { username: string; Phone?: string | null }[] | null
  business: { UserID?: Id; username: string; Phone?: string | null } | null
  agent: { job: string; name: string; phone?: string | null }[] | null
}

export const readCapital = async (proid: Id) => recordOf(await api.projectsettlementcontractone<Partial<Capital>>({ proid }))

/** As the bonds are numbered. */
export const bondsOf = ({ bid_money, bid_status, pledge_money, pledge_status }: Partial<Capital>) => [
  { name: '投标保证金', money: bid_money, isReturned: isSet(bid_status) },
  { name: '履约保证金', money: pledge_money, isReturned: isSet(pledge_status) },
]

export const saveContractName = (proid: Id, name: string) => api.projectsettlementsavename({ proid, name })
export const saveBond = (proid: Id, type: number, money: string) => api.projectsettlementsavemoney({ proid, type, money })
export const returnBond = (proid: Id, type: number, isReturned: boolean) =>
  api.projectsettlementsavestatus({ proid, type, status: Number(isReturned) })
export const deleteSettlement = ({ id }: { id?: Id }) => api.projectsettlementdelsettlement({ id })

/** Nobody who looks over a shoulder reads the total, not even how its figures are divided. */
export const masked = (total: Numeric | undefined) => (toNumber(total) ? String(total).replace(/\d/g, '•').replace('.', '•') : '')

/** 0 says nothing where sums are expected. */
export const sumText = (amount: Numeric | undefined) => (toNumber(amount) ? formatMoney(amount) : '-')
export const amountText = (amount: Numeric | undefined) => `￥ ${toNumber(amount) ? formatMoney(amount) : '0.00'}`

/** Whom one calls about the money. */
export const contactsOf = ({ groundassign, business, agent }: Partial<Capital>) => [
  {
    title: '分包联系人',
    people: [
      ...(groundassign ?? []).map(({ username, Phone }) => ({ job: '项目负责人', role: '项目负责人', name: username, phone: Phone })),
      ...(business?.UserID ? [{ job: '商务负责人', role: '商务负责人', name: business.username, phone: business.Phone }] : []),
    ],
  },
  { title: '总包联系人', people: (agent ?? []).map(contact => ({ ...contact, role: '总包联系人' })) },
].filter(({ people }) => people.length)
