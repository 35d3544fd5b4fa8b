/*
 * Takes a worker from a resolved code to an uploaded video: the ids are checked first, then come
 * permission, recording within the limits, and sending. Recording and sending each call themselves
 * again when the user confirms a dialog. A rejected film is removed where it is rejected; an
 * accepted one belongs to the caller, which removes it after sending.
 */
import { ref } from 'vue'
import { BASE_URL } from '@/config'
import type { Id } from '@/common/answers'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { wait } from '@/common/timing'
import { p } from '@/common/p'
import { askModal } from '@/kit/feedback'
import { fileSize } from '@/kit/files'
import { compressVideo, recordVideo } from '@/kit/media'
import { cameraAuthorized, openAppSettings } from '@/kit/permissions'
import { storage } from '@/kit/storage'
import { removeLocalFiles } from '../upload/localFile'
import { sendFile, type UploadReply } from '../upload/sendFile'
import { qrTarget, type QrResolveAnswer } from './qrTarget'

const MOST_SECONDS = 60
const MOST_BYTES = 52428800

/** Records a registered worker's entry video and sends it where the code says. */
export async function uploadEntryVideo(code: QrResolveAnswer) {
  const id = Number(code.param_value)
  // A missing or non-numeric value gives NaN and an empty one gives 0, so all of these stop here.
  if (!id) return p.t('缺少入场登记信息')
  const company_id = Number(storage.get<{ GroupID?: Id }>('info')?.GroupID)
  if (!company_id) return p.t('缺少公司信息')

  await p.checkPermissions(['CAMERA'], async () => {
    await wait(300)
    const video = await record()
    if (!video) return
    await send(video, uploadUrl(code), { id, company_id })
    // Has to wait until send returns, because each retry in there needs the file again.
    removeLocalFiles([video])
  }, '录制入场视频')
}

/** A film that can be sent. After one that can't, the recorder opens again if the user wants. */
async function record(): Promise<string | undefined> {
  const film = await recordVideo(MOST_SECONDS).catch(explain)
  if (!film) return
  // Fractions are dropped, so 60.9 seconds passes and 61 doesn't; an unknown duration counts as 0
  // and passes.
  const isTooLong = Math.floor(film.duration ?? 0) > MOST_SECONDS
  const small = isTooLong ? film.path : await busy(compressVideo(film.path), '压缩中...')
  // When both paths are equal, as for a film that is too long, removing it here would delete the
  // file still in use.
  if (small !== film.path) removeLocalFiles([film.path])
  const fault = isTooLong ? `视频最长${MOST_SECONDS}秒` : await faultOf(small)
  if (!fault) return small
  removeLocalFiles([small])
  return await askModal({ text: fault, confirmText: '重新录制' }) ? record() : undefined
}

async function faultOf(path: string) {
  // A size that can't be read counts as 0 and is reported like an empty file.
  const size = await fileSize(path).catch(() => 0)
  if (!size) return '未获取到视频文件'
  if (size > MOST_BYTES) return '视频大小超过限制（最大 50M）'
}

/** Why there is no film, unless the user wanted none. */
async function explain(failure: { errMsg?: string }) {
  if (failure.errMsg?.includes('cancel')) return
  if (await cameraAuthorized()) return p.t('未获取到视频文件')
  const text = '需要使用相机录制入场视频，请在设置中打开相机权限'
  if (await askModal({ title: '授权失败', text, cancelText: null })) await openAppSettings()
}

/**
 * Both 'a/b' and '/a/b' give BASE_URL followed by '/a/b'; a code that names no target leads to the
 * standard endpoint.
 */
function uploadUrl(code: QrResolveAnswer) {
  const target = qrTarget(code)
  if (!target) return api.laborEntryUploadVideo()
  if (/^https?:\/\//i.test(target)) return target
  return BASE_URL + (target.startsWith('/') ? target : `/${target}`)
}

/** Nobody should have to film again because the network failed. */
async function send(path: string, url: string, form: Record<string, number>): Promise<void> {
  const percent = ref(0)
  const { result } = sendFile(path, { url, field: 'video', form, signed: true }, sent => { percent.value = sent })
  // The label is a function, so it reads percent whenever it is called. A failed transfer becomes
  // undefined, which reasonOf words as a network failure.
  const reply = await busy(result, () => `上传中...${percent.value}%`).catch(() => undefined)
  if (reply?.statusCode === 200 && reply.accepted) return p.t('上传成功', 'success')
  if (await askModal({ text: reasonOf(reply), confirmText: '重新上传' })) await send(path, url, form)
}

function reasonOf(reply?: UploadReply) {
  if (!reply) return '上传失败，请检查网络'
  if (reply.statusCode !== 200) return `服务器返回错误-${reply.statusCode}`
  return reply.answer ? reply.answer.message || '上传失败' : '上传失败，请重试'
}
