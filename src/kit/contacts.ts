import { onPhone } from './device'
import { answer } from './testAnswers'

export interface Contact {
  name: string
  phones: string[]
}

/** The phone's whole address book; nothing where there is none, as in a browser. */
export async function readContacts(): Promise<Contact[] | undefined> {
  if (!onPhone()) return answer('contacts')
  const { CapacitorContacts } = await import('@capgo/capacitor-contacts')
  const { contacts } = await CapacitorContacts.getContacts({ fields: ['displayName', 'fullName', 'phoneNumbers'] })
  return contacts.map(({ displayName, fullName, phoneNumbers = [] }) => ({
    name: displayName ?? fullName ?? '',
    phones: phoneNumbers.map(({ value }) => value),
  }))
}
