import { join } from 'node:path'
import type { Phone } from '../walk/phone'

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

  /** A table of numbers, then the list; tells whether there was anything to list. */
  print(columns: string[]) {
    const list = new Map<string, string[]>()
    const table: Record<string, Record<string, number>> = {}
    for (const [route, tests] of Object.entries(this.troubles).sort()) {
      table[route] = Object.fromEntries(Object.entries(tests).map(([column, { length }]) => [column, length]))
      for (const column of columns) {
        for (const trouble of tests[column] ?? []) {
          const text = `${route}: ${trouble}`
          list.set(text, [...list.get(text) ?? [], column])
        }
      }
    }
    console.table(table, columns)
    for (const [text, places] of list) console.log(`- ${text} [${places.join(', ')}]`)
    return list.size > 0
  }
}

/** Work that breaks off is a trouble too. */
const finish = (attempt: () => Promise<string[]>) =>
  attempt().catch((error: Error) => [`the run itself broke off: ${error.message.split('\n')[0]}`])
