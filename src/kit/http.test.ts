import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { downloadFile, sendRequest, uploadFile } from './http'

/** The phone's side of a transfer. */
const phone = vi.hoisted(() => ({
  upload: vi.fn(),
  download: vi.fn(),
  abort: vi.fn(async () => {}),
}))

vi.mock('@capacitor/core', () => ({
  registerPlugin: () => phone,
  Capacitor: { isNativePlatform: () => true, getPlatform: () => 'android' },
}))
vi.mock('@capacitor/filesystem', () => ({
  Directory: { Cache: 'CACHE', Data: 'DATA' },
  Filesystem: {
    rmdir: async () => {},
    mkdir: async () => {},
    rename: async () => {},
    getUri: async ({ path }: { path: string }) => ({ uri: `file:///phone/${encodeURI(path)}` }),
  },
}))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const film = { url: 'https://server/up', path: 'saved:/a/film.mp4' }

it('brings a refusal back from the phone with its status and body', async () => {
  const refusal = { status: 413, body: '{"status":0,"message":"视频太大"}' }
  phone.upload.mockImplementation(async (_, tell) => tell(refusal))
  await expect(uploadFile(film).result).resolves.toEqual(refusal)
})

it('sends from the phone the form that a server reads', async () => {
  phone.upload.mockImplementation(async (_, tell) => tell({ status: 200 }))
  const form = { remark: '东侧\n基坑', ids: [1, 2], absent: undefined }
  await uploadFile({ ...film, field: 'video', fileName: '考勤 "1#楼".mp4', form, headers: { appVersion: '4' } }).result

  const { file, head, tail, headers } = phone.upload.mock.lastCall![0]
  expect([file, headers.appVersion]).toEqual(['file:///phone/saved/a/film.mp4', '4'])
  const read = await new Response(`${head}bytes${tail}`, { headers }).formData()
  expect([...read.keys()]).toEqual(['remark', 'ids', 'video'])
  expect([read.get('remark'), read.get('ids')]).toEqual(['东侧\n基坑', '[1,2]'])
  const sent = read.get('video') as File
  expect([sent.type, await sent.text()]).toEqual(['video/mp4', 'bytes'])
  expect(head).toContain('filename="考勤 %221#楼%22.mp4"')
})

it.each([
  ['attachment; filename*=UTF-8\'\'%E8%80%83%E5%8B%A4.xlsx', 'text/html', '考勤.xlsx'],
  [undefined, 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet;charset=utf-8', 'file.xlsx'],
  ['attachment; filename="../../app.db"', 'application/octet-stream', '__.._app.db'],
])('names a download so that a viewer opens it: %s, %s', async (disposition, type, name) => {
  phone.download.mockImplementation(async (_, tell) => tell({ status: 200, disposition, type }))
  const { path } = await downloadFile('https://server/api/excel/leave?token=1').result
  expect(decodeURI(path.split('/').pop()!)).toBe(name)
})

it('ends a request that the network layer never settles', async () => {
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  const request = expect(sendRequest({ url: '/api/a', method: 'POST' })).rejects.toMatchObject({ errMsg: 'request:fail timeout' })
  await vi.advanceTimersByTimeAsync(120000)
  await request
})

it('gives a film all the time it needs as long as it moves', async () => {
  let tell!: (news: object) => void
  phone.upload.mockImplementation(async (_, hear) => { tell = hear; return '7' })
  const percents: number[] = []
  const failure = uploadFile({ ...film, onProgress: percent => percents.push(percent) }).result.catch(({ errMsg }) => errMsg)
  for (const loaded of [10, 20]) {
    await vi.advanceTimersByTimeAsync(100000)
    tell({ loaded, total: 80 })
  }
  await vi.advanceTimersByTimeAsync(119999)
  expect(phone.abort).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(await failure).toBe('upload:fail timeout')
  expect(phone.abort).toHaveBeenCalledWith({ id: '7' })
  expect(percents).toEqual([12, 25])
})
