import type { InjectionKey } from 'vue'
import { isUsableLocalFile } from './localFile'
import type { MediaItem } from './mediaItem'

/** Whether the form around a control is still a draft: then the files of what isn't up yet outlast the page. */
export const isDraftKey: InjectionKey<() => boolean> = Symbol('draft')

const isItem = (value: unknown): value is MediaItem => typeof (value as MediaItem | null)?.url === 'string'

/** The photos and recordings of a form, however deep they lie in its rows. */
function itemsIn(value: unknown): { item: MediaItem; leave: () => void }[] {
  if (typeof value !== 'object' || value === null) return []
  return Object.values(value).flatMap(part =>
    (Array.isArray(value) && isItem(part) ? [{ item: part, leave: () => value.splice(value.indexOf(part), 1) }] : itemsIn(part)))
}

/** Takes out of a form whose files the phone no longer has. */
export async function dropLostFiles(form: object) {
  const paths = itemsIn(form).flatMap(({ item: { url, cover } }) => (cover ? [url, cover] : [url]))
  const areThere = await Promise.all(paths.map(isUsableLocalFile))
  const lost = paths.filter((_, index) => !areThere[index])
  // The form may have changed meanwhile.
  for (const { item, leave } of itemsIn(form)) {
    if (lost.includes(item.url)) leave()
    else if (item.cover && lost.includes(item.cover)) item.cover = ''
  }
}
