import { isSame } from '@/common/merge'

/** What is told of a request, by its labels. */
export type FactsOf = Record<string, string | number | null | undefined>

/** What a page shows of a request: its facts, and what no line can say, such as pictures and items. */
export type Shown = Record<string, FactsOf[string] | readonly unknown[]>

/** A text that says more than fits into a question is read where it stands. */
const LONGEST = 90

/** An address may be signed anew each time it is told. */
const withoutSignatures = (text: string) => text.replace(/(https?:[^"\\\s?]*)\?[^"\\\s]*/g, '$1')

const textOf = (fact: Shown[string]) =>
  (Array.isArray(fact) ? withoutSignatures(fact.length ? JSON.stringify(fact) : '') : String(fact ?? '').trim())

/** What somebody has been shown of a request and holds no longer, a line for each: "费用金额：46.50元，现为4650.00元". */
export const changesIn = (shown: Shown, now: Shown) => [...new Set([...Object.keys(shown), ...Object.keys(now)])].flatMap(label => {
  const [before, after] = [textOf(shown[label]), textOf(now[label])]
  if (isSame(before, after)) return []
  const isLine = !Array.isArray(shown[label] ?? now[label]) && before.length + after.length <= LONGEST
  return isLine ? `${label}：${before.replace(/。$/, '') || '无'}，现为${after || '无'}` : `${label}已修改`
})
