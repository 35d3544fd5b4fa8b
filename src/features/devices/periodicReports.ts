import { isSet, listIn, listOf, recordOf, type Id, type Numeric } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { downloadUrl, saveExport } from '@/common/exports'
import { toNumber, today } from '@/common/format'
import { m } from '@/common/m'
import { operationUrl } from '@/common/request'
import type { Sums } from '@/components/list/tableLines'
import { openPage } from '@/kit/pages'
import { kindOf } from './devices'

export const reportTypes = ['日报', '周报', '旬报', '月报', '季报', '半年报', '年报'].map((name, id) => ({ id, name }))

export const listProjects = async () => listOf(await api.getprojectList<{ ID: Id; Name: string }[]>({ Status: 1 }))
export const listMajors = async () =>
  listOf(await api.parjectType<{ ID: Id; MajorType: string }[]>()).map(({ ID, MajorType }) => ({ ID, Name: MajorType }))

/** Empty until something is chosen; the last three say what the report includes. */
export const beginReport = () =>
  ({ type: '' as Id, proid: '' as Id, workmajorid: '' as Id, workerdata: 0, materialcount: 0, isdevicedata: 0 })

interface Period {
  proname?: string
  StartTime?: string
  EndTime?: string
}

interface ReportRow extends Period {
  ID: Id
  ReportType?: Id
  addtime?: string
}

export const listReports = async ({ search }: { search: string }) => ({ rows: listOf(await api.reportHistory<ReportRow[]>({ search })) })

export const addReport = addOnce('进度报表', {
  toSend: (report: ReturnType<typeof beginReport>) => ({ ...report }),
  send: api.addReport,
  // The same choices tell of other days tomorrow.
  under: () => today(),
  list: () => listReports({ search: '' }),
  asSent: async ({ ReportType, proname }) =>
    ({ type: Number(ReportType), proid: (await listProjects()).find(({ Name }) => Name === proname)?.ID }),
  showsEnough: true,
  open: ({ ID: id }) => openPage('/pages/production/reportDetail', { id }),
})

export const typeOf = ({ ReportType }: ReportRow) => reportTypes.find(({ id }) => id === Number(ReportType))?.name ?? '年报'

const dayText = (day?: string) => (day ? m(day).format('YYYY.MM.DD') : '')
export const periodOf = ({ StartTime, EndTime }: Period) => `${dayText(StartTime)}-${dayText(EndTime)}`

interface Report extends Period {
  HasWorkerData?: Numeric
  tworker?: { username?: string; Phone?: string; WorkerType?: Numeric; TimeCount?: Numeric | null }[] | null
  HasMaterialCount?: Numeric
  material?: { MaterialTypeName?: string; OutCount?: Numeric; Price?: Numeric; Total?: Numeric }[] | null
  IsDeviceData?: Numeric
  deviceinout?: { DeviceType?: Numeric; InCost?: Numeric; OutCost?: Numeric; OtherCost?: Numeric }[] | null
}

/** As people would write it: 0.1 and 0.2 are 0.3. */
const sumOf = (amounts: readonly unknown[]) => Number(amounts.reduce<number>((sum, amount) => sum + toNumber(amount), 0).toPrecision(12))

interface ReportTable {
  title: string
  columns: string[]
  /** By the labels of their columns. */
  rows: Sums[]
  total?: Sums
}

const yuan = (amount?: Numeric) => `${amount ?? ''}元`

/** What the report includes of labour, materials and machines. */
export function tablesOf(report: Report): ReportTable[] {
  const [workers, materials, devices] = [report.tworker ?? [], listIn(report.material), report.deviceinout ?? []]
  /** Paid by the day, or by the hour. */
  const timeOf = (isHourly: boolean, own: typeof workers) => {
    const time = sumOf(own.filter(({ WorkerType }) => isSet(WorkerType) === isHourly).map(({ TimeCount }) => TimeCount))
    return time ? `${time}${isHourly ? '小时' : '天'}` : ''
  }
  const timesOf = (own: typeof workers) => ({ 日工: timeOf(false, own), 时工: timeOf(true, own) })
  return [
    ...isSet(report.HasWorkerData) ? [{
      title: '用工统计',
      columns: ['序号', '姓名', '电话', '日工', '时工'],
      rows: workers.map((worker, index) => ({ 序号: index + 1, 姓名: worker.username, 电话: worker.Phone, ...timesOf([worker]) })),
      total: timesOf(workers),
    }] : [],
    ...isSet(report.HasMaterialCount) ? [{
      title: '材料使用',
      columns: ['序号', '类别', '用量', '单价', '合计'],
      rows: materials.map(({ MaterialTypeName, OutCount, Price, Total }, index) =>
        ({ 序号: index + 1, 类别: MaterialTypeName, 用量: OutCount, 单价: Price, 合计: yuan(Total) })),
      total: { 合计: yuan(sumOf(materials.map(({ Total }) => Total))) },
    }] : [],
    ...isSet(report.IsDeviceData) ? [{
      title: '设备进出场费用',
      columns: ['序号', '类别', '进场', '出场', '合计'],
      rows: devices.map((device, index) =>
        ({ 序号: index + 1, 类别: kindOf(device), 进场: device.InCost, 出场: device.OutCost, 合计: yuan(device.OtherCost) })),
    }] : [],
  ]
}

export const readReport = async (id: Id) => recordOf(await api.reportDetail<Report>({ id }))
export const exportReport = (id: Id) => saveExport(downloadUrl(operationUrl('excel/oneprocess'), { id }), 3000)
