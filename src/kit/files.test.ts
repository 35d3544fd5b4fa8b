import { afterEach, beforeEach, expect, it, vi } from 'vitest'

const browserStore = new Map<string, unknown>()
/** Such a tab of Safari stores no files. */
let isPrivateTab = false
vi.mock('idb-keyval', () => ({
  createStore: () => browserStore,
  get: async (key: string) => browserStore.get(key),
  async set(key: string, kept: unknown) {
    if (isPrivateTab && kept instanceof File) throw new Error('Error preparing Blob/File data')
    browserStore.set(key, kept)
  },
  del: async (key: string) => void browserStore.delete(key),
  clear: async () => browserStore.clear(),
}))

const written = new Map<string, Buffer>()
const deleted: string[] = []
const appFolder = 'file:///data/user/0/com.tandrel.app'
vi.mock('@capacitor/filesystem', () => ({
  Directory: { Data: 'DATA' },
  Filesystem: {
    // Android takes a name without a dot for a folder.
    getUri: async ({ path }: { path: string }) => ({ uri: `${appFolder}/files/${path}${path.includes('.') ? '' : '/'}` }),
    deleteFile: async ({ path }: { path: string }) => void deleted.push(path),
    writeFile: async ({ path }: { path: string }) => void written.set(path, Buffer.alloc(0)),
    appendFile: async ({ path, data }: { path: string; data: string }) =>
      void written.set(path, Buffer.concat([written.get(path)!, Buffer.from(data, 'base64')])),
  },
}))

const startApp = async () => {
  vi.resetModules()
  return import('./files')
}

beforeEach(() => {
  browserStore.clear()
  isPrivateTab = false
})
afterEach(() => void vi.restoreAllMocks())

it.each([false, true])('keeps a saved file, and its name, over a restart; in a private tab: %s', async inPrivateTab => {
  isPrivateTab = inPrivateTab
  const { saveFile, tempFile } = await startApp()
  const path = await saveFile(tempFile(new Blob(['姓名,工时']), '考勤 1#楼.csv'))
  expect(path).toMatch(/^saved:\/\w+\/考勤_1_楼\.csv$/)

  const { readFile, removeFile } = await startApp()
  const file = await readFile(path)
  expect([file.name, await file.text()]).toEqual(['考勤 1#楼.csv', '姓名,工时'])

  await removeFile(path)
  await expect(readFile(path)).rejects.toMatchObject({ errMsg: expect.stringContaining('no such file') })
})

it('removes all that was saved, and what is only in memory', async () => {
  const { readFile, removeFiles, saveFile, tempFile } = await startApp()
  const photo = tempFile(new Blob(['身份证']), 'card.jpg')
  const saved = await saveFile(photo)
  await removeFiles()
  await expect(readFile(saved)).rejects.toThrow()
  await expect(readFile(photo)).rejects.toThrow()
})

it('writes a large file to the phone in pieces that join to the same bytes', async () => {
  const { write } = await import('./filesOnPhone')
  const bytes = Uint8Array.from({ length: 2_000_001 }, (_, index) => (index * 7919) % 251)
  await write('saved:/a/photo.jpg', new Blob([bytes]))
  expect(written.get('saved/a/photo.jpg')!.equals(bytes)).toBe(true)
})

it('removes what the camera left in the app, but nothing of the album', async () => {
  const { remove } = await import('./filesOnPhone')
  await remove('file:///storage/emulated/0/DCIM/Camera/1.jpg')
  await remove(`${appFolder}/cache/2.jpg`)
  expect(deleted).toEqual([`${appFolder}/cache/2.jpg`])
})
