import { isSet, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { locate } from '@/common/locate'
import { newCanvas, openPicture } from '@/kit/canvas'
import { tempFile } from '@/kit/files'

/** The code on which a leader's crew signs in. */
export interface TeamQrInfo {
  /** The picture of the code, once there is one. */
  qr_base64?: string
  business_name?: string
  need_signature?: Numeric
  auto_sign?: Numeric
}

/** Somebody who has signed in on the code and not yet out. */
export interface OpenSignIn {
  signed_id: Id
  /** 0 for somebody without an account. */
  worker_user_id?: number
  name?: string
  position?: string
  siged_time?: string
}

export const findPlace = () => locate({
  purpose: '生成考勤码需要定位', limit: 20000, late: '获取定位超时，请到室外空旷处重试', highAccuracyExpireTime: 10000,
})
type Place = Awaited<ReturnType<typeof findPlace>>

export const readCode = async (place: Place, isRenewed: boolean, loading = {}) =>
  settingsOf(await api.teamSignQrGenerate<TeamQrInfo>({ ...place, ...(isRenewed && { refresh: 1 }) }, loading))

/** The code as a PNG file, however the server has drawn it. */
export async function codeFile(address: string) {
  const picture = await openPicture(await (await fetch(address)).blob())
  const { pen, toBlob } = newCanvas(picture)
  pen.drawImage(picture, 0, 0)
  return tempFile(await toBlob('image/png', 1), 'team_sign_qr.png')
}

export const listOpen = async (loading: { isSilent?: boolean }) =>
  settingsOf(await api.teamSignList<{ open?: OpenSignIn[] }>({}, loading)).open ?? []

/** What the server has settled on. */
export async function setSignature(isNeeded: boolean) {
  const { need_signature } = settingsOf(await api.teamSignQrSignature<TeamQrInfo>({ need_signature: isNeeded ? 1 : 0 }))
  return isSet(need_signature)
}
export async function setAutoSign(isOn: boolean) {
  const { auto_sign } = settingsOf(await api.teamSignQrAutoSign<TeamQrInfo>({ auto_sign: isOn ? 1 : 0 }))
  return isSet(auto_sign)
}

export const tellPresence = (isOnline: boolean) =>
  api.teamSignQrPresence({ online: isOnline ? 1 : 0 }, { isSilent: true }).catch(() => {})
