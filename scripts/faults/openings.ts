import { emptyLists, faults, unusable, type Fault } from '../walk/answers'
import type { Findings } from './findings'
import type { Lend } from '../walk/lending'
import type { Seen } from '../walk/seen'
import type { Visit } from '../walk/visits'

/** `late` leaves the page before the server has answered. */
type Opening = 'healthy' | 'reload' | 'late' | Fault

/** For whoever only looks, a lost answer is the same as none. */
const whileReading = Object.keys(faults).filter(fault => fault !== 'lost')
export const openings = ['healthy', 'reload', ...whileReading, 'late'] as Opening[]

/** A badge, a weather warning, a link that the server must allow first, a sign's words, a choice that its list offers again. */
const mayBeMissing = /^(#|企业注册|小于等于|钢筋)$|预警$/

/** A page that says that there is nothing, where the server has answered so, tells the truth. */
const saysNothing = /暂无|没有|未设置|请选择/

/** Opens a page under each fault; where it asks for several things, also under some that meet one of them alone. */
export async function openUnderFaults(route: string, { user, address }: Visit, lend: Lend, findings: Findings) {
  let healthy: Seen | undefined
  let withoutRows: Seen | undefined
  let asked: string[] = []

  const open = (opening: Opening, only?: string) => lend(user, phone => findings.check(phone, route, opening, async () => {
    const below = await phone.start()
    const seen = await phone.suffer(async () => {
      if (opening === 'late') await phone.holdingAnswers(() => phone.open(address).then(phone.leave))
      else await phone.open(address)
      if (opening === 'reload') await phone.page.reload()
    }, opening in faults ? opening as Fault : undefined, only)
    if (opening === 'healthy') {
      healthy = seen
      asked = [...new Set(phone.calls.map(({ path }) => path))]
    }
    if (opening === 'no rows') withoutRows = seen
    return troublesOf(opening, seen, emptyLists.includes(opening) ? withoutRows! : healthy!, below, only)
  }))

  await open('healthy')
  if (!healthy?.address.startsWith(route)) return
  if (asked.length) await open('no rows')
  const whole = asked.length ? openings.filter(opening => !['healthy', 'no rows'].includes(opening)) : ['reload'] as const
  const alone = asked.length > 1 ? asked : []
  await Promise.all([
    ...whole.map(opening => open(opening)),
    ...alone.flatMap(path => (['http 500', 'null', 'list'] as const).map(fault => open(fault, path))),
  ])
}

function troublesOf(opening: Opening, seen: Seen, expected: Seen, below: Seen, only?: string) {
  const text = seen.lines.join()
  const offersHelp = /重新加载|重新获取|重试|失败|网络/.test(text) || (emptyLists.includes(opening) && saysNothing.test(text))
  // Data of the wrong kind is worth a word, and no more.
  if (opening === 'list' && (offersHelp || seen.message)) return []
  const lost = !seen.unfinished && expected.lines.find(line => !mayBeMissing.test(line) && !seen.lines.includes(line))
  const isHelpless = !only && unusable.includes(opening) && !offersHelp
  return [
    ...seen.troubles,
    opening === 'late' && seen.lines.join() !== below.lines.join() && 'the page below changes',
    opening === 'reload' && lost && `“${lost}” is gone`,
    isHelpless && lost && `“${lost}” is missing, and nothing offers to load it again`,
  ].filter(trouble => typeof trouble === 'string')
}
