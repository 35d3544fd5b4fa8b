import { afterEach, beforeEach, expect, it, vi } from 'vitest'

const browserStore = new Map<string, File>()
vi.mock('idb-keyval', () => ({
  createStore: () => browserStore,
  get: async (key: string) => browserStore.get(key),
  set: async (key: string, file: File) => void browserStore.set(key, file),
  del: async (key: string) => void browserStore.delete(key),
}))

const written = new Map<string, Buffer>()
vi.mock('@capacitor/filesystem', () => ({
  Directory: { Data: 'DATA' },
  Filesystem: {
    writeFile: async ({ path }: { path: string }) => void written.set(path, Buffer.alloc(0)),
    appendFile: async ({ path, data }: { path: string; data: string }) =>
      void written.set(path, Buffer.concat([written.get(path)!, Buffer.from(data, 'base64')])),
  },
}))

const startApp = async () => {
  vi.resetModules()
  return import('./files')
}

beforeEach(() => browserStore.clear())
afterEach(() => void vi.restoreAllMocks())

it('keeps a saved file, and its name, over a restart', async () => {
  const { saveFile, tempFile } = await startApp()
  const path = await saveFile(tempFile(new Blob(['姓名,工时']), '考勤 1#楼.csv'))
  expect(path).toMatch(/^saved:\/\w+\/考勤_1_楼\.csv$/)

  const { readFile, removeFile } = await startApp()
  const file = await readFile(path)
  expect([file.name, await file.text()]).toEqual(['考勤 1#楼.csv', '姓名,工时'])

  await removeFile(path)
  await expect(readFile(path)).rejects.toMatchObject({ errMsg: expect.stringContaining('no such file') })
})

it('writes a large file to the phone in pieces that join to the same bytes', async () => {
  const { write } = await import('./filesOnPhone')
  const bytes = Uint8Array.from({ length: 2_000_001 }, (_, index) => (index * 7919) % 251)
  await write('saved:/a/photo.jpg', new Blob([bytes]))
  expect(written.get('saved/a/photo.jpg')!.equals(bytes)).toBe(true)
})
