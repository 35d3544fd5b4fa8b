import { readAddress, writeAddress, type PageAddress } from './address'

interface Travel {
  /** The person went back by so many pages, with the browser's own button or gesture. */
  back(steps: number): void
  forward(address: PageAddress): void
}

const OPEN_PAGES = 'tandrel.openPages'

/**
 * Keeps the browser's history in step with the page stack: one entry for each page, the top page in the address bar.
 * History moves are asynchronous, so changes that come meanwhile are worked off afterwards, in one go.
 */
export function keepHistory(travel: Travel) {
  let pages: readonly (PageAddress & { key: number })[] = []
  /** The page keys behind the history's entries, up to the current one. */
  let entries: number[] = []
  let aligning = false
  let arrived: (() => void) | null = null
  let isReload = false

  /** Where the person stands; an address typed by hand has no place yet and counts as one page further. */
  const position = () => (window.history.state as { position: number } | null)?.position ?? pages.length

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
      window.history.replaceState({ position: 0 }, '', hashOf(pages[0]!))
      entries = [pages[0]!.key]
    }
    for (const page of pages.slice(entries.length)) {
      window.history.pushState({ position: entries.length }, '', hashOf(page))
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
      const address = readAddress(window.location.hash.slice(1))
      void move(steps).then(() => travel.forward(address))
    }
  })

  return {
    /** The pages to show at start: those that a reload found open, or the one that the address names. */
    openAtStart(): PageAddress[] {
      const linked = window.location.hash.slice(1)
      if (!linked) return []
      const kept = JSON.parse(sessionStorage.getItem(OPEN_PAGES) ?? '[]') as PageAddress[]
      const open = kept.slice(0, position() + 1)
      isReload = open.length > 0 && writeAddress(open.at(-1)!) === linked
      return isReload ? open : [readAddress(linked)]
    },

    follow(stack: readonly (PageAddress & { key: number })[]) {
      pages = stack
      if (isReload) entries = stack.map(({ key }) => key)
      isReload = false
      keepOpenPages(stack)
      void align()
    },
  }
}

const hashOf = (page: PageAddress) => `#${writeAddress(page)}`

function keepOpenPages(stack: readonly PageAddress[]) {
  try {
    sessionStorage.setItem(OPEN_PAGES, JSON.stringify(stack.map(({ route, params }) => ({ route, params }))))
  } catch {
    // Parameters too large to keep: a reload then shows the top page alone.
    sessionStorage.removeItem(OPEN_PAGES)
  }
}
