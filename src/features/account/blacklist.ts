import { recordOf, rowsOf } from '@/common/answers'
import { api } from '@/common/api'
import { addOnce, deleteOnce } from '@/common/saving'
import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'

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

export const addToBlacklist = addOnce(
  (person: Pick<BlacklistEntry, 'name' | 'phone' | 'userid' | 'content'>, photos: MediaItem[]) =>
    api.blacklistAdd({ ...person, xfileid: photoIds(photos) }),
  async ({ name, phone }) => (await listBlacklist()).rows.some(entry => entry.name === name && entry.phone === phone),
)

export const takeOffBlacklist = ({ id }: BlacklistEntry) =>
  deleteOnce(api.blacklistDel({ id }), async () => (await listBlacklist()).rows.some(entry => entry.id === id))
