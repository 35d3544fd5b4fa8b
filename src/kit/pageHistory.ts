import { readAddress, readRecord, writeAddress, type PageAddress } from './address'

type OpenPage = PageAddress & { key: number }

/** What the browser keeps of each page, besides its address. */
interface Entry {
  position: number
  records: Record<string, string>
}

interface Travel {
  /** The person went back by so many pages, with the browser's own button or gesture. */
  back(steps: number): void
  forward(address: PageAddress): void
}

const OPEN_PAGES = 'tandrel.openPages'

/** Lies below a page that a link has opened alone: "back" comes here and asks the app, where it would have left it. */
const GROUND: OpenPage = { key: 0, route: '', params: {} }

/**
 * Keeps the browser's history in step with the page stack: one entry for each page, the top page in the address bar.
 * History moves are asynchronous, so changes that come meanwhile are worked off afterwards, in one go.
 */
export function keepHistory(travel: Travel) {
  let pages: readonly OpenPage[] = []
  /** The page keys behind the history's entries, up to the current one. */
  let entries: number[] = []
  let aligning = false
  let arrived: (() => void) | null = null
  let isReload = false
  let comesByLink = false
  /** The key of the page that lies on the ground. */
  let linked: number | undefined

  const entry = () => window.history.state as Entry | null
  /** Where the person stands; an address typed by hand has no place yet and counts as one page further. */
  const position = () => entry()?.position ?? pages.length
  const addressHere = () => {
    const { route, params } = readAddress(window.location.hash.slice(1))
    return { route, params: { ...params, ...entry()?.records } }
  }

  async function align() {
    if (aligning) return
    aligning = true
    try {
      while (!isAligned()) await step()
    } finally {
      aligning = false
    }
  }

  async function step() {
    const shared = entries.findIndex((key, index) => key !== pages[index]?.key)
    const keep = Math.max(shared < 0 ? entries.length : shared, 1)
    if (entries.length > keep) {
      await move(keep - entries.length)
      entries.length = keep
    }
    if (entries[0] !== pages[0]!.key) {
      window.history.replaceState(...entryOf(pages[0]!, 0))
      entries = [pages[0]!.key]
    }
    for (const page of pages.slice(entries.length)) {
      window.history.pushState(...entryOf(page, entries.length))
      entries.push(page.key)
    }
  }

  const isAligned = () => entries.length === pages.length && entries.every((key, index) => key === pages[index]!.key)

  function move(steps: number) {
    return new Promise<void>(resolve => {
      arrived = resolve
      window.history.go(steps)
      // A browser that refuses the move says nothing.
      setTimeout(() => {
        if (arrived === resolve) arrived = null
        resolve()
      }, 1000)
    })
  }

  window.addEventListener('popstate', () => {
    if (arrived) {
      arrived()
      arrived = null
      return
    }
    const steps = pages.length - 1 - position()
    if (steps > 0) {
      entries.length = position() + 1
      travel.back(steps)
    } else if (steps < 0) {
      const address = addressHere()
      void move(steps).then(() => travel.forward(address))
    }
  })

  return {
    /** The pages to show at start: those that a reload found open, or the one that the address names. */
    openAtStart(): PageAddress[] {
      const address = window.location.hash
      // The ground names no page either.
      if (address.length <= addressOf(GROUND).length) return []
      const kept = JSON.parse(sessionStorage.getItem(OPEN_PAGES) ?? '[]') as PageAddress[]
      const open = kept.slice(0, (entry()?.position ?? -1) + 1)
      isReload = open.length > 0 && addressOf(open.at(-1)!) === address
      comesByLink = !isReload || open[0]!.route === GROUND.route
      return isReload ? open.filter(({ route }) => route !== GROUND.route) : [addressHere()]
    },

    follow(stack: readonly OpenPage[]) {
      if (comesByLink) linked = stack[0]!.key
      pages = stack[0]!.key === linked ? [GROUND, ...stack] : stack
      if (isReload) entries = pages.map(({ key }) => key)
      comesByLink = isReload = false
      keepOpenPages(pages)
      void align()
    },
  }
}

const only = (isRecord: boolean, { params }: PageAddress) =>
  Object.fromEntries(Object.entries(params).filter(([, text]) => readRecord(text) instanceof Object === isRecord))

/** Records stay out of the address, which anybody may read, copy and keep. */
const addressOf = (page: PageAddress) => `#${writeAddress({ route: page.route, params: only(false, page) })}`

const entryOf = (page: PageAddress, position: number): [Entry, title: string, address: string] =>
  [{ position, records: only(true, page) }, '', addressOf(page)]

function keepOpenPages(stack: readonly PageAddress[]) {
  try {
    sessionStorage.setItem(OPEN_PAGES, JSON.stringify(stack.map(({ route, params }) => ({ route, params }))))
  } catch {
    // Parameters too large to keep: a reload then shows the top page alone.
    sessionStorage.removeItem(OPEN_PAGES)
  }
}
