import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME } from '../../state'
import { seenSettlement } from './capitals'

declare module '../../state' {
  interface State {
    invoices: Invoice[]
    payments: Payment[]
  }
}

interface Entry {
  id: number
  settlementId: number
  /** Whoever has entered it. */
  userId: number
  money: number
  time: string
  remark: string
}

interface Invoice extends Entry {
  code: string
  fileId: number
}

interface Payment extends Entry {
  type: string
  dueOn: string
  enteredAt: string
}

const payers = [1, 12, 31, 110]

/** Entries are changed by whoever has made them, and by the super administrator. */
function editedEntry<Row extends Entry>(call: MemberCall, entries: Row[]) {
  const entry = one(entries, call.params.number('id'))
  seenSettlement(call, entry.settlementId)
  if (entry.userId !== call.user.id && call.person.role !== 1) throw new Refusal('只能修改自己录入的记录')
  return entry
}

function readEntry({ params }: MemberCall) {
  const money = params.number('money')
  if (!(money > 0)) throw new Refusal('请填写正确的金额')
  return { money, time: params.text('time'), remark: params.text('remark', '') }
}

const readInvoice = (call: MemberCall) => ({
  ...readEntry(call),
  code: call.params.text('code', ''),
  fileId: call.params.has('xfileid') ? one(call.state.files, call.params.number('xfileid')).id : 0,
})
const readPayment = (call: MemberCall) =>
  ({ ...readEntry(call), type: call.params.text('payment_type'), dueOn: call.params.text('expire_time') })

export const ledgers: Feature = {
  tables: ['invoices', 'payments'],

  seed(state, { administrator, financier }) {
    const day = state.ago(20).slice(0, 10)
    for (const { id: settlementId, money } of state.settlements) {
      const entry = { settlementId, userId: one(state.identities, financier.identityId).userId, time: day }
      state.add<Invoice>(state.invoices, { ...entry, money, remark: '', code: `0331${settlementId}`, fileId: 0 })
      state.add<Payment>(state.payments, {
        ...entry, userId: administrator.id, money: Math.round(money * 0.6), remark: '首笔', type: '进度款', dueOn: day, enteredAt: state.ago(20),
      })
    }
  },

  operations: [
    get('projectsettlement/invoicelist', call => {
      const { state } = call
      const settlement = seenSettlement(call, call.params.number('sid'))
      return state.invoices.filter(({ settlementId }) => settlementId === settlement.id).reverse().map(invoice => ({
        id: invoice.id,
        code: invoice.code,
        time: `${invoice.time} 00:00:00`,
        money: invoice.money,
        remark: invoice.remark,
        userid: invoice.userId,
        username: one(state.users, invoice.userId).name,
        xfileid: invoice.fileId || '',
        save_url: invoice.fileId ? one(state.files, invoice.fileId).url : '',
        content: '{}',
      }))
    }),
    post('projectsettlement/addinvoice', call => {
      const { id: settlementId } = seenSettlement(call, call.params.number('sid'))
      call.state.add<Invoice>(call.state.invoices, { settlementId, userId: call.user.id, ...readInvoice(call) })
    }),
    post('projectsettlement/modifyinvoice', call => { Object.assign(editedEntry(call, call.state.invoices), readInvoice(call)) }),
    post('projectsettlement/delinvoice', call => {
      const gone = editedEntry(call, call.state.invoices)
      call.state.invoices = call.state.invoices.filter(invoice => invoice !== gone)
    }),
    get('projectsettlement/getinvoiceimg', ({ state, params }) => {
      one(state.files, params.number('id'))
      return { date: state.ago(3).slice(0, 10), data: { 发票号码: '03315582', 发票金额: '1280.50' } }
    }),

    post('v2/projectsettlement/receivableList', call => {
      const { state } = call
      const settlement = seenSettlement(call, call.params.number('sid'))
      return {
        items: state.payments.filter(({ settlementId }) => settlementId === settlement.id).reverse().map(payment => ({
          id: payment.id,
          addtime: payment.enteredAt,
          userid: payment.userId,
          username: one(state.users, payment.userId).name,
          money: payment.money,
          remark: payment.remark,
          payment_type: payment.type,
          time: payment.time,
          expire_time: payment.dueOn,
        })),
        payment_type: [...new Set(['进度款', '结算款', '质保金', ...state.payments.map(({ type }) => type)])],
      }
    }),
    post('v2/projectsettlement/addReceivable', call => {
      if (!payers.includes(call.person.role)) throw new Refusal('您没有新增回款的权限')
      const { state, user, params } = call
      const { id: settlementId } = seenSettlement(call, params.number('id'))
      state.add<Payment>(state.payments, { settlementId, userId: user.id, ...readPayment(call), enteredAt: state.now().format(TIME) })
    }),
    post('v2/projectsettlement/saveReceivable', call => { Object.assign(editedEntry(call, call.state.payments), readPayment(call)) }),
    post('projectsettlement/delreceivable', call => {
      const gone = editedEntry(call, call.state.payments)
      call.state.payments = call.state.payments.filter(payment => payment !== gone)
    }),
  ],
}
