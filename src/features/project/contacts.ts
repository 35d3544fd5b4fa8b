import type { Id } from '@/common/answers'

/** Somebody whom a unit names for a project. */
export interface ContactRow {
  name: string
  phone: string
}

/** Whom somebody works for in a project, and as what. */
export interface ContactPlace {
  unit: Id
  job: Id
}

/** What is typed of a new project's people before its form takes them over. */
export const contactsDraft = ({ unit, job }: ContactPlace) => `project_contacts_${unit}_${job}`

/** How the server keeps the people of one job. */
export interface JoinedContacts {
  name?: string | null
  phone?: string | null
}

/** The n-th name has the n-th phone. */
export function splitContacts({ name, phone }: JoinedContacts): ContactRow[] {
  const phones = (phone ?? '').split(',')
  return (name ?? '').split(',')
    .map((name, index) => ({ name, phone: phones[index] ?? '' }))
    .filter(row => row.name || row.phone)
}

export const joinContacts = (rows: readonly ContactRow[]) => ({
  name: rows.map(({ name }) => name).join(),
  phone: rows.map(({ phone }) => phone).join(),
})

export const contactsText = (rows: readonly ContactRow[]) => rows.map(({ name, phone }) => `${name} ${phone}`).join('、')
