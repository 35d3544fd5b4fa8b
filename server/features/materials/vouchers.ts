/*
 * Turns the remark, files and captions of a request into a voucher to be stored, and a stored
 * voucher into the answer's form, where each file id becomes a URL.
 */
import type { Params } from '../../params'
import { one, type State } from '../../state'
import { attachedFiles } from '../account/files'

/** What proves a delivery or receipt: a remark, and photos with a caption each. */
export interface Voucher {
  remark: string
  photos: { fileId: number; caption: string }[]
}

export function voucherIn(state: State, params: Params): Voucher {
  // Captions belong to files by position: with three files and two captions, the third gets an
  // empty one.
  const captions = params.list<string>('contents', [])
  return {
    remark: params.text('remark', ''),
    photos: attachedFiles(state, params).map((fileId, index) => ({ fileId, caption: captions[index] ?? '' })),
  }
}

export const showVoucher = (state: State, { remark, photos }: Voucher) =>
  ({ remark, file: photos.map(({ fileId, caption }) => ({ url: one(state.files, fileId).url, content: caption })) })
