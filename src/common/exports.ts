import { nameAt, openFile, readFile, saveFile, tempFile } from '@/kit/files'
import { showToast } from '@/kit/feedback'
import { downloadFile, withQuery, type Download } from '@/kit/http'
import { busy } from './busy'
import { wait } from './timing'
import { endSession, hasExpired, operationUrl } from './request'
import { sessionToken } from './session'

/** The server refused the download; the message is its reason, if it gave one. */
export class DownloadRefused extends Error {}

/** Waits for a file. A refusal arrives as one too, often with HTTP status 200: it holds the server's usual answer. */
export async function expectFile(download: Promise<Download>): Promise<Download> {
  const token = sessionToken()
  const file = await download
  const answer = await answerIn(file)
  if (hasExpired(answer)) await endSession(token).catch((reason: string) => { throw new DownloadRefused(reason) })
  if (file.status !== 200 || answer) throw new DownloadRefused(answer?.message)
  return file
}

async function answerIn({ path, type }: Download): Promise<{ status: unknown; message?: string } | undefined> {
  if (!/json|text/.test(type)) return
  try {
    const body = JSON.parse(await (await readFile(path)).text())
    return body?.status === undefined ? undefined : body
  } catch {
    return undefined
  }
}

/** The address of a download with the session token. Parameters are plain values; they are encoded here. */
export const downloadUrl = (address: string, params: object = {}) =>
  withQuery(address, { token: sessionToken(), ...params })

interface Said {
  failed?: string
  /** In place of the server's own reason. */
  refused?: string
}

async function withFeedback<T>(work: Promise<T>, { failed = '导出失败', refused }: Said = {}): Promise<T> {
  try {
    return await busy(work, '正在导出...')
  } catch (error) {
    showToast((error instanceof DownloadRefused && (refused || error.message)) || failed)
    throw error
  }
}

/** The path of a file that has come. */
export const fetchFile = async (url: string) => (await expectFile(downloadFile(url).result)).path

/** Keeps a file on the phone and opens it `pause` ms later. */
async function keep(file: Promise<string>, pause = 800, said?: Said) {
  const path = await withFeedback(file.then(saveFile), said)
  showToast(`文件已保存：${nameAt(path)}`, { duration: 3000, mask: true })
  await wait(pause)
  await openFile(path)
}

/** Downloads a file, keeps it and opens it. */
export const saveExport = (url: string, pause?: number, said?: Said) => keep(fetchFile(url), pause, said)

/** Makes a file of a table that has come already. */
export const saveTable = (name: string, lines: readonly (readonly unknown[])[]) =>
  keep(Promise.resolve(tempFile(new Blob([toCsv(lines)], { type: 'text/csv' }), `${name}.csv`)))

/** Begins with the mark by which spreadsheets know Chinese. What people have written is never taken for a formula. */
const toCsv = (lines: readonly (readonly unknown[])[]) => '\uFEFF' + lines.map(cells => cells.map(cell =>
  `"${String(cell ?? '').replace(/"/g, '""').replace(/^(?=[=+@]|-(?!-$))/, '\'')}"`).join()).join('\r\n')

export const exports = (path: string, params?: object) => saveExport(downloadUrl(operationUrl(path), params))

/** Opens a document of the server without keeping it. */
export const openDocument = async (url: string) => openFile(await withFeedback(fetchFile(url), { failed: '文件打开失败' }))

/** Opens the export at a complete address without keeping it. */
export async function exportExcel(url: string) {
  const path = await withFeedback(fetchFile(url))
  showToast('导出成功')
  await openFile(path)
}
