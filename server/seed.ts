import { seedAttendance } from './seed/attendance'
import { seedBlacklist } from './seed/blacklist'
import { seedCodes } from './seed/codes'
import { seedFeedback } from './seed/feedback'
import { seedMessages } from './seed/messages'
import { seedOrganisation } from './seed/organisation'
import { accounts, seedPeople } from './seed/people'
import type { State } from './state'

/** One connected story: a contractor with two projects, its people, and what they have done so far. */
export function seed(state: State) {
  const places = seedOrganisation(state)
  const people = seedPeople(state, places)
  seedAttendance(state, places, people)
  seedMessages(state, places, people)
  seedCodes(state, places, people)
  seedFeedback(state, places, people)
  seedBlacklist(state, places)
  return state
}

/** The accounts for printing: phone number, password, name, and what each of them shows. */
export const seedAccounts = () => Object.values(accounts)
