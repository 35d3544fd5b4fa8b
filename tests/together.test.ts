import type { Locator, Page } from '@playwright/test'
import { functionGroups } from '../server/features/organisation/functions'
import { grant } from '../server/features/organisation/rights'
import type { State } from '../server/state'
import { accounts, expect, test } from './app'
import { fillIn, row, tap } from './forms'
import { choose } from './structure'

const { administrator, buyer, manager, worker } = accounts

interface Trial {
  who: typeof accounts[keyof typeof accounts]
  open: string | ((state: State) => string)
  /** From there to the form. */
  goOn?: (top: Locator, page: Page) => Promise<unknown>
  /** Of the form, once it has loaded. */
  shows: string
  /** Done by somebody else while the form is open. */
  meanwhile: (state: State) => unknown
  change: (top: Locator, page: Page) => Promise<unknown>
  submit?: string
  stored: (state: State) => unknown
  holds: unknown
}

const STRUCTURE = '/pages/person/structurev2/structure'
const housing = (state: State) => state.projects.find(({ name }) => name.startsWith('云栖苑'))!
const fileOf = (state: State) => state.projectFiles.find(({ id }) => id === housing(state).id)!
const userOf = (state: State, phone: string) => state.users.find(user => user.phone === phone)!

const office = ({ nodes }: State) => nodes.find(({ name }) => name === '材料设备部')!
const [first, second, third] = Object.values(functionGroups).flat().filter(({ childs }) => !childs.length)
const rightsOf = (state: State) => state.grants.find(({ nodeId }) => nodeId === office(state).id)!.functionIds

const trials: Record<string, Trial> = {
  invoice: {
    who: administrator,
    open: ({ invoices: [invoice] }) => `/pages/project/capital/addInvoice?id=${invoice!.settlementId}&invoice=${invoice!.id}`,
    shows: '发票金额',
    meanwhile: ({ invoices }) => { invoices[0]!.money = 1234.5 },
    change: top => fillIn(top, { 请输入备注: '已寄出' }),
    stored: ({ invoices: [invoice] }) => [invoice!.money, invoice!.remark],
    holds: [1234.5, '已寄出'],
  },
  payment: {
    who: administrator,
    open: ({ payments: [payment] }) => `/pages/project/capital/addReceivable?id=${payment!.settlementId}&payment=${payment!.id}`,
    shows: '回款金额',
    meanwhile: ({ payments }) => { payments[0]!.money = 1234.5 },
    change: top => fillIn(top, { 请输入备注: '已到账' }),
    stored: ({ payments: [payment] }) => [payment!.money, payment!.remark],
    holds: [1234.5, '已到账'],
  },
  supplier: {
    who: buyer,
    open: ({ suppliers: [supplier] }) => `/pages/supplier/register/register?id=${supplier!.id}`,
    shows: '供应商名称',
    meanwhile: ({ suppliers }) => { suppliers[0]!.phone = '13900000099' },
    change: top => fillIn(top, { 请输入联系人: '顾建国' }),
    stored: ({ suppliers: [supplier] }) => [supplier!.phone, supplier!.contact],
    holds: ['13900000099', '顾建国'],
  },
  'contract on paper': {
    who: manager,
    open: ({ archivedContracts: [contract] }) => `/pages/contract/contractAdd?id=${contract!.id}`,
    shows: '签约人',
    meanwhile: ({ archivedContracts }) => { archivedContracts[0]!.code = 'HT-9' },
    change: top => fillIn(top, { 请输入签约人: '许文静（续）' }),
    stored: ({ archivedContracts: [contract] }) => [contract!.code, contract!.owner],
    holds: ['HT-9', '许文静（续）'],
  },
  'business record': {
    who: manager,
    open: ({ communications: [communication] }) => `/pages/commercial/commercialEdit?id=${communication!.id}`,
    shows: '详细做法',
    meanwhile: ({ communications: [communication] }) => {
      communication!.entries.push({ ...communication!.entries[0]!, id: 987654, content: '对方补充' })
    },
    change: top => top.getByPlaceholder('请输入详细做法').first().fill('已改'),
    submit: '保存',
    stored: ({ communications: [communication] }) => [communication!.entries[0]!.content, communication!.entries.at(-1)!.content],
    holds: ['已改', '对方补充'],
  },
  project: {
    who: administrator,
    open: state => `/pages/project/add/addAndEdit?id=${housing(state).id}`,
    shows: '所属单位',
    meanwhile: state => { Object.assign(fileOf(state).contacts[1]!, { phone: '13900000088' }) },
    change: top => fillIn(top, { 请输入工程名称: '云栖苑二期' }),
    stored: state => [fileOf(state).contacts.find(({ jobId }) => jobId === 11)?.phone, state.projects.some(({ name }) => name === '云栖苑二期')],
    holds: ['13900000088', true],
  },
  'older project': {
    who: administrator,
    open: state => `/pages/project/edit/edit?id=${housing(state).id}`,
    shows: '占地半径',
    meanwhile: state => { Object.assign(fileOf(state), { businessLeaderId: userOf(state, manager.phone).id, endsOn: '2027-05-01' }) },
    change: top => fillIn(top, { 请输入工程名称: '二期总承包' }),
    stored: state => [fileOf(state).worksName, fileOf(state).endsOn.slice(0, 10)],
    holds: ['二期总承包', '2027-05-01'],
  },
  'leaders of a project': {
    who: administrator,
    open: state => `/pages/project/selectGeneral?proid=${housing(state).id}`,
    shows: '电话',
    meanwhile: state => fileOf(state).contacts.push({ jobId: 21, name: '新人', phone: '13900000077' }),
    change: top => row(top, '电话').first().getByRole('textbox').fill('13900000066'),
    stored: state => fileOf(state).contacts.filter(({ jobId }) => jobId === 21).map(({ phone }) => phone).sort(),
    holds: ['13900000066', '13900000077'],
  },
  member: {
    who: administrator,
    open: STRUCTURE,
    goOn: (top, page) => choose(page, top, worker.name, '编辑成员'),
    shows: '手机号',
    meanwhile: state => { userOf(state, worker.phone).name = '李小山' },
    change: top => top.getByRole('button', { name: '预算员' }).click(),
    stored: state => userOf(state, worker.phone).name,
    holds: '李小山',
  },
  'list of rights': {
    who: administrator,
    open(state) {
      grant(state, { nodeId: office(state).id }, [first!.ID])
      return STRUCTURE
    },
    goOn: (top, page) => choose(page, top, '材料设备部', '权限设置'),
    shows: '全选',
    meanwhile: state => grant(state, { nodeId: office(state).id }, [second!.ID]),
    change: top => top.getByRole('treeitem', { name: third!.Name, exact: true }).click(),
    stored: state => [first, second, third].map(entry => rightsOf(state).includes(entry!.ID)),
    holds: [false, true, true],
  },
  'working hours': {
    who: administrator,
    open: STRUCTURE,
    goOn: (top, page) => choose(page, top, '工程部', '考勤设置'),
    shows: '上班时间',
    meanwhile: state => { state.schemes[0]!.starttime = '07:15:00' },
    change: top => top.getByRole('button', { name: '六' }).click(),
    stored: state => [state.schemes.at(-1)!.starttime.slice(0, 5), state.schemes.at(-1)!.days.length],
    holds: ['07:15', 6],
  },
  place: {
    who: administrator,
    open: '/pages/coordinate/coordinateList',
    goOn: top => top.getByText('云栖苑').first().click(),
    shows: '打卡范围',
    meanwhile: state => { housing(state).signRange = 321 },
    change: async () => {},
    stored: state => housing(state).signRange,
    holds: 321,
  },
}

for (const [name, { who, open, goOn, meanwhile, change, submit = '确定', shows, stored, holds }] of Object.entries(trials)) {
  test(`whoever changes one thing of a ${name} leaves alone what a colleague has changed meanwhile`, async ({
    page, server, signIn, top,
  }) => {
    await signIn(who, typeof open === 'string' ? open : open(server.state))
    await goOn?.(top, page)
    await expect(top.getByText(shows).first()).toBeVisible()
    meanwhile(server.state)
    await change(top, page)
    await tap(top, submit)
    await expect.poll(() => stored(server.state)).toEqual(holds)
  })
}
