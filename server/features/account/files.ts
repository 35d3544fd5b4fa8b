import { randomUUID } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { extname } from 'node:path'
import { getExtension } from 'hono/utils/mime'
import { publicPost, type Call, type Feature } from '../../feature'
import type { Params } from '../../params'
import { one, type State } from '../../state'
import { sessionOf } from './login'

declare module '../../state' {
  interface State { files: StoredFile[] }
}

/** An uploaded file. Its id is the `xfileid` that forms send back. */
export interface StoredFile {
  id: number
  url: string
  type: string
  bytes: Uint8Array<ArrayBuffer>
}

export const files: Feature = {
  tables: ['files'],
  operations: ['xfile/upload', 'workprocesslist/upload', 'worklog/imgaddpost', 'v1/upload', 'notice/upload'].map(path =>
    upload(path, async (file, { state, origin }) => {
      const { id, url } = await storeFile(state, file)
      return { xfileid: id, url, domain_url: origin + url }
    })),
}

/** Files come without token and signature from many forms. A token that does come must be a valid one. */
export function upload(path: string, answer: (file: File, call: Call) => unknown) {
  return publicPost(path, call => {
    const token = call.params.text('token', '')
    if (token) sessionOf(call.state, token)
    return answer(call.params.file('file'), call)
  }, { needsSignature: false })
}

export async function storeFile(state: State, file: File) {
  return keepFile(state, new Uint8Array(await file.arrayBuffer()), file.type, file.name)
}

export function keepFile(state: State, bytes: StoredFile['bytes'], type: string, name = ''): StoredFile {
  const ending = extname(name).match(/^\.\w+$/)?.[0] ?? `.${getExtension(type) ?? 'bin'}`
  // Whoever knows the address reads the file, or the number, by which a form leads to it. Contracts are among them.
  const url = `/files/uploads/${randomUUID()}${ending}`
  return state.add<StoredFile>(state.files, { id: state.secretId(), url, type: type || 'application/octet-stream', bytes })
}

const sampleTypes: Record<string, string> = { '.jpg': 'image/jpeg', '.svg': 'image/svg+xml', '.wav': 'audio/wav' }

/** Keeps a file of `server/files`, as if somebody had sent it. */
export const keepSample = (state: State, path: string) =>
  keepFile(state, new Uint8Array(readFileSync(new URL(`../../files/${path}`, import.meta.url))), sampleTypes[extname(path)]!)

/** The files that came with a form. */
export const attachedFiles = (state: State, params: Params) =>
  params.numbers('xfileid', []).map(id => one(state.files, id).id)

export const fileUrls = (state: State, ids: number[]) => ids.map(id => one(state.files, id).url)
