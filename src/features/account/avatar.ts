import { settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import { getImg } from '@/common/pictures'
import { p } from '@/common/p'
import { save } from '@/common/saving'
import { removeLocalFiles, unusable } from '@/components/upload/localFile'
import { compressImage } from '@/components/upload/watermark/redrawPhoto'
import { chooseAction, showToast } from '@/kit/feedback'
import { dataAddress, readFile, saveToAlbum } from '@/kit/files'
import { pickPhotos } from '@/kit/media'
import { showPictures } from '@/kit/pictures'

export const DEFAULT_AVATAR = '/static/img/default-avtor.png'

export const avatarUrl = (path?: string) => (path ? getImg(path) : DEFAULT_AVATAR)

/** Lets the user pick a new picture; `onChanged` gets its address once the server has it. */
export function changeAvatar(purpose: string, onChanged: (url: string) => void) {
  return p.checkPermissions(['CAMERA', 'READ_EXTERNAL_STORAGE'], async () => {
    const [photo] = await pickPhotos({ count: 1, sources: ['camera', 'album'] })
    if (!photo) return
    // Some phones keep photos in a format that web views can't read.
    const small = await compressImage(photo.path, { maxSide: 640 }).catch(() => undefined)
    if (!small) return p.t(unusable('image'))
    const pictrue = await dataAddress(await readFile(small))
    removeLocalFiles([photo.path, small])
    const { url } = settingsOf(await save(() => api.updateHeader<{ url: string }>({ pictrue })))
    onChanged(url ? avatarUrl(url) : pictrue)
  }, purpose)
}

export function previewAvatar(url: string, purpose: string) {
  showPictures([url], 0, {
    async onLongPress() {
      await chooseAction(['保存图片'])
      await p.checkPermissions(['WRITE_EXTERNAL_STORAGE'], async () => {
        await saveToAlbum(url)
        showToast('图片保存成功，请到手机相册查看', { position: 'bottom' })
      }, purpose)
    },
  })
}
