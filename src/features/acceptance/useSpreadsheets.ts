import type { Id } from '@/common/answers'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { downloadUrl, fetchFile } from '@/common/exports'
import { p } from '@/common/p'
import { operationUrl } from '@/common/request'
import { once, wait } from '@/common/timing'
import { onPhone } from '@/kit/device'
import { openFile, saveFile } from '@/kit/files'
import { onShow } from '@/kit/pages'

/** Keeps the spreadsheets of documents on the phone and opens one after the other: the next whenever the user comes back. */
export function useSpreadsheets() {
  let unopened: { path: string; list: string | number }[] = []

  const openNext = once(async () => {
    do {
      const [file] = unopened
      if (!file) return
      await openFile(file.path)
      unopened = unopened.filter(other => other !== file)
      // A browser stays where it is, and there is no coming back.
    } while (!onPhone())
  })
  onShow(openNext)

  async function keep(id: Id) {
    await api.excelExaminedocuments({ id })
    return saveFile(await fetchFile(downloadUrl(operationUrl('excel/examinedocuments'), { id })))
  }

  return once(async (ids: readonly Id[], list: string | number) => {
    if (!ids.length) return
    // Whoever exports from a list again has seen enough of what came from it before.
    unopened = unopened.filter(file => file.list !== list)
    const files = await busy(Promise.allSettled(ids.map(keep)), '正在导出...')
    const saved = files.flatMap(file => (file.status === 'fulfilled' ? file.value : []))
    const failed = ids.length - saved.length
    p.t([saved.length && `${saved.length}个文件下载成功`, failed && `${failed}个文件下载失败`].filter(Boolean).join('，'))
    unopened = [...saved.map(path => ({ path, list })), ...unopened]
    await wait(800)
    await openNext()
  })
}
