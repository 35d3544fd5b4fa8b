import { listOf, rowsOf, type Id, type Numeric } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { formatMoney } from '@/common/format'
import { askThen } from '@/common/questions'
import { save } from '@/common/saving'
import type { TableColumn } from '@/components/list/tableLines'
import { openPage } from '@/kit/pages'
import { hasAllowances, isHourly, salaryTypeName } from './codes'
import { allowance } from './pay'
import type { Colleague } from './request'

/** Who is paid up to a day; all of them in the same way. */
interface PayrollForm {
  type: number | ''
  userid: Id[]
  endtime: string
}

export const beginPayroll = (): PayrollForm => ({ type: '', userid: [], endtime: '' })

/** Nobody before it is clear how they are paid. */
export const listGroup = async (type: PayrollForm['type']) =>
  (type === '' ? [] : listOf(await api.salarysalarytypeuserlist<Colleague[]>({ type })))

interface Payroll {
  ID: Id
  SalaryType: Numeric
  MakeDate?: string
  /** Of people. */
  Number?: Numeric
  DateEnd?: string
  /** 0 while its slips aren't sent. */
  IsCheck?: Numeric
}

export const listPayrolls = async ({ search: type }: { search: string }) => rowsOf(await api.salarypaylist<Payroll[]>({ type }))
export const openPayroll = ({ ID: id, SalaryType: type }: Payroll) => openPage('/pages/wages/wagesCtable', { id, type })

export const makePayroll = addOnce('工资计算', {
  toSend: (form: PayrollForm) => ({ ...form }),
  send: api.salaryaddpay,
  list: () => listPayrolls({ search: '' }),
  // Whoever has nothing to be paid is left out.
  counts: (run, { userid }) => Number(run.Number) <= userid.length,
  asSent: ({ SalaryType, DateEnd: endtime }) => ({ type: Number(SalaryType), endtime }),
  open: openPayroll,
})

export const isSent = ({ IsCheck }: Payroll) => Number(IsCheck) !== 0
export const sendSlips = ({ ID: id, SalaryType, DateEnd }: Payroll) => askThen(
  { title: `${salaryTypeName(SalaryType)}工资条（截止${DateEnd?.slice(0, 10) ?? ''}）`, text: '确认要发送吗？' },
  () => save(() => api.salarypaycheck({ id })),
)

/** What somebody is paid, and what follows from which days. */
interface Slip {
  SalaryType?: Numeric
  DateStart?: string
  DateEnd?: string
  username?: string
  MonthWorkDays?: Numeric
  CasualLeaveDays?: Numeric
  SickLeaveDays?: Numeric
  AbsentDays?: Numeric
  /** In days, or for whoever is paid by the hour in hours. */
  WorkTimeCount?: Numeric
  AllowanceDayCal?: Numeric
  AllowanceMonthCal?: Numeric
  AllowanceTol?: Numeric
  SalaryCal?: Numeric
}

export const listPayroll = async (run: { id?: Id; type?: Numeric }) => listOf(await api.salarypayone<Slip[]>(run))
export const listOwnSlips = async () => listOf(await api.salarypayuserlist<Slip[]>())

const name: TableColumn<Slip> = { label: '姓名', of: 'username' }
const period: TableColumn<Slip>[] = [
  { label: '起始时间', of: ({ DateStart }) => DateStart?.slice(0, 10) },
  { label: '截止时间', of: ({ DateEnd }) => DateEnd?.slice(0, 10) },
]

/** Of a run, where all are paid alike: the heads say what is counted, and the names stay in sight. */
export const columnsOfRun = (type: unknown): TableColumn<Slip>[] => (hasAllowances(type)
  ? [
      name,
      ...period,
      { label: '应出勤数（天）', of: 'MonthWorkDays' },
      { label: '事假', of: slip => formatMoney(slip.CasualLeaveDays) },
      { label: '病假', of: slip => formatMoney(slip.SickLeaveDays) },
      { label: '旷工', of: slip => formatMoney(slip.AbsentDays) },
      { label: '日补', of: slip => formatMoney(slip.AllowanceDayCal) },
      { label: '月补', of: slip => formatMoney(slip.AllowanceMonthCal) },
      { label: '补贴', of: slip => formatMoney(slip.AllowanceTol) },
      { label: '工资', of: slip => formatMoney(slip.SalaryCal) },
    ]
  : [
      name,
      ...period,
      { label: `出勤(${Number(type) === 1 ? '天数' : '小时'})`, of: 'WorkTimeCount' },
      { label: '工资', of: 'SalaryCal' },
    ])

const counted = (slip: Slip, amount?: Numeric) => `${amount ?? ''}${isHourly(slip.SalaryType) ? '小时' : '天'}`

/** Of one person's slips, who may have been paid in several ways. */
export const columnsOfSlips = (slips: readonly Slip[], isManager: boolean): TableColumn<Slip>[] =>
  (isManager || slips.some(({ SalaryType }) => hasAllowances(SalaryType))
    ? [
        ...period,
        name,
        { label: '应出勤数', of: slip => counted(slip, slip.MonthWorkDays) },
        { label: '事假', of: 'CasualLeaveDays' },
        { label: '病假', of: 'SickLeaveDays' },
        { label: '旷工', of: 'AbsentDays' },
        { label: '日补', of: slip => allowance(slip, slip.AllowanceDayCal) },
        { label: '月补', of: slip => allowance(slip, slip.AllowanceMonthCal) },
        { label: '补贴', of: 'AllowanceTol' },
        { label: '工资', of: 'SalaryCal' },
      ]
    : [...period, name, { label: '出勤', of: slip => counted(slip, slip.WorkTimeCount) }, { label: '工资', of: 'SalaryCal' }])
