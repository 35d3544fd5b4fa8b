import { ref } from 'vue'
import { DownloadRefused, expectFile } from '@/common/exports'
import { wait } from '@/common/timing'
import { device } from '@/kit/device'
import { askModal, showToast } from '@/kit/feedback'
import { nameAt, openFile, saveFile } from '@/kit/files'
import { downloadFile, type Download, type Transfer } from '@/kit/http'
import { grantedPermissions, requestPermissions } from '@/kit/permissions'

/** Downloads one file in sight of the user, who then decides whether to keep it. */
export function useDownload() {
  const visible = ref(false)
  const percentage = ref(1)
  const saveShow = ref(false)
  let download: Transfer<Download> | undefined
  let path = ''

  async function start(url: string) {
    if (!url) return showToast('无下载链接')
    percentage.value = 1
    visible.value = true
    const current = download = downloadFile(url, { onProgress: percent => { percentage.value = Math.max(1, percent) } })
    try {
      path = (await expectFile(current.result)).path
      // The full bar is seen for a moment.
      await wait(300)
      saveShow.value = visible.value
    } catch (error) {
      if (visible.value) showToast((error instanceof DownloadRefused && error.message) || '下载失败')
    }
    if (current === download) visible.value = false
  }

  async function cancel() {
    if (!await askModal({ text: '确定要取消下载吗？' })) return
    visible.value = false
    saveShow.value = false
    download?.abort()
  }

  async function save() {
    if (!await mayStore()) return
    const saved = await saveFile(path).catch(() => showToast('保存失败，请重试'))
    if (!saved) return
    showToast(`保存成功-${nameAt(saved)}`, { duration: 2000 })
    await openFile(saved)
  }

  async function mayStore() {
    const { WRITE_EXTERNAL_STORAGE: isGranted } = await grantedPermissions(['WRITE_EXTERNAL_STORAGE'])
    if (isGranted) return true
    const text = `"${device.appName}"需要访问您的存储权限，用于保存下载的文件等`
    if (!await askModal({ title: '权限说明', text })) {
      saveShow.value = true
      return false
    }
    const answers = await requestPermissions(['WRITE_EXTERNAL_STORAGE'])
    if (!answers.WRITE_EXTERNAL_STORAGE) showToast('授权失败，请前往设置开启存储权限')
    return answers.WRITE_EXTERNAL_STORAGE
  }

  return { visible, percentage, saveShow, start, cancel, save }
}
