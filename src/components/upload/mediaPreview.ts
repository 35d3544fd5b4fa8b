import { ref } from 'vue'
import { fileUrl } from '@/kit/files'
import { showPictures } from '@/kit/pictures'
import type { MediaItem } from './mediaItem'

/** Opens an item of a grid: all its photos to swipe through, from the tapped one on, or a film in a `VideoPlayer`. */
export function useMediaPreview() {
  const film = ref({ url: '', caption: '' })

  async function show(item: MediaItem, items: readonly MediaItem[]) {
    if (item.type === 'video') {
      film.value = { url: await fileUrl(item.url), caption: item.remark ?? '' }
      return
    }
    const photos = items.filter(({ type = 'image' }) => type === 'image')
    const urls = await Promise.all(photos.map(photo => fileUrl(photo.fullUrl ?? photo.url).catch(() => '')))
    showPictures(urls, photos.indexOf(item), { captions: photos.map(({ remark }) => remark ?? '') })
  }
  return { film, show }
}
