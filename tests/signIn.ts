import type { accounts } from '../server/accounts'
import type { createStandIn } from '../server/app'

export type Server = ReturnType<typeof createStandIn>
export type Account = (typeof accounts)[keyof typeof accounts]

interface Menus {
  app_menu: unknown
  AppSoftType: unknown
}

/** What the app keeps of somebody who has logged in, to be at home or at the page of a route. */
export async function loginOf(server: Server, { phone, password }: Account, route = '') {
  const caller = server.as(phone)
  const answer = await caller.post<Menus>('user/loginpost', { mobile: phone, password, app_version: 2 })
  if (!answer.data) throw new Error(answer.message)
  const { app_menu: menu, AppSoftType: othermenu } = answer.data
  // Home asks for the user's record itself; the other pages expect that it has.
  return { userInfo: answer, phone, menu, othermenu, ...route && { info: (await caller.get('user/getinfo')).data } }
}

interface Opened {
  goto(address: string): Promise<unknown>
  evaluate<Given>(run: (given: Given) => void, given: Given): Promise<unknown>
}

/** Opens the app as on the phone of somebody who has logged in before: at home, or at the page of a route. */
export async function signIn(page: Opened, server: Server, address: string, account: Account, route = '') {
  const kept = await loginOf(server, account, route)
  // Any address of the same origin will do to write into its storage before the app reads it.
  await page.goto(`${address}/favicon.svg`)
  await page.evaluate(kept => {
    for (const [key, value] of Object.entries(kept)) localStorage.setItem(`tandrel.${key}`, JSON.stringify(value))
  }, kept)
  await page.goto(route ? `${address}/#${route}` : address)
}
