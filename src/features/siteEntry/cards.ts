import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { p } from '@/common/p'
import { removeLocalFiles } from '@/components/upload/localFile'
import { photographPart } from '@/components/upload/photographPart'
import { sendFile } from '@/components/upload/sendFile'
import { saveFile } from '@/kit/files'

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

const CARD = { width: 600, height: 380, quality: 0.8, mostBytes: 5_242_880, tooLarge: '文件大小超过 5M' }

/** The card in a photo, in a file that outlasts the app; nothing when the user takes none. */
export async function photographCard() {
  const card = await photographPart(CARD)
  // Until the card is read the form takes no other photo; an overlay says so from the start.
  const kept = card && await busy(saveFile(card).catch(() => card), '识别中...')
  if (kept !== card) removeLocalFiles([card])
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
