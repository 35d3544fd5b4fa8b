import { createStore, del, get, set } from 'idb-keyval'
import { PhoneError } from './phoneError'

const store = createStore('tandrel-files', 'files')

export async function write(key: string, file: File) {
  // Browsers clear what isn't marked as lasting when space runs short.
  if ('storage' in navigator) void navigator.storage.persist()
  await set(key, file, store)
}

export async function read(key: string) {
  const file = await get<File>(key, store)
  if (!file) throw new PhoneError(`readFile:fail no such file ${key}`)
  return file
}

export const remove = (key: string) => del(key, store)
