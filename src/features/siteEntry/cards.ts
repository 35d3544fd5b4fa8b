import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { p } from '@/common/p'
import { removeLocalFiles } from '@/components/upload/localFile'
import { sendFile } from '@/components/upload/sendFile'
import { compressImage } from '@/components/upload/watermark/redrawPhoto'
import { fileSize, saveFile } from '@/kit/files'
import { pickPhotos } from '@/kit/media'
import { thisPage } from '@/kit/pages'
import { cropPicture } from '@/kit/pictures'

/** Both sides of the identity card, and the bank card. */
export type CardSide = 'front' | 'back' | 'bank'

/** What the server reads from a card. */
export interface CardAnswer {
  cropped_url?: string
  original_url?: string
  name?: string
  gender?: string
  id_number?: string
  nationality?: string
  nation?: string
  address?: string
  bank_card_no?: string
  bank_name?: string
}

const MOST_BYTES = 5_242_880
/** A cheap phone moves a photo of this size smoothly, and the card in it is still sharp. */
const LIMITS = { maxSide: 2000 }
const CARD = { width: 600, height: 380, quality: 0.8 }

/** The card in a photo, in a file that outlasts the app; nothing when the user takes none. */
export async function photographCard() {
  const [photo] = await pickPhotos({ count: 1, sources: ['camera', 'album'] }).catch(() => [])
  if (!photo) return
  const page = thisPage()
  const small = await busy(compressImage(photo.path, LIMITS).catch(() => photo.path), '处理中...')
  // The server may know a format that the phone can't draw.
  const card = page.isOnTop() ? await cropPicture(small, CARD).catch(() => small) : undefined
  const isTooLarge = card !== undefined && await fileSize(card).catch(() => 0) > MOST_BYTES
  const kept = card && !isTooLarge ? await saveFile(card).catch(() => card) : undefined
  removeLocalFiles([photo.path, small, card].filter(file => file !== kept))
  if (isTooLarge) p.t('文件大小超过 5M')
  return kept
}

/**
 * Has the server read a card. Says why when it doesn't: `refused` when another photo is needed, `lost` when the same one
 * can be sent again.
 */
export async function recogniseCard(side: CardSide, path: string, company_id: number): Promise<CardAnswer | 'refused' | 'lost'> {
  const url = side === 'bank' ? api.bankcardRecognize() : api.idcardRecognize()
  const upload = sendFile<CardAnswer>(path, { url, form: { company_id }, signed: true })
  const reply = await busy(upload.result, '识别中...').catch(() => undefined)
  const card = reply?.answer?.data
  if (reply?.statusCode === 200 && reply.accepted && card && Object.keys(card).length) return card
  if (reply?.statusCode === 200 && reply.answer && !reply.accepted) {
    p.t(reply.answer.message || '识别失败')
    return 'refused'
  }
  p.t(!reply ? '识别失败，请检查网络' : reply.statusCode !== 200 ? `服务器返回错误-${reply.statusCode}` : '识别失败，请重试')
  return 'lost'
}
