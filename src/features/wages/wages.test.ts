import { expect, it, test, vi } from 'vitest'
import { amountIn, decisionText, listReport, payoutText } from './bonuses'
import { adjustPay, beginPay, payFacts, payText } from './pay'
import { columnsOfRun, columnsOfSlips } from './payroll'

const sent = vi.hoisted((): object[] => [])
vi.mock('@/common/api', () => ({
  api: {
    salaryaddadjust: async (fields: object) => { sent.push(fields) },
    salaryadjustlist: async () => ({ data: [] }),
    awardpaytable: async () => ({ data: [{ Status: 2 }, { Status: '-1' }, { Status: 0, a_status: 1 }, { Status: 1, a_status: 2 }] }),
  },
}))

test.each([
  ['300', 300], ['8.888', 8.89], ['1.005', 1.01], ['', undefined], ['0', undefined], ['-5', undefined], ['12元', undefined],
])('an amount of "%s" is sent as %s', (text, amount) => {
  expect(amountIn(text)).toBe(amount)
})

it('sends an allowance of 0 as a number, and one that nobody gave as nothing', async () => {
  const form = { ...beginPay(), time: '2026-12-16', type: 0, salary: '8000.50', allowanceday: '0', approver: { ID: 7, username: '陈志远' } }
  await adjustPay('5', { ...form, adjusttype: 2 })
  expect(sent).toEqual([{
    userid: '5', time: '2026-12-16', type: 0, salary: 8000.5, allowanceday: 0, allowancemonth: '', approveruserid: 7, adjusttype: 2,
  }])
})

test.each([
  [{ AdjustType: 0, SalaryType: 3, Salary: 90000 }, { 工资类型: '年薪', 基本工资: '90000' }],
  [{ AdjustType: '2', SalaryType: 1, Salary: '380' }, { 调薪类型: '降薪', 工资类型: '日薪', 基本工资: '380' }],
  [
    { AdjustType: 1, SalaryType: 0, Salary: 9000, salary: { SalaryType: 2, Salary: 42.5 } },
    { 调薪类型: '涨薪', 工资类型: '时薪 → 月薪', 基本工资: '42.5 → 9000' },
  ],
  [
    { AdjustType: 0, SalaryType: 0, Salary: 5000, AllowanceDay: 0, AllowanceMonth: '30000' },
    { 工资类型: '月薪', 基本工资: '5000', 月补: '30000' },
  ],
  [
    { AdjustType: 2, SalaryType: 1, Salary: 380, AllowanceDay: 0, salary: { SalaryType: 0, Salary: 9000, AllowanceDay: 20 } },
    { 调薪类型: '降薪', 工资类型: '月薪 → 日薪', 基本工资: '9000 → 380', 日补: '20 → 0' },
  ],
])('the pay %j is told as %j', (request, facts) => {
  expect(payFacts({ ID: 1, ...request })).toEqual(facts)
})

it('tells a pay by its type, and one that there isn\'t by nothing', () => {
  expect([{ SalaryType: 0, Salary: 8000 }, { SalaryType: '9', Salary: 5 }, {}, null].map(payText)).toEqual(['月薪：8000', '年薪：5', '', ''])
})

it('reports a refusal whichever way the server tells it', async () => {
  const rows = await listReport()
  expect(rows.map(row => `${decisionText(row)} ${payoutText(row)}`)).toEqual(['已拒绝 -', '已拒绝 -', '待审批 -', '已同意 已发放'])
})

const cells = <Row>(columns: readonly { label: string; of?: unknown }[], row: Row) => Object.fromEntries(columns.map(({ label, of }) =>
  [label, typeof of === 'function' ? of(row) : row[of as keyof Row]]))

it('rounds and groups what a monthly run has worked out, and leaves other figures as they come', () => {
  const slip = { DateStart: '2026-12-01 00:00:00', CasualLeaveDays: '0.125', SalaryCal: '12500.50', WorkTimeCount: '9.50' }
  expect(cells(columnsOfRun('3'), slip)).toMatchObject({ 起始时间: '2026-12-01', 事假: '0.13', 工资: '12,500.5' })
  expect(cells(columnsOfRun('2'), slip)).toMatchObject({ '出勤(小时)': '9.50', '工资': '12500.50' })

  const hourly = { ...slip, SalaryType: 2 }
  expect(cells(columnsOfSlips([hourly], false), hourly)).toMatchObject({ 出勤: '9.50小时', 工资: '12500.50' })
  expect(cells(columnsOfSlips([hourly, { SalaryType: 0 }], false), hourly)).toMatchObject({ 日补: '-', 工资: '12500.50' })
})
