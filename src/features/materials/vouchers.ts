import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'

/** A remark and photos, which prove what was delivered, received or bought. */
export interface VoucherForm {
  remark: string
  photos: MediaItem[]
}

/** As records carry it. */
export interface Voucher {
  remark?: string
  file?: { url: string; content?: string }[] | null
}

export const beginVoucher = (): VoucherForm => ({ remark: '', photos: [] })

export const voucherFields = ({ remark, photos }: VoucherForm) => ({ remark, xfileid: photoIds(photos) })

/** Each photo that the server has brings its caption. */
export const captionedFields = (voucher: VoucherForm) => {
  const sent = voucher.photos.filter(({ id }) => id)
  return { ...voucherFields({ ...voucher, photos: sent }), contents: sent.map(({ remark }) => remark ?? '') }
}
