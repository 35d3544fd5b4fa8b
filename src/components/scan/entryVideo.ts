import { BASE_URL } from '@/config'
import { api } from '@/common/api'
import { wait } from '@/common/timing'
import { p } from '@/common/p'
import { onPhone } from '@/kit/device'
import { askModal, hideOverlay } from '@/kit/feedback'
import { recordVideo } from '@/kit/media'
import { isOnTop } from '@/kit/pages'
import { cameraAuthorized, openAppSettings } from '@/kit/permissions'
import { storage } from '@/kit/storage'
import { sendFile } from '../upload/sendFile'
import { qrTarget, type QrResolveAnswer } from './qrTarget'

const MOST_BYTES = 52428800
const NO_FILE = { path: '', size: 0 }

/** Records a registered worker's entry video and sends it where the code says. */
export async function uploadEntryVideo(code: QrResolveAnswer) {
  const id = Number(code.param_value)
  if (!id) return p.t('缺少入场登记信息')
  const company_id = Number(storage.get<{ GroupID?: number | string }>('info')?.GroupID)
  if (!company_id) return p.t('缺少公司信息')

  await p.checkPermissions(['CAMERA'], async () => {
    await wait(300)
    // A browser opens its camera only right after a tap, and the last one may be long ago.
    if (!onPhone() && !await askModal({ text: '请录制入场视频，最长60秒', confirmText: '开始录制' })) return
    const video = await record()
    if (!video) return
    if (!video.path) return p.t('未获取到视频文件')
    if (video.size > MOST_BYTES) return p.t('视频大小超过限制（最大 50M）')
    await send(video.path, uploadUrl(code), { id, company_id })
  }, '录制入场视频')
}

async function record() {
  try {
    const [video] = await recordVideo({ maxSeconds: 60, camera: 'back' })
    return video ?? NO_FILE
  } catch (failure) {
    const wasCancelled = String((failure as { errMsg?: string }).errMsg).includes('cancel')
    if (wasCancelled) return
    if (await cameraAuthorized()) return NO_FILE
    const agreed = await askModal({ title: '授权失败', text: '需要使用相机录制入场视频，请在设置中打开相机权限', cancelText: null })
    if (agreed) await openAppSettings()
  }
}

function uploadUrl(code: QrResolveAnswer) {
  const target = qrTarget(code)
  if (!target) return api.laborEntryUploadVideo()
  if (/^https?:\/\//i.test(target)) return target
  return BASE_URL + (target.startsWith('/') ? target : `/${target}`)
}

async function send(path: string, url: string, form: Record<string, number>) {
  const isStillHere = isOnTop()
  const showProgress = (percent: number) => { if (isStillHere()) p.l(`上传中...${percent}%`) }
  p.l('上传中...')
  const { result } = sendFile(path, { url, field: 'video', form, signed: true }, showProgress)
  const reply = await result.catch(() => undefined)
  hideOverlay()
  if (!reply) return p.t('上传失败，请检查网络')
  if (reply.statusCode !== 200) return p.t(`服务器返回错误-${reply.statusCode}`)
  if (!reply.answer) return p.t('上传失败，请重试')
  if (reply.accepted) p.t('上传成功', 'success')
  else p.t(reply.answer.message || '上传失败')
}
