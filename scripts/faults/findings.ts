import { join } from 'node:path'
import type { Phone } from '../walk/phone'

/** One fault often shows in many ways. */
const MOST_LINES = 8

/** What went wrong on each page; a folder gets a picture of each trouble. */
export class Findings {
  /** By route and column. An empty list says that the page has stood the test. */
  private readonly troubles: Record<string, Record<string, string[]>> = {}

  constructor(private readonly pictures?: string) {}

  /** Tries something that tells its troubles. Only what comes again counts: the rest was a busy computer's doing. */
  async check(phone: Phone, route: string, column: string, attempt: () => Promise<string[]>) {
    const known = (this.troubles[route] ??= {})[column] ??= []
    const first = await finish(attempt)
    if (!first.length) return
    const again = await finish(attempt)
    for (const trouble of first.filter(trouble => again.includes(trouble) && !known.includes(trouble))) {
      known.push(trouble)
      if (!this.pictures) continue
      const name = `${route.replaceAll('/', '.')} ${column} ${known.length}.png`
      await phone.page.screenshot({ path: join(this.pictures, name) })
    }
  }

  /** Lists them page by page, each with the columns where it came up; tells whether there were any. */
  print() {
    const pages = Object.entries(this.troubles).sort()
    const faulty = pages.filter(([, tests]) => Object.values(tests).some(({ length }) => length))
    for (const [route, tests] of faulty) {
      const places = new Map<string, string[]>()
      for (const [column, troubles] of Object.entries(tests)) {
        for (const trouble of troubles) places.set(trouble, [...places.get(trouble) ?? [], column])
      }
      console.log(`\n${route}`)
      for (const [trouble, columns] of [...places].slice(0, MOST_LINES)) console.log(`  ${trouble} [${columns.join(', ')}]`)
      if (places.size > MOST_LINES) console.log(`  and ${places.size - MOST_LINES} more`)
    }
    console.log(`\n${pages.length} pages tried, ${faulty.length} with troubles`)
    return faulty.length > 0
  }
}

/** Work that breaks off is a trouble too. */
const finish = (attempt: () => Promise<string[]>) =>
  attempt().catch((error: Error) => [`the run itself broke off: ${error.message.split('\n')[0]}`])
