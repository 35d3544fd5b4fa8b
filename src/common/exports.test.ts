import { beforeEach, expect, it, vi } from 'vitest'
import { exportExcel, exports, saveTable } from './exports'
import { openFile, readFile, saveFile, tempFile } from '@/kit/files'
import { showToast } from '@/kit/feedback'
import { downloadFile, TransportError } from '@/kit/http'

vi.mock('@/config', () => ({ BASE_URL: 'https://server' }))
vi.mock('./busy', () => ({ busy: (work: Promise<unknown>) => work }))
vi.mock('./session', () => ({ sessionToken: () => 'T+1' }))
vi.mock('./timing', () => ({ wait: async () => {} }))
vi.mock('@/kit/feedback')
vi.mock('@/kit/files', async original => ({
  ...await original<object>(), openFile: vi.fn(), readFile: vi.fn(), tempFile: vi.fn(), saveFile: vi.fn(async () => 'saved:/mx81/表.xlsx'),
}))
vi.mock('@/kit/http', async original => ({ ...await original<object>(), downloadFile: vi.fn() }))

beforeEach(() => void vi.clearAllMocks())

function serverSends(status: number, type: string, body = '') {
  vi.mocked(downloadFile).mockReturnValue({ result: Promise.resolve({ status, type, path: 'temp/1' }), abort() {} })
  vi.mocked(readFile).mockResolvedValue(new File([body], '导出'))
}

it('saves an export and opens it', async () => {
  serverSends(200, 'application/vnd.ms-excel')
  await exports('excel/leave', { name: '1#楼&2', year: 2024 })
  expect(downloadFile).toHaveBeenCalledWith('https://server/api/excel/leave?token=T%2B1&name=1%23%E6%A5%BC%262&year=2024')
  expect(showToast).toHaveBeenCalledExactlyOnceWith('文件已保存：表.xlsx', { duration: 3000, mask: true })
  expect(openFile).toHaveBeenCalledWith('saved:/mx81/表.xlsx')
})

it('opens a spreadsheet without keeping it', async () => {
  serverSends(200, 'text/csv', '姓名,工时')
  await exportExcel('https://server/api/excel/yieldlist')
  expect(showToast).toHaveBeenCalledExactlyOnceWith('导出成功')
  expect(saveFile).not.toHaveBeenCalled()
  expect(openFile).toHaveBeenCalledWith('temp/1')
})

it('makes a file of a table, in which nothing that was written is taken for a formula', async () => {
  await saveTable('加班', [['加班原因', 2], ['三层"A"区\n浇筑', undefined], ['=HYPERLINK("x")', '--']])
  const [file, name] = vi.mocked(tempFile).mock.lastCall!
  expect([name, await file.text()]).toEqual([
    '加班.csv', '\uFEFF"加班原因","2"\r\n"三层""A""区\n浇筑",""\r\n"\'=HYPERLINK(""x"")","--"',
  ])
})

it.each([
  ['a refusal with a reason', 200, 'application/json', '{"status":0,"message":"没有查看权限"}', '没有查看权限'],
  ['a refusal that says it is a web page', 200, 'text/html', '{"status":0,"message":"没有查看权限"}', '没有查看权限'],
  ['a refusal without a reason', 200, 'application/json', '{"status":0}', '导出失败'],
  ['a missing page', 404, 'text/html', '<h1>Not Found</h1>', '导出失败'],
])('takes %s for no file', async (_, status, type, body, message) => {
  serverSends(status, type, body)
  await expect(exports('excel/leave')).rejects.toThrow()
  expect(showToast).toHaveBeenCalledExactlyOnceWith(message)
  expect(saveFile).not.toHaveBeenCalled()
})

it('says so when the network fails', async () => {
  vi.mocked(downloadFile).mockReturnValue({ result: Promise.reject(new TransportError('download:fail network')), abort() {} })
  await expect(exportExcel('https://server/x')).rejects.toThrow()
  expect(showToast).toHaveBeenCalledExactlyOnceWith('导出失败')
})
