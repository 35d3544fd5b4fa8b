import type { SecureStoragePlugin } from '@aparajita/capacitor-secure-storage'
import { onPhone } from './device'

type Entry = Parameters<SecureStoragePlugin['set']>[1]

const memory = new Map<string, unknown>()

const load = () => import('@aparajita/capacitor-secure-storage')

/** Credentials: in the phone's own vault, in a browser only as long as the page lives. */
export const vault = {
  async get<T>(key: string): Promise<T | undefined> {
    if (!onPhone()) return memory.get(key) as T | undefined
    const { SecureStorage } = await load()
    return (await SecureStorage.get(key, false) ?? undefined) as T | undefined
  },
  async set(key: string, value: Entry) {
    if (!onPhone()) return void memory.set(key, value)
    const { SecureStorage } = await load()
    await SecureStorage.set(key, value, false)
  },
  async remove(key: string) {
    if (!onPhone()) return void memory.delete(key)
    const { SecureStorage } = await load()
    await SecureStorage.remove(key)
  },
}
