import { phoneText } from '@/common/format'
import { storage } from '@/kit/storage'
import type { Contact } from '@/kit/contacts'

/** One number of somebody in an address book. */
export interface ContactEntry {
  username: string
  /** The number. */
  id: string
  /** What the list shows. */
  name: string
}

/** What a contacts file holds, as the server reads it. */
export interface FileContact {
  name?: string | null
  phones?: { number: string }[] | null
}

/** An entry as phones have kept it since earlier versions: without the name of somebody who has none. */
type StoredEntry = Omit<ContactEntry, 'username'> & Partial<ContactEntry>

/** The contacts of the last file, for phones that keep theirs to themselves. */
const KEY = 'ContactsVCF'
export const storedContacts = () =>
  (storage.get<StoredEntry[]>(KEY) ?? []).map((entry): ContactEntry => ({ username: '', ...entry }))
export const keepContacts = (list: ContactEntry[]) => storage.set(KEY, list)

function entryOf(username: string, number: string): ContactEntry {
  const id = phoneText(number)
  return { username, id, name: `${username || '无名称'}：${id}` }
}

export const entriesOf = (contacts: Contact[]) =>
  contacts.flatMap(({ name, phones }) => phones.map(phone => entryOf(name, phone)))

const collator = new Intl.Collator('zh')

/** People without a name come last. */
export const sortContactsList = (list: readonly ContactEntry[]) => [...list].sort((one, other) => {
  const [name, otherName] = [one.username.trim(), other.username.trim()]
  return name && otherName ? collator.compare(name, otherName) : Number(!name) - Number(!otherName)
})

/** A number stands once, under the name that the file gives it. */
export function addContacts(list: readonly ContactEntry[], contacts: FileContact[]) {
  const added = contacts.flatMap(({ name, phones }) => (phones ?? []).map(({ number }) => entryOf(name ?? '', number)))
  return sortContactsList([...new Map([...list, ...added].map(entry => [entry.id, entry])).values()])
}
