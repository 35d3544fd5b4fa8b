import { registerPlugin } from '@capacitor/core'
import { downloadName, plainName, typeOf, uniqueName } from './fileNames'
import { nameAt, phoneUri, removeFile } from './files'
import { receiveFile, tellIfFull } from './filesOnPhone'
import type { Course, Download, FormRequest, Upload } from './http'

interface Order {
  url: string
  /** Where the file lies, or shall lie. */
  file: string
}

interface Answer {
  status: number
  type?: string
  disposition?: string
  body?: string
}

type Hear = (news: Answer | { loaded: number; total: number } | null, failure?: Error) => void

/** The app's own plugin, in `native/`: the bytes of a film never pass through the web view. */
interface FileTransfer {
  /** Sends `head`, the file and `tail` as one body. */
  upload(order: Order & { head: string; tail: string; headers: Record<string, string> }, hear: Hear): Promise<string>
  /** Writes down what comes, whatever its status. */
  download(order: Order, hear: Hear): Promise<string>
  abort(transfer: { id: string }): Promise<void>
}

const plugin = registerPlugin<FileTransfer>('FileTransfer')

export async function upload(request: FormRequest, course: Course): Promise<Upload> {
  const { type, head, tail } = formAround(request)
  const order = {
    url: fullUrl(request.url),
    file: await phoneUri(request.path),
    head,
    tail,
    headers: { ...request.headers, 'Content-Type': type },
  }
  const { status, body = '' } = await run(hear => plugin.upload(order, hear), course).finally(() => {
    // What lay in the web view's memory was written down for this alone.
    if (/^(blob|data):/.test(request.path)) removeFile(order.file).catch(() => {})
  })
  return { status, body }
}

export async function download(url: string, course: Course): Promise<Download> {
  const { uri, giveName } = await receiveFile()
  const { status, type = '', disposition } = await run(hear => plugin.download({ url: fullUrl(url), file: uri }, hear), course)
    .catch(tellIfFull)
  return { status, type, path: await giveName(plainName(downloadName(url, disposition, type))) }
}

/** The phone's network layer takes neither a relative address nor Chinese signs in it. */
const fullUrl = (url: string) => new URL(url, window.location.href).href

/** The body of a form, as a browser would write it, without the file itself. */
function formAround({ form, field, path, fileName = nameAt(path) }: FormRequest) {
  const boundary = `----Tandrel${uniqueName()}`
  const part = (name: string) => `--${boundary}\r\nContent-Disposition: form-data; name="${quotable(name)}"`
  return {
    type: `multipart/form-data; boundary=${boundary}`,
    head: [
      ...form.map(([name, text]) => `${part(name)}\r\n\r\n${text}\r\n`),
      `${part(field)}; filename="${quotable(fileName)}"\r\nContent-Type: ${typeOf(fileName) ?? 'application/octet-stream'}\r\n\r\n`,
    ].join(''),
    tail: `\r\n--${boundary}--\r\n`,
  }
}

const quotable = (name: string) => name.replace(/["\r\n]/g, encodeURIComponent)

const run = (start: (hear: Hear) => Promise<string>, { signal, onMove }: Course) => new Promise<Answer>((resolve, reject) => {
  if (signal.aborted) return
  const id = start((news, failure) => {
    if (!news) reject(failure)
    else if ('loaded' in news) onMove(news)
    else resolve(news)
  })
  id.catch(reject)
  signal.addEventListener('abort', () => id.then(id => plugin.abort({ id })).catch(() => {}))
})
