import { expect, it } from 'vitest'
import { tablesOf } from './periodicReports'

it('adds up days and hours apart, and money without the noise of fractions', () => {
  const tworker = [{ WorkerType: 0, TimeCount: '1.5' }, { WorkerType: '0', TimeCount: 2 }, { WorkerType: 1, TimeCount: '' }]
  const material = [{ Total: 0.1 }, { Total: '0.2' }]
  const tables = tablesOf({ HasWorkerData: 1, tworker, HasMaterialCount: '1', material, IsDeviceData: 0, deviceinout: [{ DeviceType: 0 }] })
  expect(tables.map(({ title, total }) => [title, total])).toEqual([
    ['用工统计', { 日工: '3.5天', 时工: '' }],
    ['材料使用', { 合计: '0.3元' }],
  ])
})
