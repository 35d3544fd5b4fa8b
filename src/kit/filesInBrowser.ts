import { clear, createStore, del, get, set } from 'idb-keyval'
import { PhoneError } from './phoneError'

const store = createStore('tandrel-files', 'files')

export async function write(path: string, file: File) {
  // Browsers clear what isn't marked as lasting when space runs short.
  if ('storage' in navigator) void navigator.storage.persist()
  // A private tab of Safari keeps no files, but what is in them.
  await set(path, file, store).catch(async () => set(path, [await file.arrayBuffer(), file.name, file.type], store))
}

export async function read(path: string) {
  const kept = await get<File | [ArrayBuffer, string, string]>(path, store)
  if (!kept) throw new PhoneError(`readFile:fail no such file ${path}`)
  if (kept instanceof File) return kept
  const [content, name, type] = kept
  return new File([content], name, { type })
}

export const remove = (path: string) => del(path, store)
export const removeAll = () => clear(store)
