import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { fileSize, removeFile } from '@/kit/files'
import { TransportError, uploadFile } from '@/kit/http'
import { toEntry, type MediaItem } from './mediaItem'
import { useUploadQueue } from './uploadQueue'

vi.mock('@/config', () => ({ BASE_URL: 'https://server', SIGNING_TEXT: '' }))
vi.mock('@/kit/feedback')
vi.mock('@/kit/files', () => ({ fileSize: vi.fn(async () => 9), removeFile: vi.fn(async () => {}) }))
vi.mock('@/kit/http', async original => ({ ...await original<object>(), uploadFile: vi.fn() }))

/** The uploads that have begun; a test decides how each one ends. */
let uploads: { path: string; end(answer: object): Promise<void>; breakOff(reason?: string): Promise<void>; abort(): void }[]

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  uploads = []
  vi.mocked(uploadFile).mockImplementation(({ path }) => {
    let abort = () => {}
    const result = new Promise<{ status: number; body: string }>((resolve, reject) => {
      const breakOff = (reason = 'network') => {
        reject(new TransportError(`upload:fail ${reason}`))
        return settled()
      }
      abort = vi.fn(() => void breakOff('abort'))
      uploads.push({
        path,
        abort,
        breakOff,
        end(answer) {
          resolve({ status: 200, body: JSON.stringify(answer) })
          return settled()
        },
      })
    })
    return { result, abort }
  })
})

const settled = async () => { await vi.advanceTimersByTimeAsync(0) }
const accepted = (xfileid: number) => ({ status: 1000, data: { xfileid, url: `/files/${xfileid}.jpg` } })
const saved = (...names: string[]): MediaItem[] => names.map(name => ({ url: `saved:/${name}` }))

function start(list: MediaItem[] = [], { keepsFiles = false } = {}) {
  const page = { list, failures: [] as unknown[], uploaded: 0 }
  const settings = reactive({ action: 'https://server/upload', name: 'file', resUrlKey: 'url', coverUrlKey: 'cover_url', thumbUrlKey: 'thumb_url' })
  const scope = effectScope()
  const queue = scope.run(() => useUploadQueue(settings, {
    input: items => { page.list = items },
    progress() {},
    success() {},
    error: failure => page.failures.push(failure),
    change() {},
    uploaded: () => page.uploaded++,
    keepsFiles: () => keepsFiles,
  }))!
  queue.take(list)
  return { page, queue, leave: () => scope.stop() }
}

const states = (list: MediaItem[]) => list.map(({ id, status }) => id ?? status)

it('sends one photo after the other; a refused one keeps its file until a retry succeeds', async () => {
  const { page, queue } = start(saved('a', 'b'))
  queue.send()
  await settled()
  expect(uploads).toHaveLength(1)
  await uploads[0]!.end({ status: 0, message: '照片太大' })
  await uploads[1]!.end(accepted(2))
  expect(states(page.list)).toEqual(['fail', 2])
  expect(page.list[1]!.url).toBe('https://server/files/2.jpg')
  expect(page.failures).toEqual([{ status: 0, message: '照片太大' }])
  // Until the draft with its new address is surely stored, its file is still there.
  expect(removeFile).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(vi.mocked(removeFile).mock.calls).toEqual([['saved:/b']])

  queue.send()
  await settled()
  expect(uploads[2]!.path).toBe('saved:/a')
  await uploads[2]!.end(accepted(1))
  expect(states(page.list)).toEqual([1, 2])
  expect(page.uploaded).toBe(2)
})

it.each([
  ['an accepted upload without an id', { status: 1000, data: {} }],
  ['a status that only looks like success', { status: '1000', data: { xfileid: 1 } }],
  ['an answer that is no record', []],
])('takes %s for a failure', async (_, answer) => {
  const { page, queue } = start(saved('a'))
  queue.send()
  await settled()
  await uploads[0]!.end(answer)
  expect(states(page.list)).toEqual(['fail'])
  expect(removeFile).not.toHaveBeenCalled()
})

it('lets the next photo go on when the one that is being sent is removed', async () => {
  const { page, queue } = start(saved('a', 'b'))
  queue.send()
  await settled()
  queue.remove(queue.items.value[0]!)
  await settled()
  expect(uploads[0]!.abort).toHaveBeenCalled()
  await uploads[1]!.end(accepted(2))
  expect(states(page.list)).toEqual([2])
  expect(page.failures).toEqual([])
})

it('takes a retry and new photos into the queue while an upload runs', async () => {
  const { page, queue } = start(saved('a', 'b'))
  queue.send()
  await settled()
  await uploads[0]!.breakOff()
  queue.send([queue.items.value[0]!, queue.add({ ...toEntry({ url: 'saved:/c' }), error: false })])
  await settled()
  expect(uploads).toHaveLength(2)
  for (const [index, id] of [[1, 2], [2, 1], [3, 3]] as const) await uploads[index]!.end(accepted(id))
  expect(states(page.list)).toEqual([1, 2, 3])
})

it('sends a photo again by itself whose connection was cut while the phone was put away', async () => {
  const { page, queue } = start(saved('a'))
  queue.send()
  await settled()
  queue.goOn()
  await uploads[0]!.breakOff()
  await uploads[1]!.breakOff()
  expect(states(page.list)).toEqual(['fail'])

  queue.goOn()
  await settled()
  await uploads[2]!.end(accepted(1))
  expect(states(page.list)).toEqual([1])
})

it('holds up a form no longer than one photo takes where nothing moves, and sends them all later', async () => {
  const { page, queue } = start(saved('a', 'b', 'c'))
  queue.send()
  await settled()
  await uploads[0]!.breakOff('timeout')
  expect(states(page.list)).toEqual(['fail', 'fail', 'fail'])
  expect(uploads).toHaveLength(1)

  queue.goOn()
  await settled()
  for (const id of [1, 2, 3]) await uploads[id]!.end(accepted(id))
  expect(states(page.list)).toEqual([1, 2, 3])
})

it('follows the list that the page sets during an upload', async () => {
  const { page, queue } = start(saved('a', 'b'))
  queue.send()
  await settled()
  queue.take([{ url: 'saved:/a', remark: '基坑' }])
  await uploads[0]!.end(accepted(1))
  expect(page.list).toMatchObject([{ id: 1, remark: '基坑' }])

  queue.add(toEntry({ url: 'saved:/c' }))
  queue.send()
  await settled()
  page.list = []
  queue.take([])
  await settled()
  expect(uploads[1]!.abort).toHaveBeenCalled()
  expect(page.list).toEqual([])
  expect(vi.mocked(removeFile).mock.calls).toEqual([['saved:/b'], ['saved:/c']])
})

it.each([
  ['and takes the files along', false, ['saved:/a', 'saved:/b', 'saved:/c']],
  ['and leaves a draft its files', true, ['saved:/c']],
])('ends an upload when the page closes, %s', async (_, keepsFiles, removed) => {
  const { page, queue, leave } = start(saved('a', 'b'), { keepsFiles })
  queue.send()
  await settled()
  leave()
  await settled()
  expect(uploads[0]!.abort).toHaveBeenCalled()

  // Its photos may have been compressed until now.
  queue.send([queue.add(toEntry({ url: 'saved:/c' }))])
  await settled()
  expect(uploads).toHaveLength(1)
  expect(page.list).toEqual(saved('a', 'b'))
  expect(vi.mocked(removeFile).mock.calls.flat()).toEqual(removed)
})

it('fails a photo whose file has gone, and goes on with the next', async () => {
  vi.mocked(fileSize).mockRejectedValueOnce(new Error('no such file'))
  const { page, queue } = start(saved('a', 'b'))
  queue.send()
  await settled()
  await uploads[0]!.end(accepted(2))
  expect(states(page.list)).toEqual(['fail', 2])
  expect(page.failures).toEqual([{ message: '文件处理失败，请重试' }])
})

it('sends once more what wasn\'t up when its draft was kept, and leaves to the user what fails from then on', async () => {
  const { page, queue } = start([
    { url: 'saved:/a', status: 'fail' }, { url: 'saved:/b', status: 'uploading' }, { url: '/files/1.jpg', id: 1 },
  ])
  await settled()
  await uploads[0]!.end({ status: 1001, message: '文件过大' })
  await uploads[1]!.end(accepted(2))
  expect(states(page.list)).toEqual(['fail', 2, 1])
  queue.take(page.list.slice(0, 2))
  await settled()
  expect(uploads).toHaveLength(2)
})
