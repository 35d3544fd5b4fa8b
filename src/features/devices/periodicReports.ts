import { listOf, recordOf } from '@/common/answers'
import { api } from '@/common/api'
import { downloadUrl, saveExport } from '@/common/exports'
import { toNumber } from '@/common/format'
import { m } from '@/common/m'
import { operationUrl } from '@/common/request'
import { addOnce } from '@/common/saving'
import type { Id } from './devices'

export const reportTypes = ['日报', '周报', '旬报', '月报', '季报', '半年报', '年报'].map((name, id) => ({ id, name }))

export const listProjects = async () => listOf(await api.getprojectList<{ ID: Id; Name: string }[]>({ Status: 1 }))
export const listMajors = async () =>
  listOf(await api.parjectType<{ ID: Id; MajorType: string }[]>()).map(({ ID, MajorType }) => ({ ID, Name: MajorType }))

/** Empty until something is chosen; the last three say what the report includes. */
export const beginReport = () =>
  ({ type: '' as Id, proid: '' as Id, workmajorid: '' as Id, workerdata: 0, materialcount: 0, isdevicedata: 0 })

export const addReport = addOnce((report: ReturnType<typeof beginReport>) => api.addReport(report))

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

export const typeOf = ({ ReportType }: ReportRow) => reportTypes.find(({ id }) => id === Number(ReportType))?.name ?? '年报'

const dayText = (day?: string) => (day ? m(day).format('YYYY.MM.DD') : '')
export const periodOf = ({ StartTime, EndTime }: Period) => `${dayText(StartTime)}-${dayText(EndTime)}`

interface Report extends Period {
  HasWorkerData?: Id
  tworker?: { username?: string; Phone?: string; WorkerType?: Id; TimeCount?: Id | null }[] | null
  HasMaterialCount?: Id
  material?: { MaterialTypeName?: string; OutCount?: Id; Price?: Id; Total?: Id }[] | null
  IsDeviceData?: Id
  deviceinout?: { DeviceType?: Id; InCost?: Id; OutCost?: Id; OtherCost?: Id }[] | null
}

/** As people would write it: 0.1 and 0.2 are 0.3. */
export const sumOf = (amounts: readonly unknown[]) =>
  Number(amounts.reduce<number>((sum, amount) => sum + toNumber(amount), 0).toPrecision(12))

export const readReport = async (id: Id) => recordOf(await api.reportDetail<Report>({ id }))
export const exportReport = (id: Id) => saveExport(downloadUrl(operationUrl('excel/oneprocess'), { id }), 3000)
