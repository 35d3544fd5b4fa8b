import { beforeEach, expect, it, vi } from 'vitest'
import { askModal, showToast } from '@/kit/feedback'
import { openFile, readFile, saveFile } from '@/kit/files'
import { downloadFile, TransportError, type Download } from '@/kit/http'
import { useDownload } from './useDownload'

vi.mock('@/common/timing', () => ({ wait: async () => {} }))
vi.mock('@/kit/feedback')
vi.mock('@/kit/files', async original => ({
  ...await original<object>(), openFile: vi.fn(), readFile: vi.fn(), saveFile: vi.fn(async () => 'saved:/mx81/表.xlsx'),
}))
vi.mock('@/kit/http', async original => ({ ...await original<object>(), downloadFile: vi.fn() }))

beforeEach(() => void vi.clearAllMocks())

function start(result: Promise<Download>, abort = () => {}) {
  vi.mocked(downloadFile).mockReturnValue({ result, abort })
  const download = useDownload()
  return { download, ended: download.start('https://server/表.xlsx') }
}

it('keeps a downloaded file only when the user wants it, and opens it then', async () => {
  const { download, ended } = start(Promise.resolve({ status: 200, path: 'blob:1', type: 'application/pdf' }))
  expect(download.visible.value).toBe(true)
  await ended
  expect([download.visible.value, download.saveShow.value]).toEqual([false, true])
  expect(saveFile).not.toHaveBeenCalled()
  await download.save()
  expect(showToast).toHaveBeenCalledWith('保存成功-表.xlsx', { duration: 2000 })
  expect(openFile).toHaveBeenCalledWith('saved:/mx81/表.xlsx')
})

it.each([
  ['the server refuses it', () => Promise.resolve({ status: 200, path: 'blob:1', type: 'application/json' }), '没有权限'],
  ['the network fails', () => Promise.reject(new TransportError('download:fail network')), '下载失败'],
])('says why there is no file when %s', async (_, result, message) => {
  vi.mocked(readFile).mockResolvedValue(new File(['{"status":0,"message":"没有权限"}'], 'x'))
  const { download, ended } = start(result())
  await ended
  expect(showToast).toHaveBeenCalledExactlyOnceWith(message)
  expect([download.visible.value, download.saveShow.value]).toEqual([false, false])
})

it('ends quietly when the user cancels', async () => {
  vi.mocked(askModal).mockResolvedValue(true)
  let breakOff = () => {}
  const result = new Promise<never>((_, reject) => { breakOff = () => reject(new TransportError('download:fail abort')) })
  const { download, ended } = start(result, () => breakOff())
  await download.cancel()
  await ended
  expect(download.visible.value).toBe(false)
  expect(showToast).not.toHaveBeenCalled()
})
