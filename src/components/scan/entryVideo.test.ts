/*
 * Runs the whole recording and upload flow with camera, compression, file sizes, dialogs and
 * network mocked, and judges it by the dialog shown, the paths sent and the paths removed.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { askModal } from '@/kit/feedback'
import { fileSize, removeFile } from '@/kit/files'
import { compressVideo, recordVideo } from '@/kit/media'
import { storage } from '@/kit/storage'
import { sendFile, type UploadReply } from '../upload/sendFile'
import { uploadEntryVideo } from './entryVideo'

vi.mock('@/common/busy', () => ({ busy: (work: Promise<unknown>) => work }))
// Drops the pause before recording; the rest of the timing module stays real.
vi.mock('@/common/timing', async original => ({ ...await original<object>(), wait: async () => {} }))
vi.mock('@/kit/feedback')
vi.mock('@/kit/files', async original => ({ ...await original<object>(), fileSize: vi.fn(), removeFile: vi.fn(async () => {}) }))
vi.mock('@/kit/media')
vi.mock('../upload/sendFile')

beforeEach(() => {
  vi.clearAllMocks()
  // Without a company id the flow would end before anything is recorded.
  storage.set('info', { GroupID: 3 })
})

it('compresses no film that is too long to be sent', async () => {
  // 75 seconds exceeds the limit of 60, and the refused dialog below ends the flow after this one
  // film.
  vi.mocked(recordVideo).mockResolvedValueOnce({ path: 'file:0', size: 1, kind: 'video', name: 'film.mp4', duration: 75 })
  vi.mocked(askModal).mockResolvedValue(false)
  await uploadEntryVideo({ param_value: 7 })
  expect(vi.mocked(askModal).mock.lastCall![0].text).toBe('视频最长60秒')
  expect(compressVideo).not.toHaveBeenCalled()
})

it('sends a film that compression makes small enough, asks again for one that stays too large, and leaves no file', async () => {
  // The limit is 52,428,800 bytes: 60e6 is still too large after compression, which leads to a
  // second recording, and 9e6 fits.
  const sizes: Record<string, number> = { 'file:1': 90e6, 'file:1.small': 60e6, 'file:2': 80e6, 'file:2.small': 9e6 }
  vi.mocked(fileSize).mockImplementation(async path => sizes[path]!)
  vi.mocked(askModal).mockResolvedValue(true)
  for (const path of ['file:1', 'file:2']) {
    vi.mocked(recordVideo).mockResolvedValueOnce({ path, size: sizes[path]!, kind: 'video', name: 'film.mp4' })
  }
  vi.mocked(compressVideo).mockImplementation(async path => `${path}.small`)
  const reply: UploadReply = { accepted: true, statusCode: 200, data: '' }
  vi.mocked(sendFile).mockReturnValue({ result: Promise.resolve(reply), abort() {} })

  await uploadEntryVideo({ param_value: 7 })
  expect(vi.mocked(askModal).mock.lastCall![0].text).toBe('视频大小超过限制（最大 50M）')
  expect(vi.mocked(sendFile).mock.calls.map(([path]) => path)).toEqual(['file:2.small'])
  // Compared as sets, so neither the order of removal nor a repeated removal matters.
  expect(new Set(vi.mocked(removeFile).mock.calls.flat())).toEqual(new Set(Object.keys(sizes)))
})
