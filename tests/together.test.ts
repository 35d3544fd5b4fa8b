import type { Locator, Page } from '@playwright/test'
import { nameOf } from '../server/features/account/people'
import { functionGroups } from '../server/features/organisation/functions'
import { grant } from '../server/features/organisation/rights'
import type { State } from '../server/state'
import { accounts, expect, test } from './app'
import { drawSignature } from './entry'
import { fillIn, pick, row, tap } from './forms'
import { choose } from './structure'

const { administrator, buyer, financier, foreman, manager, worker } = accounts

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

const noticeIn = (state: State) => state.requests.filter(({ kind, applicantId }) =>
  kind.name === '公告' && nameOf(state, applicantId) === foreman.name).at(-1)!
const personOf = (state: State, name: string) => state.persons.find(({ id, projectId }) => !projectId && nameOf(state, id) === name)!.id
const refusedClaim = ({ requests }: State) => requests.find(({ kind, isOlder, steps }) =>
  kind.name === '费用' && isOlder && steps[0]!.decision?.isAgreed !== true)!
const trade = (state: State, name: string) => state.labourWorkTypes.find(type => type.name === name)!.id
const nodesOf = ({ processes }: State, flow: number) => processes.find(({ type }) => type === flow)!.branches.flatMap(({ nodes }) => nodes)
const resignation = (state: State) => nodesOf(state, 7).find(({ name }) => name === '人事审批')!
const limitOf = (state: State) => nodesOf(state, 1).filter(({ condition }) => condition).at(-1)!.condition!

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
    meanwhile(state) {
      const { contacts, firms } = fileOf(state)
      contacts[1]!.phone = '13900000088'
      const firm = state.firms.find(({ id }) => id === firms.firm_supervision)!
      firms.firm_supervision = state.add(state.firms, { ...firm, id: 98765, name: '新监理' }).id
    },
    change: top => fillIn(top, { 请输入工程名称: '云栖苑二期' }),
    stored: state => [
      fileOf(state).contacts.find(({ jobId }) => jobId === 11)?.phone,
      fileOf(state).firms.firm_supervision,
      state.projects.some(({ name }) => name === '云栖苑二期'),
    ],
    holds: ['13900000088', 98765, true],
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
  department: {
    who: administrator,
    open: STRUCTURE,
    goOn: (top, page) => choose(page, top, '材料设备部', '重命名'),
    shows: '部门标识',
    meanwhile: state => { office(state).isDivision = true },
    change: top => fillIn(top, { 请输入节点名称: '物资部' }),
    stored: ({ nodes }) => nodes.find(({ name }) => name === '物资部')?.isDivision,
    holds: true,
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
  'contract amount': {
    who: administrator,
    open: ({ capitals: [capital] }) => `/pages/project/capital/newAddcontract?id=${capital!.id}&proname=x`,
    shows: '合同金额',
    meanwhile: ({ capitals: [capital] }) => { capital!.contracts[0]!.money = 1234.5 },
    async change(top) {
      await top.getByRole('button', { name: '再加一个合同' }).click()
      await row(top, '合同金额').last().getByRole('textbox').fill('777')
    },
    stored: ({ capitals: [capital] }) => [capital!.contracts[0]!.money, capital!.contracts.at(-1)!.money],
    holds: [1234.5, 777],
  },
  journal: {
    who: foreman,
    open: state => `/pages/journal/index/index?id=${state.journals.at(-1)!.id}`,
    // Once an hour it asks whether that still holds.
    goOn: top => top.getByRole('option', { name: 'A地块1#楼' }).click(),
    shows: '工作内容',
    meanwhile: state => {
      const journal = state.journals.at(-1)!
      journal.texts.talk_content = '另一台设备上改的'
      journal.day.max = '19'
      journal.files.pre_shift_pic!.shift()
    },
    change: top => fillIn(top, { 请输入工作内容: '三层顶板' }),
    submit: '提交',
    stored: ({ journals }) => [journals.at(-1)!.texts, journals.at(-1)!.day.max, journals.at(-1)!.files.pre_shift_pic!.length],
    holds: [expect.objectContaining({ Content: '三层顶板', talk_content: '另一台设备上改的' }), '19', 1],
  },
  report: {
    who: foreman,
    open: state => `/pages/report/index/index?id=${state.workReports.at(-1)!.id}`,
    shows: '完成情况',
    meanwhile({ workReports }) {
      const report = workReports.at(-1)!
      report.texts.finish = '九成'
      Object.assign(report, { type: 2, cycle: '2026-11', part: 3 })
    },
    change: top => top.getByRole('textbox', { name: '报告内容' }).fill('三层墙柱'),
    submit: '提交',
    stored: ({ workReports }) => workReports.at(-1),
    holds: expect.objectContaining({ type: 2, cycle: '2026-11', part: 3, texts: { content: '三层墙柱', finish: '九成', question: '' } }),
  },
  notice: {
    who: foreman,
    open: state => `/pages/notice/add/add?id=${noticeIn(state).id}`,
    shows: '通知内容',
    meanwhile: state => { Object.assign(noticeIn(state).facts as object, { content: '<p>改过的内容</p>' }) },
    change: top => fillIn(top, { 请输入通知标题: '改过的标题' }),
    submit: '重新提交',
    stored: state => noticeIn(state).facts,
    holds: expect.objectContaining({ title: '改过的标题', content: '<p>改过的内容</p>' }),
  },
  office: {
    who: administrator,
    open: state => `/pages/officelocation/editLocation?id=${housing(state).id}`,
    shows: '打卡范围',
    meanwhile: state => { housing(state).signRange = 321 },
    change: top => row(top, '项目编号').getByRole('textbox').fill('YQ-7'),
    stored: state => [housing(state).signRange, JSON.stringify([housing(state), fileOf(state)]).includes('YQ-7')],
    holds: [321, true],
  },
  'people of a step': {
    who: administrator,
    open: STRUCTURE,
    async goOn(top) {
      await top.getByRole('button', { name: '审批流程设置' }).click()
      await top.getByText('离职', { exact: true }).click()
      await top.locator('.card').getByText(/人事审批/).click()
    },
    shows: '指定成员',
    meanwhile: state => resignation(state).approvers!.ids.push(personOf(state, financier.name)),
    change: top => top.getByRole('button', { name: `移除${administrator.name}` }).click(),
    stored: state => resignation(state).approvers!.ids.length,
    holds: 2,
  },
  'condition of a flow': {
    who: administrator,
    open: STRUCTURE,
    async goOn(top) {
      await top.getByRole('button', { name: '审批流程设置' }).click()
      await top.getByText('请假', { exact: true }).click()
      await top.locator('.card').getByText('请假天数大于3天').click()
    },
    shows: '条件',
    meanwhile: state => { Object.assign(limitOf(state), { values: [5] }) },
    change: top => pick(top, '条件', '大于等于'),
    stored: state => limitOf(state),
    holds: { symbol: '>=', values: [5] },
  },
  'older claim': {
    who: worker,
    open: state => `/pages/cost/costEdit?id=${refusedClaim(state).id}`,
    shows: '出租车',
    meanwhile: state => { Object.assign(refusedClaim(state).facts as object, { remark: '另一台手机上改的' }) },
    async change(top, page) {
      await top.getByText('出租车').click()
      await fillIn(top, { 请输入单价: '40.05' })
      await tap(top, '确定')
      await tap(top, '*点击手写签名')
      await drawSignature(page, top)
      await expect(top.getByAltText('手写签名')).toBeVisible()
      await tap(top, '选择审批人')
      await top.getByText(foreman.name).click()
      await tap(top, '确定')
    },
    submit: '提交',
    stored: state => refusedClaim(state).facts,
    holds: expect.objectContaining({ remark: '另一台手机上改的', items: [expect.objectContaining({ total: '80.10' })] }),
  },
  'day of work': {
    who: manager,
    open(state) {
      const shift = state.signIns.find(({ leaderPersonId, end }) => leaderPersonId && !end)!
      const today = state.now().format('YYYY-MM-DD')
      shift.startedAt = `${today} 05:00:00`
      shift.end = { at: `${today} 08:00:00`, from: shift.startedFrom, isTransfer: false, isOutOfRange: false }
      state.signIns = [shift]
      return '/pages/user/teamSign/attendance'
    },
    goOn: top => tap(top, '校正工时'),
    shows: '次日签退',
    meanwhile: ({ signIns: [shift] }) => { shift!.startedAt = shift!.startedAt.replace('05:00', '06:00') },
    async change(top) {
      await row(top, '签退时间').getByRole('button').click()
      await top.locator('.van-picker-column').first().getByText('09').click()
      await top.getByText('确认', { exact: true }).click()
    },
    submit: '保存',
    stored: ({ signIns: [shift] }) => [shift!.startedAt, shift!.end!.at].map(time => time.slice(11)),
    holds: ['06:00:00', '09:00:00'],
  },
  'paper in a plan': {
    who: manager,
    open(state) {
      const { id: paperId } = state.examPapers[0]!
      state.add(state.examPlans, { projectId: housing(state).id, paperId, workTypeIds: [trade(state, '木工')], forcedNodeId: 0 })
      return '/pages/user/entrymanage/entrySafetyManagement'
    },
    goOn: top => tap(top, '设置工种'),
    shows: '适用工种',
    meanwhile: state => { state.examPlans[0]!.workTypeIds = [trade(state, '钢筋工')] },
    change: top => tap(top, '混凝土工'),
    stored: state => state.examPlans[0]!.workTypeIds.map(id => state.labourWorkTypes.find(type => type.id === id)!.name).sort(),
    holds: ['混凝土工', '钢筋工'].sort(),
  },
  'way of an entry': {
    who: manager,
    open: '/pages/user/quickentry/quickEntry',
    goOn: top => top.locator('.van-cell', { hasText: '直属上级-' }).click(),
    shows: '添加审批节点',
    meanwhile: ({ labourTemplates: [template] }) => {
      template!.approvers.splice(1, 0, { ...template!.approvers[1]!, key: 'safety', name: '安全员', sign_placeholder: '' })
    },
    change: top => top.getByText('添加审批节点').click(),
    submit: '保存',
    stored: ({ labourTemplates: [template] }) => template!.approvers.map(({ name }) => name),
    holds: ['直属上级', '安全员', '队长', '法人', '审批节点4'],
  },
  'template with its trades': {
    who: manager,
    open: '/pages/user/quickentry/quickEntry',
    shows: '钢筋工、木工、混凝土工',
    meanwhile: ({ labourTemplates: [template] }) => template!.workTypes.pop(),
    async change(top) {
      await row(top, '工种').first().click()
      await top.getByRole('option', { name: '普工' }).click()
    },
    stored: ({ labourTemplates: [template] }) => template!.workTypes.map(({ name }) => name),
    holds: ['钢筋工', '木工', '普工'],
  },
  'client in contracts': {
    who: manager,
    open: '/pages/user/quickentry/quickEntry',
    async goOn(top) {
      await row(top, '用工模版').click()
      await top.getByText('使用平台通用模版').click()
      await top.getByText('上海澄垣建设工程有限公司').first().click()
      await top.getByRole('button', { name: /^编辑/ }).click()
    },
    shows: '编辑甲方资料',
    meanwhile: ({ labourClients: [client] }) => { client!.legal_person = '许文静' },
    change: top => fillIn(top, { 请输入联系电话: '021-1' }),
    stored: ({ labourClients: [client] }) => [client!.legal_person, client!.phone],
    holds: ['许文静', '021-1'],
  },
  'building\'s parts': {
    who: administrator,
    open: ({ buildingNodes: [building] }) => `/pages/building/building2?id=${building!.projectId}&building_id=${building!.id}`,
    shows: '分项3',
    meanwhile(state) {
      const rows = [[725, 734, 735, 736], [726, 736]].map(([item, ...processes]) =>
        ({ part_id: 702, part_two_id: 713, part_third_id: item!, part_tag_id: processes }))
      state.filings = [{ id: state.buildingNodes[0]!.id, specificationId: 1, rows }]
    },
    async change(top) {
      await row(top, '施工流程').nth(1).click()
      await top.getByRole('option', { name: '钢筋加工' }).click()
      await top.getByRole('dialog').getByRole('button', { name: '确定' }).click()
      await expect(top.getByRole('dialog')).toBeHidden()
    },
    stored: ({ filings: [filing] }) => filing!.rows.map(({ part_tag_id }) => part_tag_id),
    holds: [[735, 736], [736]],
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
    // A dialog comes after the page that it covers.
    await top.getByRole('button', { name: submit, exact: true }).last().click()
    await expect.poll(() => stored(server.state)).toEqual(holds)
  })
}

test('whoever has chosen another position than a colleague reads both before one of them holds', async ({ page, server, signIn, top }) => {
  const { seats } = server.state
  const seat = seats.find(({ personId, nodeId }) => nameOf(server.state, personId) === worker.name
    && server.state.nodes.some(({ id, projectId }) => id === nodeId && !projectId))!
  await signIn(administrator, STRUCTURE)
  await choose(page, top, worker.name, '编辑成员')
  await top.getByRole('button', { name: '预算员' }).click()
  Object.assign(seat, { position: '资料员', superiorId: personOf(server.state, financier.name) })
  await tap(top, '确定')
  await expect(page.getByText('职位：预算员')).toBeVisible()
  await expect(page.getByText('职位：资料员')).toBeVisible()
  await page.getByText('采用对方的修改').click()
  await expect(page.getByText('操作成功')).toBeVisible()
  expect(seat).toMatchObject({ position: '资料员', superiorId: personOf(server.state, financier.name) })
})
