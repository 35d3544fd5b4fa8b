import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { failText } from '@/common/locate'
import type { MapPoint } from '@/common/location'
import { p } from '@/common/p'
import { isAllowed } from '@/common/permissions'
import type { Answer } from '@/common/request'
import { sessionToken } from '@/common/session'
import { withTimeout } from '@/common/timing'
import { askModal } from '@/kit/feedback'
import { TransportError } from '@/kit/http'
import { sendFile } from '../upload/sendFile'

const LOCATION_MS = 20000
const LOCATION_FAILED = '获取定位失败，请检查系统定位是否开启或定位信号较弱'

interface TeamSignStatus {
  /** Why the worker may not sign in. */
  entry_deny?: string
  in_shift?: number
  notice?: string
  need_signature?: number
}

export interface SignedAnswer {
  is_cross_company?: number
  belong_company_name?: string
}

interface TeamSignEvents {
  /** The page shows a signature pad and passes its picture to `sign`. */
  requestSignature(): void
  signed(answer: SignedAnswer): void
}

const notice = (text: string, title?: string) => askModal({ title, text, cancelText: null })

export type TeamSign = ReturnType<typeof useTeamSign>

/** Signs a worker in on the code that a team leader shows. */
export function useTeamSign({ requestSignature, signed }: TeamSignEvents) {
  let qrId = 0
  let signatureUrl = ''
  let submitting = false
  /** The code on which the last sign-in got no answer: it may have succeeded. */
  let unansweredId = 0

  function start(id: number) {
    if (!id) return p.t('无效二维码')
    qrId = id
    return check()
  }

  /** `refusal`: the server has just refused for want of a signature. */
  async function check(refusal?: string) {
    signatureUrl = ''
    const answer = await busy(api.teamSignStatus<TeamSignStatus>({ qr_id: qrId }), '识别中...').catch((failure: unknown) => {
      p.t(failText(failure, '签到失败，请重试'), 'none', 2000)
    })
    if (!answer) return

    const { entry_deny, in_shift, notice: reminder, need_signature } = answer.data ?? {}
    if (entry_deny) await notice(entry_deny)
    // Told to sign out first, they would do so, and lose the hours from then on.
    else if (Number(in_shift) === 1 && unansweredId === qrId) welcome()
    else if (Number(in_shift) === 1) await notice(reminder || '你还没有签退，请先签退')
    else if (Number(need_signature) === 1) requestSignature()
    // Checking and posting again would go on for ever.
    else if (refusal) p.t(refusal, 'none', 2000)
    else await submit()
  }

  /** Takes the picture of the drawn signature. */
  async function sign(path: string) {
    if (!sessionToken()) return p.t('登录已过期，请重新登录后再试')
    const upload = sendFile(path, { url: api.xfile_upload(), token: 'query', signed: true })
    const reply = await busy(upload.result, '签名上传中...').catch(() => undefined)
    if (!reply) return p.t('签名上传失败，请检查网络')
    if (!reply.accepted || !reply.answer?.data?.url) return p.t(reply.answer?.message || '签名上传失败，请重试')
    signatureUrl = reply.answer.data.url
    p.t('签名成功', 'success')
    await submit()
  }

  async function submit() {
    if (submitting) return
    submitting = true
    const here = isAllowed(['ACCESS_FINE_LOCATION'], '签到、签退等记录地点').then(locate)
    const signIn = withTimeout(here, LOCATION_MS, '获取定位超时，请到室外空旷处重试')
      .then(post, (failure: unknown) => p.t(failText(failure, LOCATION_FAILED), 'none', 2000))
    const refusal = await busy(signIn, '签到中...')
    submitting = false
    if (refusal) await check(refusal)
  }

  async function locate(mayLocate: boolean): Promise<MapPoint> {
    if (!mayLocate) throw new Error(LOCATION_FAILED)
    return p.location({ highAccuracyExpireTime: 10000 })
  }

  /** Gives the server's words when it refuses for want of a signature. */
  async function post({ latitude, longitude }: MapPoint) {
    try {
      const answer = await api.teamSignAddpost<SignedAnswer>({ qr_id: qrId, latitude, longitude, signature_url: signatureUrl })
      welcome(answer)
    } catch (failure) {
      if (failure instanceof TransportError) unansweredId = qrId
      if (typeof failure === 'string' && failure.includes('签名')) return failure
      p.t(failText(failure, '签到失败，请重试'), 'none', 2000)
    }
  }

  function welcome({ data, message }: Partial<Answer<SignedAnswer>> = {}) {
    unansweredId = 0
    signed(data ?? {})
    if (Number(data?.is_cross_company) !== 1) return p.t(message || '签到成功', 'none', 1500, true)
    const company = data?.belong_company_name || '其他公司'
    void notice(`本次工时已归属【${company}】，请切换身份后到「我的工时」查看`, '签到成功')
  }

  return { start, sign }
}
