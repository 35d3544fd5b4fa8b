import { decodeText } from './address'
import { readFile, tempFile } from './files'

export const NETWORK_TIMEOUT = 120000

/** No HTTP answer came: no network, a time-out, an interrupted transfer. */
export class TransportError extends Error {
  constructor(readonly errMsg: string) {
    super(errMsg)
  }
}

export interface HttpRequest {
  url: string
  method: 'GET' | 'POST'
  /** The query of a GET, the JSON body of a POST. Absent values are left out. */
  data?: object
  headers?: Record<string, string>
  timeout?: number
}

export interface HttpAnswer {
  status: number
  /** The parsed JSON, else the text as it came. */
  body: unknown
}

/** Every HTTP answer is an answer; only the transport fails. */
export async function sendRequest({ url, method, data = {}, headers, timeout = NETWORK_TIMEOUT }: HttpRequest): Promise<HttpAnswer> {
  const giveUp = new AbortController()
  const timer = setTimeout(() => giveUp.abort(), timeout)
  try {
    const response = method === 'GET'
      ? await fetch(withQuery(url, data), { headers, signal: giveUp.signal })
      : await fetch(url, {
          method,
          headers: { 'Content-Type': 'application/json', ...headers },
          body: JSON.stringify(data),
          signal: giveUp.signal,
        })
    return { status: response.status, body: parseBody(await response.text()) }
  } catch (error) {
    throw new TransportError(giveUp.signal.aborted ? 'request:fail timeout' : `request:fail ${String(error)}`)
  } finally {
    clearTimeout(timer)
  }
}

export function withQuery(url: string, data: object) {
  const pairs = Object.entries(data)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(asText(value))}`)
  if (!pairs.length) return url
  return `${url}${url.includes('?') ? '&' : '?'}${pairs.join('&')}`
}

function asText(value: unknown) {
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

function parseBody(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

export interface Transfer<T> {
  result: Promise<T>
  abort(): void
}

export interface UploadRequest {
  url: string
  path: string
  /** The name of the multipart field that carries the file. */
  field?: string
  fileName?: string
  form?: Record<string, unknown>
  headers?: Record<string, string>
  onProgress?: (percent: number) => void
}

export function uploadFile(upload: UploadRequest): Transfer<{ status: number; body: string }> {
  const { url, path, field = 'file', fileName, form = {}, headers, onProgress } = upload
  return transfer('upload', async call => {
    const file = await readFile(path)
    const body = new FormData()
    for (const [name, value] of Object.entries(form)) body.append(name, asText(value))
    body.append(field, file, fileName ?? (file instanceof File ? file.name : 'file'))
    call.open('POST', url)
    for (const [name, value] of Object.entries(headers ?? {})) call.setRequestHeader(name, value)
    if (onProgress) call.upload.onprogress = event => onProgress(percent(event))
    return body
  }, call => ({ status: call.status, body: call.responseText }))
}

export interface Download {
  status: number
  /** A temporary file: it lasts until the app closes. */
  path: string
  type: string
  name?: string
}

export function downloadFile(url: string, { onProgress }: { onProgress?: (percent: number) => void } = {}): Transfer<Download> {
  return transfer('download', async call => {
    call.open('GET', url)
    call.responseType = 'blob'
    if (onProgress) call.onprogress = event => onProgress(percent(event))
    return null
  }, call => {
    const blob = call.response as Blob
    const name = fileNameOf(call.getResponseHeader('Content-Disposition')) ?? nameInPath(url)
    return { status: call.status, path: tempFile(blob, name), type: blob.type, name }
  })
}

function transfer<T>(
  kind: 'upload' | 'download',
  prepare: (call: XMLHttpRequest) => Promise<FormData | null>,
  answer: (call: XMLHttpRequest) => T,
): Transfer<T> {
  const call = new XMLHttpRequest()
  let aborted = false
  const result = (async () => {
    const body = await prepare(call)
    if (aborted) throw new TransportError(`${kind}:fail abort`)
    return new Promise<T>((resolve, reject) => {
      call.timeout = NETWORK_TIMEOUT
      call.onload = () => resolve(answer(call))
      call.onerror = () => reject(new TransportError(`${kind}:fail network`))
      call.ontimeout = () => reject(new TransportError(`${kind}:fail timeout`))
      call.onabort = () => reject(new TransportError(`${kind}:fail abort`))
      call.send(body)
    })
  })()
  return {
    result,
    abort() {
      aborted = true
      call.abort()
    },
  }
}

const percent = ({ loaded, total }: ProgressEvent) => (total ? Math.floor((loaded / total) * 100) : 0)

function fileNameOf(disposition: string | null) {
  const encoded = disposition?.match(/filename\*=UTF-8''([^;]+)/i)?.[1]
  return encoded ? decodeText(encoded) : disposition?.match(/filename="?([^";]+)"?/i)?.[1]
}

function nameInPath(url: string) {
  const last = url.split(/[?#]/)[0]!.split('/').pop()
  return last?.includes('.') ? decodeText(last) : undefined
}
