import { functionGroups, operatorMenu, type AppFunction } from '../../server/features/organisation/functions'
import type { MenuPages } from './app'
import type { Phone } from './phone'

/** The codes of the menu, and of the menus below it, with the names to tap one after the other, from home on. */
export const menuWays = [...Object.values(functionGroups), operatorMenu].flatMap(items => waysTo(items))

function waysTo(items: AppFunction[], above: string[] = []): [code: string, way: string[]][] {
  return items.flatMap(({ Name, ImgName, childs }) => {
    const way = [...above, Name]
    return [[ImgName, way], ...waysTo(childs, way)]
  })
}

// Beside an entry may stand a count of what waits.
const entryOf = (name: string) => name.replace(/^# | （.*/g, '')

/** It opens one of these pages. */
export const leadsTo = (menu: MenuPages, name: string) =>
  menuWays.some(([code, way]) => menu.has(code) && way.at(-1) === entryOf(name))

/** The address that the menu leads to, for whoever is granted its entry. */
export async function followMenu(phone: Phone, home: string, way: string[]) {
  await phone.start()
  let { address } = await phone.visit(home)
  for (const item of way) {
    const entry = (await phone.targets()).find(({ name }) => entryOf(name) === item)
    const [target] = await phone.targets(entry?.name ?? item)
    if (!target) return
    address = (await phone.suffer(() => phone.tap(target))).address
  }
  return address
}
