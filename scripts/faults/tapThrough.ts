import { explore } from '../walk/explore'
import type { Findings } from './findings'
import type { Phone } from '../walk/phone'
import type { Target } from '../walk/targets'

/**
 * Taps everything on a page. What makes the app call the server meets faults first, and is then tapped twice.
 * `tried` holds what others have dealt with, and takes in what is done here.
 */
export const tapThrough = (phone: Phone, route: string, address: string, tried: Set<string>, findings: Findings) =>
  findings.check(phone, route, 'taps', async () => {
    for await (const { name, reach } of explore(phone, address)) {
      for (const fault of tried.has(name) ? [] : ['http 500', 'silent', 'lost', undefined] as const) {
        let canGoOn = false
        await findings.check(phone, route, 'taps', async () => {
          const target = await reach()
          if (!target) return []
          const before = await phone.glance()
          const records = phone.countRecords()
          const seen = await phone.suffer(() => (fault ? phone.tap(target) : tapTwice(phone, target)), fault)

          const isHere = seen.address === before.address
          const hasCalled = phone.hasCalled()
          canGoOn = isHere && hasCalled
          if (!isHere || hasCalled) tried.add(name)
          const troubles = [...seen.troubles, ...sentTwice(phone)]
          const isLost = fault === 'lost' && phone.countRecords() > records
          if (canGoOn && fault && !isLost && before.typed && !seen.typed) troubles.push('what was typed is gone')
          if (isLost && await addsAgain(phone, reach)) troubles.push('the next tap makes a second record')
          return troubles.map(trouble => `after “${name}”${hasCalled && fault ? ` (${fault})` : ''}: ${trouble}`)
        })
        if (!canGoOn) break
      }
    }
    return []
  })

/** The answers wait until the second tap is done. */
async function tapTwice(phone: Phone, target: Target) {
  await phone.holdingAnswers(async () => {
    await phone.tap(target)
    for (let frame = 0; frame < 6 && !phone.hasCalled(); frame++) await phone.pass(16)
    if (!phone.hasCalled()) return
    await phone.tap(target)
    await phone.pass(50)
  })
  await phone.follow()
}

/** Nobody asked whether what the server has done already shall be done once more. */
async function addsAgain(phone: Phone, reach: () => Promise<Target | undefined>) {
  const records = phone.countRecords()
  const target = await reach()
  if (!target) return false
  await phone.suffer(async () => {
    await phone.tap(target)
    await phone.follow()
  })
  return phone.countRecords() > records
}

function sentTwice({ calls }: Phone) {
  const changes = calls.flatMap(({ change }) => change ?? [])
  const twice = changes.find((change, index) => changes.indexOf(change) < index)
  return twice ? [`a double tap sends twice: ${twice}`] : []
}
