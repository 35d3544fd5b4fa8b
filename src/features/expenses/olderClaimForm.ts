import { listOf, recordOf, type Id, type Named } from '@/common/answers'
import { api } from '@/common/api'
import { peopleFields, type FirstGenFlowNode } from '@/features/approvalFlow/olderFlow'
import { contentOf, contentToSend, named, type ClaimContent } from './claimForm'
import type { Claim } from './expenses'

/** Of the older kind: the company's own flows don't know it. */
interface OlderClaimForm extends ClaimContent {
  id: Id
  project: Named
}

export async function readOlderToChange(id: Id): Promise<OlderClaimForm> {
  const claim = recordOf(await api.expenseone<Claim & { proid?: Id }>({ id }))
  return { ...contentOf(claim), id, project: named(claim.proid, claim.proname) }
}

export const listOpenProjects = async () =>
  listOf(await api.worklogproject<{ ID: Id; Name: string }[]>({ status: 1 })).map(({ ID, Name }) => ({ id: ID, name: Name }))

/** Who may approve a claim for a project. */
export const listApprovers = async (project_id: Id) => listOf(await api.v2ApprovalExpense<FirstGenFlowNode[]>({ project_id }))

export async function sendOlder(form: OlderClaimForm, needsExplanation: boolean, nodes: readonly FirstGenFlowNode[]) {
  const { id, project, loanId, borrower } = form
  return api.v2AppExpenseUpdate({
    id,
    project_id: project.id,
    department_userid: 0,
    is_require: Number(needsExplanation),
    ...await contentToSend(form),
    loan_expense_id: loanId,
    ...(borrower && { user_loan_company: borrower }),
    ...peopleFields(nodes),
  })
}
