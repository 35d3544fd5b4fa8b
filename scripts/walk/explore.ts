import type { Phone } from './phone'
import type { Target } from './targets'

export interface Find {
  name: string
  /** Gets to where it can be tapped, if there is still a way. */
  reach(): Promise<Target | undefined>
}

/** Of a long list of options a few will do. */
const aFewOf = (names: string[]) => (names.length > 9 ? [...names.slice(0, 4), ...names.slice(-2)] : names)

/** Everything that can be tapped on a page, also what comes to light only by tapping what came before; the likely first. */
export async function* explore(phone: Phone, address: string, isLikely: (name: string) => boolean = () => false): AsyncGenerator<Find> {
  const begin = async () => {
    await phone.start()
    return (await phone.visit(address)).address
  }
  const here = await begin()
  const isHere = async () => (await phone.glance()).address === here

  /** For each thing what must be tapped before it comes to light. */
  const ways = new Map<string, string[]>()
  const todo: string[] = []

  async function discover(way: string[]) {
    const names = (await phone.targets()).map(({ name }) => name)
    const fresh = [...new Set(names)].filter(name => !ways.has(name))
    for (const name of fresh) ways.set(name, way)
    todo.unshift(...(way.length ? aFewOf(fresh) : fresh))
  }

  async function find(name: string) {
    if (!await isHere()) return
    const [target] = await phone.targets(name)
    if (target) return target
    for (const step of ways.get(name)!) {
      const [opener] = await phone.targets(step)
      if (opener) await phone.tap(opener)
    }
    return (await phone.targets(name))[0]
  }

  async function reach(name: string) {
    if (phone.isTroubled) await begin()
    // Something else may be open over it.
    return await find(name) ?? await phone.leave().then(() => find(name)) ?? await begin().then(() => find(name))
  }

  if (here.startsWith(address.split('?')[0]!)) await discover([])
  while (todo.length) {
    const [name] = todo.splice(Math.max(0, todo.findIndex(isLikely)), 1) as [string]
    yield { name, reach: () => reach(name) }
    const way = ways.get(name)!
    if (way.length < 2 && await isHere()) await discover([...way, name])
  }
}
