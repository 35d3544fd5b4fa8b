import { showOverlay, showToast, type ToastOptions } from '@/kit/feedback'
import { pageBelow } from '@/kit/pages'
import { showPictures } from '@/kit/pictures'
import { setBadgeNumber } from './badge'
import { downloadUrl, exports } from './exports'
import * as format from './format'
import { amapText, coordtransform, getDistance, location, normalizeAmapAddress, regeo } from './location'
import { checkPermissions } from './permissions'
import { getImg, seeRemark } from './pictures'
import { operationUrl } from './request'
import { HandleInterfaceParameters } from './signing'
import { debounce, useDoubleClick } from './timing'

/** The common helpers, under the names that every page knows. */
export const p = {
  ...format,
  debounce,
  useDoubleClick,
  HandleInterfaceParameters,

  location,
  coordtransform,
  regeo,
  normalizeAmapAddress,
  amapText,
  getDistance,

  /** The loading overlay, until the function is called that it answers; `busy` does both. */
  l: (text?: string) => showOverlay(text || undefined),
  t: (title: string, icon?: ToastOptions['icon'] | '', duration?: number, mask?: boolean) =>
    showToast(title, { icon: icon || 'none', duration: duration || 1500, mask: mask === true }),
  checkPermissions,
  setBadgeNumber,
  getImg,
  openImgs: (list: { url: string }[], current = 0) => showPictures(list.map(({ url }) => getImg(url)), current),
  seeRemark,
  /** The address for direct uploads. */
  getAction: (path: string) => downloadUrl(operationUrl(path)),
  exports,
  beforePage: pageBelow,
}
