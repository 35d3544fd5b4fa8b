import { isSet, listIn, listOf, recordOf, settingsOf, type Id, type Named, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { shared } from '@/common/timing'
import { ownPost } from '@/features/account/userRecord'
import type { FormItem } from './items'

/** What the money was spent for, or what proves it. */
export interface Kind {
  ID: Id
  Name: string
  /** 1: it may pay off a loan. */
  is_show_loan?: Numeric
  /** 1: it names whose money was borrowed. */
  is_show_loan_company?: Numeric
  /** What the explanation is called. */
  placeholder?: string | null
  /** 0: it needs none. */
  is_require?: Numeric | null
}

export interface KindGroup {
  Name: string
  child?: Kind[] | null
}

interface OptionsAnswer {
  type?: KindGroup[] | null
  invoice?: Named[] | null
  unit?: string[] | null
}

/** What both forms offer. */
export async function readOptions() {
  const { type, invoice, unit } = recordOf(await api.getCostType<OptionsAnswer>())
  return {
    categories: listIn(type),
    vouchers: [{ Name: '凭证类型', child: (invoice ?? []).map(({ id, name }) => ({ ID: id, Name: name })) }],
    units: listIn(unit),
  }
}
export type ClaimOptions = Awaited<ReturnType<typeof readOptions>>

const kindWith = (group: KindGroup, id: Id) => group.child?.find(({ ID }) => String(ID) === String(id))

/** As records name it: with its group. */
export function findKind(groups: readonly KindGroup[], id: Id): Named | undefined {
  const group = groups.find(group => kindWith(group, id))
  const kind = group && kindWith(group, id)
  return kind && { id: kind.ID, name: `${group.Name}-${kind.Name}` }
}

/** What a claim of a category has to say. */
export function demandsOf(categories: readonly KindGroup[], id: Id) {
  const category = categories.flatMap(group => kindWith(group, id) ?? [])[0]
  return {
    takesLoans: isSet(category?.is_show_loan),
    needsBorrower: isSet(category?.is_show_loan_company),
    explanation: category?.placeholder || '费用说明',
    needsExplanation: isSet(category?.is_require ?? 1),
  }
}

/** Money that the user has borrowed before. */
export interface Loan {
  id: Id
  time: string
  /** 1: a claim for it has been made. */
  is_applied?: Numeric
  detail?: FormItem[] | null
}

const readLoans = shared(async () =>
  settingsOf(await api.v2AppExpenseUserLoanAndCompany<{ user_loan?: Loan[] | null; user_company?: string[] | null }>()))
export const listLoans = async () => (await readLoans()).user_loan ?? []

/** The units for which the user borrows; the server knows them by their place. */
export const listBorrowers = async () => ((await readLoans()).user_company ?? []).map((name, key) => ({ name, key }))
export type Borrower = Awaited<ReturnType<typeof listBorrowers>>[number]
export const addBorrower = (name: string) => api.v2AppExpenseSaveUserLoanCompany({ user_loan_company: name })
export const renameBorrower = ({ key }: Borrower, name: string) => api.v2AppExpenseUpUserLoanCompany({ user_loan_company: name, key })
export const deleteBorrower = ({ name }: Borrower) => api.v2AppExpenseDelUserLoanCompany({ user_loan_company: name })

interface BillingEntities {
  list?: Named[] | null
  /** 1: the user looks after them. */
  is_personnel_manage?: Numeric
}

const identity = () => ({ identities_id: ownPost().identities_id })

/** The companies in whose name bills are made out. */
export async function readBillingEntities() {
  const { list, is_personnel_manage } = settingsOf(await api.billingEntityList<BillingEntities>(identity()))
  return { list: list ?? [], mayChange: isSet(is_personnel_manage) }
}
export const addBillingEntity = async (name: string) => settingsOf(await api.billingEntityAdd<Named>({ ...identity(), name }))
export const deleteBillingEntity = (id: Id) => api.billingEntityDel({ ...identity(), id })

/** The projects that can bear a cost. */
export const listProjects = async () => listOf(await api.projectProject<Named[]>({ id: identity().identities_id }))
