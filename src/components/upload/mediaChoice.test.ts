import { beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { fileSize, removeFile, saveFile } from '@/kit/files'
import { compressVideo, pickMedia, type Media } from '@/kit/media'
import { useMediaChoice, type ChoiceSettings } from './mediaChoice'
import type { UploadEntry } from './mediaItem'
import { addImageWatermark, compressImage } from './watermark/redrawPhoto'

vi.mock('@/common/busy', () => ({ busy: (work: Promise<unknown>) => work }))
vi.mock('@/common/permissions', () => ({ checkPermissions: async (_: string[], act: () => unknown) => act() }))
vi.mock('@/kit/log')
vi.mock('@/kit/media')
vi.mock('@/kit/files', () => ({ fileSize: vi.fn(), removeFile: vi.fn(async () => {}), saveFile: vi.fn() }))
vi.mock('./watermark/redrawPhoto')

const photo = (name: string): Media => ({ path: `blob:${name}`, size: 100, kind: 'image', name })

/** Picks files and tells what came of them. */
async function choose(picked: Media[], changes: Partial<ChoiceSettings> = {}) {
  vi.mocked(pickMedia).mockResolvedValue(picked)
  const items = ref<UploadEntry[]>([])
  const tips: string[] = []
  const add = (item: UploadEntry) => {
    items.value.push(item)
    return item
  }
  const settings: ChoiceSettings = {
    video: true, sourceType: ['album'], maxCount: 52, multiple: true, limitType: ['jpg', 'gif'], videoLimitType: ['mp4'],
    maxSize: 1000, compress: true, imageQuality: 80, imageMaxWidth: 1920, watermarkMaxSide: 1280, ...changes,
  }
  await useMediaChoice(settings, { items, add }, {
    tip: text => tips.push(text), exceed() {}, oversize() {}, copied() {}, chooseFail() {}, chosen() {},
  })()
  return { urls: items.value.map(({ url }) => url), tips }
}

beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(fileSize).mockResolvedValue(100)
  vi.mocked(saveFile).mockImplementation(async path => path.replace('blob:', 'saved:'))
  vi.mocked(compressImage).mockImplementation(async path => `${path}.small`)
  vi.mocked(compressVideo).mockImplementation(async path => `${path}.small`)
  vi.mocked(addImageWatermark).mockImplementation(async (path, spec) => (spec ? `${path}.stamped` : path))
})

it('keeps lasting copies alone: photos smaller or stamped, videos smaller, GIFs as they are', async () => {
  const files = [photo('a.JPG'), photo('b.gif'), { ...photo('c.mp4'), kind: 'video' as const }]
  expect((await choose(files)).urls).toEqual(['saved:a.JPG.small', 'saved:b.gif', 'saved:c.mp4.small'])
  const removed = new Set(vi.mocked(removeFile).mock.calls.flat())
  expect(removed).toEqual(new Set(['blob:a.JPG', 'blob:a.JPG.small', 'blob:b.gif', 'blob:c.mp4', 'blob:c.mp4.small']))
  expect((await choose(files, { watermark: () => ['3号楼'] })).urls).toEqual(['saved:a.JPG.stamped', 'saved:b.gif', 'saved:c.mp4.small'])
})

it.each<[string, Media[], Partial<ChoiceSettings>, string]>([
  ['of the wrong kind', [photo('a.heic')], {}, '不允许选择heic格式的文件'],
  ['beyond the limit', [photo('a.jpg'), photo('b.jpg')], { maxCount: '1' }, '超出最大允许的文件个数'],
  ['that are too large', [photo('a.jpg')], { maxSize: 99 }, '超出允许的文件大小'],
])('refuses files %s', async (_, files, settings, message) => {
  const { urls, tips } = await choose(files, settings)
  expect(tips).toEqual([message])
  expect(urls).toHaveLength(files.length - 1)
})

it('refuses a file that arrives empty', async () => {
  vi.mocked(fileSize).mockResolvedValue(0)
  expect(await choose([photo('a.jpg')])).toEqual({ urls: [], tips: ['文件处理失败，请重试'] })
})

it('takes a photo without its watermark, its compression or its lasting copy rather than lose it', async () => {
  vi.mocked(compressImage).mockRejectedValue(new Error('no canvas'))
  vi.mocked(saveFile).mockRejectedValue(new Error('no space'))
  const watermark = () => Promise.reject(new Error('no position'))
  expect(await choose([photo('a.jpg')], { watermark })).toEqual({ urls: ['blob:a.jpg'], tips: [] })
})
