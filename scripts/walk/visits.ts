import type { PageSettings } from '../../src/kit/pages'
import { pageTable } from '../../src/pages'
import type { App, Links, MenuPages } from './app'
import { explore } from './explore'
import { followMenu, leadsTo, menuWays } from './menu'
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

const rounds: User[][] = [
  ['nobody'],
  ['manager', 'worker', 'administrator'],
  // One after the other: what the last one has tapped through, the next one needn't.
  ['operator'], ['buyer'], ['financier'], ['foreman'], ['examinee'], ['applicant'],
]

/** For each page that taps lead to, everybody who gets there. Whoever sees less is asked only for what is still missing. */
export async function findVisits(wanted: string[], app: App, lend: Lend) {
  const visits = new Map<string, Visit[]>()
  const tapped = new Set<string>()
  for (const users of rounds) {
    const missing = wanted.filter(route => !visits.has(route))
    const links = new Map([...app.links].filter(([route]) => !tapped.has(route)))
    const find = (user: User) => findAddresses(user, missing, { ...app, links }, tapped, lend)
    const found = await Promise.all(users.map(async user => [user, await find(user)] as const))
    for (const [user, addresses] of found) {
      for (const [route, address] of addresses) visits.set(route, [...visits.get(route) ?? [], { user, address }])
    }
  }
  return visits
}

/** The address of each page that was reached, by its route. */
type Addresses = Map<string, string>

/** Follows the menu and the links in the code towards the wanted pages, so the rest of the app can stay untouched. */
async function findAddresses(user: User, wanted: string[], app: App, tapped: Set<string>, lend: Lend) {
  const start = user === 'nobody' ? LOGIN : HOME
  const addresses: Addresses = new Map([[start, start]])
  const links: Links = new Map(app.links)
  if (user === 'nobody') links.delete(HOME)
  else links.set(HOME, new Set([...app.menu.values(), ...links.get(HOME) ?? []]))

  for (;;) {
    const steps = nextSteps(wanted, links, addresses)
    if (!steps.size) return new Map([...addresses].filter(([route]) => wanted.includes(route)))
    await Promise.all([...steps].map(async ([page, goals]) => {
      const found = await search(user, addresses.get(page)!, goals, app, lend)
      tapped.add(page)
      // What the code names may be out of this user's sight.
      links.set(page, new Set([...links.get(page)!].filter(route => found.has(route) || !goals.has(route))))
      for (const [route, address] of found) if (!addresses.has(route)) addresses.set(route, address)
    }))
  }
}

/** What a page opens of the goals, and on the way to them. */
async function search(user: User, page: string, goals: Set<string>, { menu }: App, lend: Lend) {
  const found: Addresses = new Map()
  const note = (address?: string) => { if (address) found.set(address.split('?')[0]!, address) }
  const entries = page === HOME ? menuWays.filter(([code]) => goals.has(menu.get(code) ?? '')) : []
  await Promise.all(entries.map(async ([, way]) => note(await lend(user, phone => followMenu(phone, HOME, way)))))

  const others = new Set([...goals].filter(route => !entries.some(([code]) => menu.get(code) === route)))
  if (others.size) for (const address of await lend(user, phone => tapTowards(phone, page, others, menu))) note(address)
  return found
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
async function tapTowards(phone: Phone, page: string, goals: Set<string>, menu: MenuPages) {
  const found = new Set<string>()
  const missing = new Set(goals)
  const titles = [...goals].map(route => (pageTable as Record<string, PageSettings>)[route]?.title ?? '')
  const isMenu = page === HOME || page.includes('child=')
  for await (const { name, reach } of explore(phone, page, name => titles.some(title => shareWord(name, title)))) {
    const target = !(isMenu && leadsTo(menu, name)) && await reach()
    if (!target) continue
    const { address } = await phone.suffer(async () => {
      await phone.tap(target)
      await phone.follow()
    })
    found.add(address)
    missing.delete(address.split('?')[0]!)
    if (!missing.size) break
  }
  return found
}

/** Chinese words have two letters or more. */
const shareWord = (name: string, title: string) =>
  [...title].some((_, place) => place > 0 && name.includes(title.slice(place - 1, place + 1)))
