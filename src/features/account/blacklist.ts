import { addOnce } from '@/common/addOnce'
import { recordOf, rowsOf } from '@/common/answers'
import { api } from '@/common/api'
import { deleteOnce } from '@/common/saving'
import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'
import { openPage } from '@/kit/pages'

/** A person whom the company doesn't want back on its sites. */
export interface BlacklistEntry {
  id: number
  name: string
  phone: string
  /** The resident's ID number, unlike the ids of accounts. */
  userid: string
  address?: string
  /** Why. */
  content?: string
  attach_img?: string[]
}

export const listBlacklist = async () => rowsOf(await api.blacklistlist<BlacklistEntry[]>())

export const readBlacklisted = async (id?: string) => recordOf(await api.blacklistone<BlacklistEntry>({ id }))

interface BlacklistForm extends Pick<BlacklistEntry, 'name' | 'phone' | 'userid' | 'content'> {
  photos: MediaItem[]
}

export const addToBlacklist = addOnce('黑名单', {
  toSend: ({ photos, ...person }: BlacklistForm) => ({ ...person, xfileid: photoIds(photos) }),
  send: api.blacklistAdd,
  list: listBlacklist,
  // The list tells no more than names.
  async asSent({ id }) {
    const { phone, userid, content } = await readBlacklisted(String(id))
    return { phone, userid, content }
  },
  showsEnough: true,
  open: ({ id }) => openPage('/pages/user/blacklist/blackDetail', { id }),
})

export const takeOffBlacklist = ({ id }: BlacklistEntry) =>
  deleteOnce(api.blacklistDel({ id }), async () => (await listBlacklist()).rows.some(entry => entry.id === id))
