import type { PageSettings } from '../../src/kit/pages'
import { pageTable } from '../../src/pages'
import type { Links } from './app'
import { explore } from './explore'
import type { Phone, User } from './phone'
import type { Lend } from './lending'

/** How somebody gets to see a page. */
export interface Visit {
  user: User
  /** With the parameters that the page gets on the way there. */
  address: string
}

const LOGIN = 'pages/user/login/login'
const HOME = 'pages/user/index/index'
const users: User[] = ['manager', 'administrator', 'worker']

/** For each page that taps lead to, everybody who gets there. */
export async function findVisits(wanted: string[], links: Links, lend: Lend) {
  const search = (user: User, start: string, routes: string[], links: Links) =>
    findAddresses(start, routes, links, (address, goals) => lend(user, phone => tapTowards(phone, address, goals)))

  const linksOutside = new Map(links)
  linksOutside.delete(HOME)
  const outside = await search('nobody', LOGIN, wanted.filter(route => route !== HOME), linksOutside)
  const inside = wanted.filter(route => !outside.has(route))
  const found = await Promise.all(users.map(async user => [user, await search(user, HOME, inside, links)] as const))

  return new Map(wanted.flatMap((route): [string, Visit[]][] => {
    const visits = [['nobody', outside] as const, ...found].flatMap(([user, addresses]): Visit[] => {
      const address = addresses.get(route)
      return address ? [{ user, address }] : []
    })
    return visits.length ? [[route, visits]] : []
  }))
}

/** The address of each page that was reached, by its route. */
type Addresses = Map<string, string>

/**
 * Follows the links in the code from a start to the wanted pages: `search` looks on a page for those that lead on. So
 * the rest of the app can stay untouched.
 */
async function findAddresses(
  start: string, wanted: string[], codeLinks: Links, search: (address: string, goals: Set<string>) => Promise<Addresses>,
) {
  const addresses: Addresses = new Map([[start, start]])
  const links = new Map(codeLinks)
  for (;;) {
    const steps = nextSteps(wanted, links, addresses)
    if (!steps.size) return new Map([...addresses].filter(([route]) => wanted.includes(route)))
    await Promise.all([...steps].map(async ([page, goals]) => {
      const found = await search(addresses.get(page)!, goals)
      // What the code names may be out of this user's sight.
      links.set(page, new Set([...links.get(page)!].filter(route => found.has(route) || !goals.has(route))))
      for (const [route, address] of found) if (!addresses.has(route)) addresses.set(route, address)
    }))
  }
}

/** For each page at hand those to look for there, so that the shortest ways lead on to the wanted ones. */
function nextSteps(wanted: string[], links: Links, addresses: Addresses) {
  const openers = new Map<string, string | undefined>([...addresses.keys()].map(route => [route, undefined]))
  // The map grows while it is gone through.
  for (const opener of openers.keys()) {
    for (const route of links.get(opener) ?? []) if (!openers.has(route)) openers.set(route, opener)
  }
  const steps = new Map<string, Set<string>>()
  for (const route of wanted.filter(route => openers.get(route))) {
    let goal = route
    let opener = openers.get(goal)!
    while (!addresses.has(opener)) [goal, opener] = [opener, openers.get(opener)!]
    steps.set(opener, (steps.get(opener) ?? new Set()).add(goal))
  }
  return steps
}

/** Taps on a page until the goals have opened; what bears a word of their titles comes first. */
async function tapTowards(phone: Phone, address: string, goals: Set<string>) {
  const found: Addresses = new Map()
  const titles = [...goals].map(route => (pageTable as Record<string, PageSettings>)[route]?.title ?? '')
  for await (const { reach } of explore(phone, address, name => titles.some(title => shareWord(name, title)))) {
    const target = await reach()
    if (!target) continue
    const seen = await phone.suffer(async () => {
      await phone.tap(target)
      await phone.follow()
    })
    found.set(seen.address.split('?')[0]!, seen.address)
    if ([...goals].every(goal => found.has(goal))) break
  }
  return found
}

/** Chinese words have two letters or more. */
const shareWord = (name: string, title: string) =>
  [...title].some((_, place) => place > 0 && name.includes(title.slice(place - 1, place + 1)))
