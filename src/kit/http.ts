import { asTexts } from './address'
import { onPhone } from './device'
import { PhoneError } from './phoneError'

const NETWORK_TIMEOUT = 120000

/** No HTTP answer came: no network, a time-out, an interrupted transfer. */
export class TransportError extends PhoneError {}

interface HttpRequest {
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
export function sendRequest({ url, method, data = {}, headers, timeout }: HttpRequest): Promise<HttpAnswer> {
  return attempt('request', async ({ signal }) => {
    const response = method === 'GET'
      ? await fetch(withQuery(url, data), { headers, signal })
      : await fetch(url, {
          method,
          headers: { 'Content-Type': 'application/json', ...headers },
          body: JSON.stringify(data),
          signal,
        })
    return { status: response.status, body: parseBody(await response.text()) }
  }, { timeout }).result
}

export function withQuery(url: string, data: object) {
  const pairs = Object.entries(asTexts(data)).map(([name, text]) => `${encodeURIComponent(name)}=${encodeURIComponent(text)}`)
  if (!pairs.length) return url
  return `${url}${url.includes('?') ? '&' : '?'}${pairs.join('&')}`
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

interface UploadRequest {
  url: string
  path: string
  /** The multipart field that carries the file. */
  field?: string
  fileName?: string
  form?: object
  headers?: Record<string, string>
  onProgress?: (percent: number) => void
}

export interface Upload {
  status: number
  body: string
}

export interface Download {
  status: number
  /** A temporary file: it lasts until the app closes. */
  path: string
  type: string
}

/** A form as it goes out: every value has become a text. */
export type FormRequest = Omit<UploadRequest, 'form' | 'onProgress'> & { field: string; form: [name: string, text: string][] }

const mover = () => (onPhone() ? import('./httpOnPhone') : import('./httpInBrowser'))

export function uploadFile({ form = {}, field = 'file', onProgress, ...request }: UploadRequest): Transfer<Upload> {
  return attempt('upload', async course => {
    const { upload } = await mover()
    return upload({ ...request, field, form: Object.entries(asTexts(form)) }, course)
  }, { onProgress })
}

export function downloadFile(url: string, { onProgress }: Pick<UploadRequest, 'onProgress'> = {}): Transfer<Download> {
  return attempt('download', async course => {
    const { download } = await mover()
    return download(url, course)
  }, { onProgress })
}

/** What the work on a transfer heeds and tells. */
export interface Course {
  signal: AbortSignal
  /** `total` is 0 or less when nobody knows it. */
  onMove: (progress: { loaded: number; total: number }) => void
}

/**
 * Ends by its own clock once nothing has moved for so long, since a phone's network layer may know no time-out and hear
 * no signal. A film on a slow line may take longer.
 */
function attempt<T>(
  kind: string,
  work: (course: Course) => Promise<T>,
  { timeout = NETWORK_TIMEOUT, onProgress }: Pick<HttpRequest, 'timeout'> & Pick<UploadRequest, 'onProgress'>,
): Transfer<T> {
  const stop = new AbortController()
  let end!: (reason: string) => void
  const ended = new Promise<never>((_, reject) => {
    end = reason => {
      reject(new TransportError(`${kind}:fail ${reason}`))
      stop.abort()
    }
  })
  let clock = setTimeout(end, timeout, 'timeout')

  const done = work({
    signal: stop.signal,
    onMove({ loaded, total }) {
      if (stop.signal.aborted) return
      clearTimeout(clock)
      clock = setTimeout(end, timeout, 'timeout')
      onProgress?.(total > 0 ? Math.floor((loaded / total) * 100) : 0)
    },
  }).catch(error => {
    throw error instanceof PhoneError ? error : new TransportError(`${kind}:fail ${error?.message ?? error}`)
  })
  return { result: Promise.race([done, ended]).finally(() => clearTimeout(clock)), abort: () => end('abort') }
}
