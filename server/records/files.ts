import { extname } from 'node:path'
import { getExtension } from 'hono/utils/mime'
import type { State } from '../state'

/** An uploaded file. Its id is the `xfileid` that forms send back. */
export interface StoredFile {
  id: number
  url: string
  type: string
  bytes: Uint8Array<ArrayBuffer>
}

export async function storeFile(state: State, file: File): Promise<StoredFile> {
  const id = state.newId()
  const ending = extname(file.name).match(/^\.\w+$/)?.[0] ?? `.${getExtension(file.type) ?? 'bin'}`
  const bytes = new Uint8Array(await file.arrayBuffer())
  const stored = { id, url: `/files/uploads/${id}${ending}`, type: file.type || 'application/octet-stream', bytes }
  state.files.push(stored)
  return stored
}
