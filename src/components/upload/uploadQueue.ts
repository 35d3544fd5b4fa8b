import { onScopeDispose, ref } from 'vue'
import { getImg } from '@/common/pictures'
import { onPhone } from '@/kit/device'
import { showToast } from '@/kit/feedback'
import type { TransportError } from '@/kit/http'
import { onConnected } from '@/kit/network'
import { buildUploadFileName, isUsableLocalFile, removeLocalFiles, unusable } from './localFile'
import { isSameFile, isSameList, toEntry, toMediaItem, type MediaItem, type UploadEntry } from './mediaItem'
import { sendFile, type UploadAnswer, type UploadReply, type UploadTarget } from './sendFile'

export interface QueueSettings {
  disabled?: boolean
  /** The upload address. */
  action: string
  /** The multipart field that carries the file. */
  name: string
  formData?: Record<string, unknown>
  header?: Record<string, string>
  /** Where the session token goes, unless the page has put it into `action` or `formData`. */
  token?: UploadTarget['token']
  signed?: boolean
  /** Where the answer's `data` has the file's address, a video's picture and a photo's small version. */
  resUrlKey: string
  coverUrlKey: string
  thumbUrlKey: string
  /** False, or a failure, passes the item over. */
  beforeUpload?: (position: number, items: UploadEntry[]) => unknown
}

/** A refused answer, a transfer that broke off, or a file that can't be sent. */
export type UploadFailure = Partial<UploadAnswer> & { errMsg?: string }

/**
 * A draft is stored a little later, and browsers take up to a minute to write that down. Had the system ended the app
 * before, the draft would still name the file on the phone. Whoever closes the app before leaves the file behind.
 */
const UNTIL_STORED_MS = onPhone() ? 5_000 : 60_000

interface QueueReports {
  /** The list as the page keeps it. */
  input(items: MediaItem[]): void
  progress(percent: number, item: UploadEntry): void
  success(answer: UploadAnswer, item: UploadEntry): void
  error(failure: UploadFailure, item: UploadEntry): void
  /** An attempt has ended, either way. */
  change(result: UploadReply | UploadFailure, item: UploadEntry): void
  /** Nothing is left to send. */
  uploaded(): void
  /** Whether the files of what isn't up yet stay when the page closes. */
  keepsFiles(): boolean
}

/** A hook says no with false or by failing. */
export const allows = async (hook: () => unknown) => {
  try {
    return await hook() !== false
  } catch {
    return false
  }
}

/**
 * Photos and videos on their way to the server, one after the other. An item stays in the list whatever happens to its
 * upload. What a lost connection broke off goes on by itself once that is back; the user tries anything else again.
 */
export function useUploadQueue(settings: QueueSettings, report: QueueReports) {
  const items = ref<UploadEntry[]>([])
  let working = false
  let isClosed = false
  let current: UploadEntry | undefined
  let abort = () => {}
  const brokenOff = new Set<UploadEntry>()
  /** Grows with all that may cut a connection which then still seems to last: another network, a phone put away. */
  let cuts = 0

  const tellPage = () => report.input(items.value.map(toMediaItem))

  /** Sends what isn't up yet; while an upload runs, it joins the queue. */
  function send(wanted = items.value) {
    if (settings.disabled || isClosed) return
    const open = wanted.filter(item => item.progress < 100 && item !== current)
    const hasAddress = settings.action !== ''
    for (const item of open) Object.assign(item, { waiting: hasAddress, error: !hasAddress })
    if (open.length && !hasAddress) showToast('请配置上传地址')
    else void work()
  }

  async function work() {
    if (working) return
    working = true
    for (current = next(); current; current = next()) {
      const position = items.value.indexOf(current)
      current.waiting = false
      if (await allows(() => settings.beforeUpload?.(position, items.value))) await attempt(current)
    }
    working = false
    report.uploaded()
  }

  const next = () => items.value.find(({ waiting }) => waiting)

  async function attempt(item: UploadEntry) {
    const canGo = await isUsableLocalFile(item.url)
    if (!items.value.includes(item)) return
    if (!canGo) return fail(item, { message: unusable(item.type) })

    brokenOff.delete(item)
    const cutsBefore = cuts
    // Seen to have begun.
    item.progress = 1
    const { action: url, name: field, formData: form, header: headers, token, signed } = settings
    const target = { url, field, form, headers, token, signed, fileName: buildUploadFileName(item.url, item.type) }
    const transfer = sendFile(item.url, target, percent => {
      if (!percent) return
      // All sent isn't accepted yet.
      item.progress = Math.min(percent, 99)
      report.progress(percent, item)
    })
    abort = transfer.abort
    const result = await transfer.result.catch(({ errMsg }: TransportError) => ({ errMsg }))
    if (!items.value.includes(item)) return

    if (!('accepted' in result)) {
      if (cuts > cutsBefore) return void Object.assign(item, { progress: 0, waiting: true })
      // Where nothing moves at all each of the others would wait as long, and the form with them.
      const others = result.errMsg.endsWith('timeout') ? items.value.filter(({ waiting }) => waiting) : []
      for (const stuck of [item, ...others]) {
        brokenOff.add(stuck)
        Object.assign(stuck, { waiting: false, error: true })
      }
      fail(item, result)
    }
    else if (!result.accepted) fail(item, result.answer ?? {})
    // Without an id no form could name the file.
    else if (!result.answer?.data?.xfileid) fail(item, {})
    else accept(item, result.answer)
    report.change(result, item)
  }

  function accept(item: UploadEntry, answer: UploadAnswer) {
    const { resUrlKey, coverUrlKey, thumbUrlKey } = settings
    const addresses = answer.data as Record<string, string | undefined>
    const addressAt = (key: string) => addresses[key] && getImg(addresses[key])
    const isVideo = item.type === 'video'
    const local = [item.url, item.cover]

    item.fullUrl = addressAt(resUrlKey)
    item.url = (!isVideo && addressAt(thumbUrlKey)) || item.fullUrl || item.url
    item.cover = (isVideo && addressAt(coverUrlKey)) || item.cover
    Object.assign(item, { id: answer.data!.xfileid, progress: 100, response: answer })
    tellPage()
    setTimeout(removeLocalFiles, UNTIL_STORED_MS, local.filter(path => path !== item.url && path !== item.cover))
    report.success(answer, item)
  }

  function fail(item: UploadEntry, failure: UploadFailure) {
    Object.assign(item, { id: null, progress: 0, error: true, response: null })
    tellPage()
    report.error(failure, item)
  }

  function remove(item: UploadEntry) {
    items.value.splice(items.value.indexOf(item), 1)
    leave([item])
    tellPage()
  }

  function clear() {
    leave(items.value.splice(0))
    tellPage()
  }

  /** Takes over the list that the page sets; what is still in it goes on undisturbed. */
  function take(list: readonly MediaItem[]) {
    if (isSameList(list, items.value)) return
    const before = [...items.value]
    const known = new Set(before)
    items.value = list.map(given => {
      const index = before.findIndex(item => isSameFile(item, given))
      if (index < 0) return toEntry(given)
      const { type, remark, cover } = toEntry(given)
      return Object.assign(before.splice(index, 1)[0]!, { type, remark, cover })
    })
    leave(before)
    // Photos of a draft set out once more, whether they had failed or were on their way when it was kept.
    const unsent = items.value.filter((item, index) => item.error && list[index]!.status && !known.has(item))
    if (unsent.length) send(unsent)
    if (list.some(({ status }, index) => status && status !== toMediaItem(items.value[index]!).status)) tellPage()
  }

  function leave(gone: UploadEntry[]) {
    if (current && gone.includes(current)) abort()
    if (isClosed && report.keepsFiles()) return
    const needed = items.value.flatMap(({ url, cover }) => [url, cover])
    removeLocalFiles(gone.flatMap(({ url, cover }) => [url, cover]).filter(path => !needed.includes(path)))
  }

  /** Sends again what a lost connection broke off: the phone is in use again, or has a network. */
  function goOn() {
    cuts++
    const open = items.value.filter(item => brokenOff.has(item))
    if (open.length) send(open)
  }

  onScopeDispose(onConnected(goOn))
  onScopeDispose(() => {
    isClosed = true
    leave(items.value.splice(0))
  })

  function add(item: UploadEntry) {
    if (isClosed) {
      // It was compressed until now, and no draft names it.
      removeLocalFiles([item.url, item.cover])
      return item
    }
    items.value.push(item)
    return items.value[items.value.length - 1]!
  }

  return { items, add, send, goOn, remove, clear, take, tellPage }
}
