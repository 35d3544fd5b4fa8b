import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one } from '../../state'
import { fileUrls, keepSample } from '../account/files'
import { nameOf, type Person } from '../account/people'
import { decide, namedRequest, showRequest, withdraw } from '../approvalFlow/decisions'
import { chosenSteps } from '../approvalFlow/flowForms'
import { isForFinance, moveOn, requestsOf, Status, statusOf, type Request, type Step } from '../approvalFlow/requests'
import { candidatesFor, decideBatch, decideOne, detailOf, groupsOf, isInTurn } from '../approvalFlow/olderDecisions'
import { decideDeviceCost, deviceCost } from '../devices/deviceCosts'
import { workplaceOf } from '../signIn/signInPlaces'
import { categories, categoryText, vouchers, voucherText } from './kinds'

/** Money that somebody has spent for the company or a project. */
interface Expense {
  categoryId: number
  voucherId: number
  items: Item[]
  remark: string
  fileIds: number[]
  signatureId: number
  billingEntity: Named
  /** The project that bears the costs. */
  project?: Named
  /** Of money that was borrowed. */
  borrower?: string
  /** The loan that it pays off. */
  loanId?: number
  /** The applicant has the money. */
  isReceived?: boolean
}

interface Named {
  id: number
  name: string
}

/** Forms send all of it as texts. */
interface Item {
  time: string
  name: string
  unit: string
  num: string
  price: string
  total: string
}

export type Claim = Request<Expense>

export const centsOf = ({ items }: Expense) => items.reduce((cents, { total }) => cents + Math.round(Number(total) * 100), 0)
export const nameOfKind = ({ facts }: Claim) => categoryText(one(categories, facts.categoryId))

function readExpense({ state, params }: MemberCall): Expense {
  const items = params.list<Item>('detailed')
  if (!items.length) throw new Refusal('请添加费用明细')
  const category = one(categories, params.number('type'))
  const borrower = params.text('user_loan_company', '')
  if (category.needsBorrower && !borrower) throw new Refusal('请选择借款单位')
  return {
    categoryId: category.id,
    voucherId: one(vouchers, params.number('invoice_id')).id,
    items,
    remark: params.text('remark', ''),
    fileIds: params.numbers('xfileids', []).map(id => one(state.files, id).id),
    signatureId: one(state.files, params.number('signature_xfileid')).id,
    billingEntity: { id: params.number('billing_entity_id', 0), name: params.text('billing_entity_name', '') },
    project: { id: params.number('reimburse_project_id', 0), name: params.text('reimburse_project_name', '') },
    borrower,
    loanId: params.number('loan_expense_id', 0),
  }
}

export const expense = requestsOf<Expense>({
  name: '费用',
  count: 'approval_count',
  financeCount: 'accountant_count',
  messages: { forApprover: 26, forApplicant: 29 },
  olderEnd: '财务',
  outlivesLeaving: true,
  steps: (call, applicant) => chosenSteps(call, applicant, 9, centsOf(readExpense(call)) / 100),
  read: readExpense,
  show: ({ id, facts, askedAt, applicantId }, state) => ({
    id,
    addtime: askedAt,
    proname: workplaceOf(state, one(state.persons, applicantId)).name,
    type: facts.categoryId,
    typename: categoryText(one(categories, facts.categoryId)),
    invoice_id: facts.voucherId,
    invoice_name: voucherText(one(vouchers, facts.voucherId)),
    billing_entity_id: facts.billingEntity.id,
    billing_entity_name: facts.billingEntity.name,
    reimburse_project_id: facts.project?.id ?? 0,
    reimburse_project_name: facts.project?.name ?? '',
    user_loan_company: facts.borrower ?? '',
    loan_expense_id: facts.loanId || '',
    total: (centsOf(facts) / 100).toFixed(2),
    detail: facts.items,
    remark: facts.remark,
  }),
})

export const expenses: Feature = {
  seed(state, { workerOnSite, guestOnSite, foremanOnSite, managerOnSite }) {
    const fileIds = [keepSample(state, 'receipt.svg').id]
    const signatureId = keepSample(state, 'signature.svg').id
    const spent = (categoryId: number, remark: string, ...bought: [name: string, unit: string, num: number, price: number][]): Expense => ({
      categoryId,
      voucherId: 321,
      items: bought.map(([name, unit, num, price]) => ({
        time: state.ago(32).slice(0, 10), name, unit, num: String(num), price: String(price), total: (num * price).toFixed(2),
      })),
      remark,
      fileIds,
      signatureId,
      billingEntity: state.billingEntities[0]!,
    })
    const step = (approver: { id: number }, name: string, isAgreed?: boolean): Step => ({
      name,
      approverId: approver.id,
      copyIds: [],
      ...(isAgreed !== undefined && { decision: { isAgreed, reason: isAgreed ? '同意' : '请补发票', at: state.ago(1) } }),
    })

    type Way = Pick<Parameters<typeof expense.keep>[1], 'flowId' | 'isOlder' | 'isWithdrawn'>
    const keep = (way: Way, days: number, { id: applicantId }: Person, steps: Step[], facts: Expense) =>
      expense.keep(state, { ...way, applicantId, askedAt: state.ago(days), steps }, facts)

    const older = { flowId: 0, isOlder: true }
    keep(older, 31, workerOnSite, [step(managerOnSite, '', false)], spent(303, '加班打车', ['出租车', '次', 2, 46.5]))
    keep(older, 30, guestOnSite, [step(foremanOnSite, '', true), step(managerOnSite, '财务', true)],
      spent(301, '资料打印', ['A4纸', '包', 5, 22]))
    keep(older, 4, workerOnSite, [step(foremanOnSite, '', true), step(managerOnSite, '财务')],
      { ...spent(304, '材料款周转', ['备用金', '笔', 1, 2000]), borrower: '云栖苑项目部' })
    keep(older, 3, guestOnSite, [step(managerOnSite, '')],
      spent(302, '木工班急用', ['圆钉', '盒', 12, 8.5], ['自攻螺丝', '盒', 6, 15]))

    const flow = { flowId: state.processes.find(({ type }) => type === 9)!.published[0]!.id }
    const byLeader = (isAgreed?: boolean) => [step(managerOnSite, '直属领导', isAgreed)]
    keep({ ...flow, isWithdrawn: true }, 9, workerOnSite, byLeader(), spent(301, '重复提交', ['签字笔', '盒', 1, 18]))
    keep(flow, 8, workerOnSite, byLeader(false), spent(303, '去仓库取料', ['地铁', '次', 2, 6]))
    keep(flow, 7, guestOnSite, byLeader(true), spent(302, '模板补料', ['木方', '根', 40, 11.5]))
    keep(flow, 6, workerOnSite, byLeader(true), { ...spent(304, '零星采购周转', ['零星采购备用金', '笔', 1, 800]), borrower: '钢筋班' })
    keep(flow, 2, guestOnSite, byLeader(), spent(301, '班组用品', ['记号笔', '支', 10, 3.2]))
    keep(flow, 1, workerOnSite, byLeader(), spent(302, '钢筋班劳保和扎丝', ['扎丝', '卷', 20, 12.8], ['棉纱手套', '双', 50, 1.1]))
  },

  operations: [
    post('v5/expense/add', expense.ask),
    get('expense/expenselist', call => expense.listOwn(call, claim => nameOfKind(claim).includes(call.params.text('search', '')))),
    post('v5/expense/revoke', withdraw),
    get('expense/departmentmanager', call => listToDecide(call, step => !isForFinance(step))),
    get('expense/financemanager', call => listToDecide(call, isForFinance)),

    post('v5/expense/info', call => {
      const { state, origin } = call
      const shown = showRequest(call)
      const { facts, applicantId } = expense.seen(call, namedRequest(call).id)
      const addresses = (ids: number[]) => fileUrls(state, ids).map(url => origin + url)
      return {
        ...shown,
        applicant_name: nameOf(state, applicantId),
        file: addresses(facts.fileIds).map((url, index) => ({ xfileid: facts.fileIds[index], url, thumb_url: url })),
        signature_xfileid: facts.signatureId,
        signature_thumb_url: addresses([facts.signatureId])[0],
      }
    }),
    post('v5/expense/status', call => {
      mustBeSigned(call)
      decide(call)
    }),

    post('v3/app/expense/batchApprovalUser', call => groupsOf(call, expense)),
    post('v3/app/expense/batch', call => {
      mustBeSigned(call, 'type')
      decideBatch(call, expense, call.params.number('type') === 1, call.params.text('reason', ''))
    }),
    post('v3/app/expense/approvalInfo', showOlder),
    post('v2/app/expense/approvalInfo', showOlder),
    post('v3/app/expense/modifyExamine', decideOlder),
    post('v2/app/expense/departmentManagerCheck', decideOlder),
    post('v2/app/expense/financeManagerCheck', decideOlder),
    post('v2/app/expense/saveCheck', decideOlder),

    get('expense/one', call => ({ ...showOlder(call), proid: call.person.projectId })),
    post('v2/app/approval/expense', ({ state, person }) => {
      const approval = candidatesFor(state, person)
      return [
        { title: '申请人', type: 1, name: nameOf(state, person.id) },
        { title: '审批人', type: 2, input_name: 'approval_user', is_required: 1, users: [], approval },
        { title: '抄送人', type: 3, input_name: 'copy_user', is_required: 0, users: [], approval },
      ]
    }),
    post('v2/app/expense/update', call => {
      const { state, person, params } = call
      const claim = one(expense.all(state).filter(({ isOlder }) => isOlder), params.number('id'))
      if (claim.applicantId !== person.id || statusOf(claim) === Status.agreed) throw new Refusal('该申请不能修改')
      const idsIn = (name: string) => params.list<{ id: number }>(name, []).map(({ id }) => one(state.persons, Number(id)).id)
      const [approverId] = idsIn('approval_user')
      if (!approverId) throw new Refusal('请选择审批人')
      Object.assign(claim, { facts: readExpense(call), steps: [{ name: '', approverId, copyIds: idsIn('copy_user') }] })
      moveOn(state, claim)
    }),
  ],
}

/** Claims and what devices have cost, as far as they concern one office. */
function listToDecide(call: MemberCall, concerns: (step: Step) => boolean) {
  const tab = call.params.number('status')
  const rows = (kind: Pick<typeof expense, 'tabToDecide'>) =>
    kind.tabToDecide(call, tab, concerns).map(row => ({ ...row, is_examine: tab ? 0 : 1, s_status: 0 }))
  return { expense: rows(expense), device: rows(deviceCost) }
}

function mustBeSigned({ params }: MemberCall, decision = 'status') {
  if (params.number(decision) === 1 && !params.has('xfileid')) throw new Refusal('请先签名')
}

function decideOlder(call: MemberCall) {
  mustBeSigned(call)
  if (call.params.number('type')) return decideDeviceCost(call)
  decideOne(call, expense, call.params.number('status') === 1, call.params.text('remark', ''))
}

function showOlder(call: MemberCall) {
  return showClaim(call, expense.seen(call, call.params.number('id')))
}

export const showClaim = (call: MemberCall, claim: Claim) => ({
  ...detailOf(call, claim),
  file: fileUrls(call.state, claim.facts.fileIds).map((save_url, index) => ({ id: claim.facts.fileIds[index], save_url })),
  is_show_submit: isInTurn(call, claim) ? 1 : 0,
})
