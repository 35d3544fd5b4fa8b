import { device } from '@/kit/device'
import { askModal, showToast } from '@/kit/feedback'
import { grantedPermissions, openAppSettings, requestPermissions, type PermissionName } from '@/kit/permissions'

const permissions: Record<PermissionName, { label: string; purpose: string }> = {
  CAMERA: { label: '相机', purpose: '拍照、扫码' },
  READ_EXTERNAL_STORAGE: { label: '读取内存', purpose: '选择照片、识别二维码图片' },
  WRITE_EXTERNAL_STORAGE: { label: '写入内存', purpose: '缓存未上传成功的图片/视频，方便下次继续编辑' },
  READ_CONTACTS: { label: '通讯录', purpose: '帮助你快速选择联系人并完善相关信息，本应用需要访问你的通讯录。' },
  ACCESS_FINE_LOCATION: { label: '位置', purpose: '获取您的位置信息。' },
  CALL_PHONE: { label: '电话', purpose: '拨打他人电话' },
  RECORD_AUDIO: { label: '麦克风', purpose: '录制班前讲话等语音内容' },
}

const labels = (names: PermissionName[]) => names.map(name => permissions[name].label).join('、')

const asking = new Map<string, Promise<boolean>>()

/** Whether the phone allows all of `names`; asks the user, after telling what they are for. */
export function isAllowed(names: PermissionName[], purpose = '') {
  const question = names.join()
  // Whoever asks meanwhile gets the same answer.
  const answer = asking.get(question) ?? ask(names, purpose).finally(() => asking.delete(question))
  asking.set(question, answer)
  return answer
}

/** Runs `onGranted` once the phone allows all of `names`. */
export async function checkPermissions(names: PermissionName[], onGranted: () => unknown, purpose?: string) {
  if (await isAllowed(names, purpose)) await onGranted()
}

async function ask(names: PermissionName[], purpose: string) {
  const granted = await grantedPermissions(names)
  if (names.every(name => granted[name])) return true

  const reason = purpose || names.map(name => permissions[name].purpose).join('、')
  const agreed = await askModal({
    title: '权限说明',
    text: `"${device.appName}"需要访问您的${labels(names)}权限，用于${reason}`,
  })
  if (!agreed) return false

  const answers = await requestPermissions(names).catch(() => null)
  const refused = names.filter(name => !answers?.[name])
  if (!refused.length) return true
  // Where the phone gives only a rough position, its settings show that as allowed.
  const exactly = refused.includes('ACCESS_FINE_LOCATION') ? '使用精确位置' : ''
  const text = `${labels(refused)}权限获取失败，请在系统设置中允许${exactly}`
  // A phone that has been told no twice never asks again.
  if (!answers) showToast('请求权限失败')
  else if (await askModal({ text, confirmText: '去设置' })) await openAppSettings()
  return false
}
