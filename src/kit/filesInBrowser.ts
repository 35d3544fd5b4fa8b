import { clear, createStore, del, get, set } from 'idb-keyval'
import { PhoneError } from './phoneError'

const store = createStore('tandrel-files', 'files')

export async function write(path: string, file: File) {
  // Browsers clear what isn't marked as lasting when space runs short.
  if ('storage' in navigator) void navigator.storage.persist()
  await set(path, file, store)
}

export async function read(path: string) {
  const file = await get<File>(path, store)
  if (!file) throw new PhoneError(`readFile:fail no such file ${path}`)
  return file
}

export const remove = (path: string) => del(path, store)
export const removeAll = () => clear(store)
