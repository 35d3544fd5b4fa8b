import { expect, it, vi } from 'vitest'
import { Camera } from '@capacitor/camera'
import { VideoEditor } from '@whiteguru/capacitor-plugin-video-editor'
import { feedback } from './feedback'
import { removeFile } from './files'
import { compressVideo, pick } from './mediaOnPhone'

vi.mock('@capacitor/camera', () => ({ Camera: { takePhoto: vi.fn() }, MediaType: { Video: 1 }, MediaTypeSelection: {} }))
vi.mock('@whiteguru/capacitor-plugin-video-editor', () => ({ VideoEditor: { edit: vi.fn() } }))
vi.mock('./files', () => ({
  fileSize: async () => 100,
  phoneUri: async (path: string) => path,
  removeFile: vi.fn(),
}))

it('takes photos whole: the app shrinks them once, itself', async () => {
  vi.mocked(Camera.takePhoto).mockResolvedValue({ uri: '/cache/基坑#1.jpg', type: 0, saved: false })
  expect(await pick({ withVideos: false, count: 1, sources: ['camera'] })).toMatchObject([{ name: '基坑#1.jpg', size: 100 }])
  const wanted = vi.mocked(Camera.takePhoto).mock.lastCall![0]
  for (const limit of ['quality', 'targetWidth', 'targetHeight']) expect(wanted).not.toHaveProperty(limit)
})

it('covers the page until the phone has handed over what was picked', async () => {
  let cover: string | undefined
  vi.mocked(Camera.takePhoto).mockImplementation(async () => {
    cover = feedback.overlay.value
    throw new Error('cancelled')
  })
  await expect(pick({ withVideos: false, count: 1, sources: ['camera'] })).rejects.toThrow('cancel')
  expect([cover, feedback.overlay.value]).toEqual(['处理中...', undefined])
})

it.each([[60, 'file:///small.mp4', []], [120, 'file:///film.mp4', ['file:///small.mp4']]])(
  'keeps the smaller of a film and its copy of %i %%',
  async (size, kept, removed) => {
    vi.mocked(removeFile).mockClear()
    vi.mocked(VideoEditor.edit).mockResolvedValue({ file: { path: 'file:///small.mp4', name: '', type: '', size } })
    expect(await compressVideo('file:///film.mp4')).toBe(kept)
    expect(vi.mocked(removeFile).mock.calls.flat()).toEqual(removed)
  },
)
