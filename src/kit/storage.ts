import { Capacitor } from '@capacitor/core'
import { log } from './log'

/** Where the values last: phones wipe a web view's own storage when space runs short, so there the preferences hold them. */
interface Shelf {
  load(): Promise<Map<string, string>>
  write(key: string, text: string | null): void
}

const PREFIX = 'tandrel.'
const values = new Map<string, string>()
let shelf: Shelf

const browserShelf: Shelf = {
  async load() {
    window.addEventListener('storage', ({ key, newValue }) => {
      if (!key?.startsWith(PREFIX)) return
      if (newValue === null) values.delete(key.slice(PREFIX.length))
      else values.set(key.slice(PREFIX.length), newValue)
    })
    const kept = Object.entries({ ...localStorage }).filter(([key]) => key.startsWith(PREFIX))
    return new Map(kept.map(([key, text]) => [key.slice(PREFIX.length), String(text)]))
  },
  write(key, text) {
    if (text === null) localStorage.removeItem(PREFIX + key)
    else localStorage.setItem(PREFIX + key, text)
  },
}

const phoneShelf: Shelf = {
  async load() {
    const { Preferences } = await import('@capacitor/preferences')
    const { keys } = await Preferences.keys()
    const pairs = await Promise.all(keys.map(async key => [key, (await Preferences.get({ key })).value ?? ''] as const))
    return new Map(pairs)
  },
  write(key, text) {
    void import('@capacitor/preferences').then(({ Preferences }) =>
      text === null ? Preferences.remove({ key }) : Preferences.set({ key, value: text }),
    ).catch(error => log.error('存储写入失败', key, error))
  },
}

/** Fills the memory from which `storage` reads; runs once before the app mounts. */
export async function loadStorage() {
  shelf = Capacitor.isNativePlatform() ? phoneShelf : browserShelf
  for (const [key, text] of await shelf.load()) values.set(key, text)
}

function write(key: string, text: string | null) {
  try {
    shelf?.write(key, text)
  } catch (error) {
    log.error('存储写入失败', key, error)
  }
}

/** Runs when another tab of the browser puts something else in the place of a value, which it may take away first. */
export function onReplacedElsewhere(name: string, run: () => void) {
  let before: string | null = null
  window.addEventListener('storage', ({ key, oldValue, newValue }) => {
    if (key !== PREFIX + name) return
    before = oldValue ?? before
    if (newValue !== null && newValue !== before) run()
  })
}

/** Key-value storage of the phone. Texts, numbers and records come back as what they were. */
export const storage = {
  get<T>(key: string): T | undefined {
    const text = values.get(key)
    if (text === undefined) return undefined
    try {
      return JSON.parse(text) as T
    } catch {
      return undefined
    }
  },
  set(key: string, value: unknown) {
    const text = JSON.stringify(value)
    if (text === undefined) return storage.remove(key)
    values.set(key, text)
    write(key, text)
  },
  remove(key: string) {
    if (values.delete(key)) write(key, null)
  },
  /** Removes all others. */
  keepOnly(keys: readonly string[]) {
    for (const key of [...values.keys()]) if (!keys.includes(key)) storage.remove(key)
  },
}
