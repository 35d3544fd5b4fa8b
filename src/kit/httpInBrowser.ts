import { downloadName } from './fileNames'
import { readFile, tempFile } from './files'
import type { Course, Download, FormRequest, Upload } from './http'

export async function upload({ url, path, field, fileName, form, headers = {} }: FormRequest, course: Course): Promise<Upload> {
  const file = await readFile(path)
  const body = new FormData()
  for (const [name, text] of form) body.append(name, text)
  body.append(field, file, fileName ?? file.name)

  const call = new XMLHttpRequest()
  call.open('POST', url)
  for (const [name, value] of Object.entries(headers)) call.setRequestHeader(name, value)
  call.upload.onprogress = course.onMove
  await send(call, course.signal, body)
  return { status: call.status, body: call.responseText }
}

export async function download(url: string, course: Course): Promise<Download> {
  const call = new XMLHttpRequest()
  call.open('GET', url)
  call.responseType = 'blob'
  call.onprogress = course.onMove
  await send(call, course.signal)
  const file = call.response as Blob
  const name = downloadName(url, call.getResponseHeader('Content-Disposition'), file.type)
  return { status: call.status, type: file.type, path: tempFile(file, name) }
}

const send = (call: XMLHttpRequest, signal: AbortSignal, body?: FormData) => new Promise<void>((resolve, reject) => {
  if (signal.aborted) return
  signal.addEventListener('abort', () => call.abort())
  call.onload = () => resolve()
  call.onerror = () => reject(new Error('network'))
  call.send(body)
})
