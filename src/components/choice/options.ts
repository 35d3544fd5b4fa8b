import { isGiven } from '@/common/answers'
import type { MultiSelectResult } from './selectProps'

export const field = (option: object, name: string): unknown => (option as Record<string, unknown>)[name]

export const textOf = (value: unknown) => String(value ?? '')

export const withText = <Option extends object>(options: readonly Option[], label: string, text: string) =>
  text ? options.filter(option => textOf(field(option, label)).includes(text)) : options

/**
 * The values that are ticked at first. Records often hold as a text what the options have as a number; a text that is
 * none of their numbers stays what it is.
 */
export function startValues(checked: unknown, options: readonly object[], value: string): unknown[] {
  if (!Array.isArray(checked)) return []
  const values = new Set(options.map(option => field(option, value)))
  const numbers = new Map([...values].filter(Number.isFinite).map(number => [String(number), number]))
  return checked.map(one => (values.has(one) ? one : numbers.get(one as string) ?? one))
}

/** What the page adds to its choice while the list is open joins what is ticked, and what it takes away leaves. */
export function followPage(picked: readonly unknown[], now: readonly unknown[], before: readonly unknown[]) {
  const [chosen, earlier] = [new Set(now), new Set(before)]
  const kept = picked.filter(value => chosen.has(value) || !earlier.has(value))
  return [...new Set([...kept, ...now.filter(value => !earlier.has(value))])]
}

/** The one option that a list has more than before: whoever has just added it looks for it. */
export function onlyNew<Option extends object>(now: readonly Option[], before: readonly Option[], value: string) {
  const known = new Set(before.map(option => field(option, value)))
  const added = now.filter(option => !known.has(field(option, value)))
  return before.length && added.length === 1 ? added[0] : undefined
}

/** All that are offered, those that are picked already first; none of them where all are. */
export function turnAll<Value>(picked: readonly Value[], offered: readonly Value[]) {
  const others = offered.filter(value => !picked.includes(value))
  return others.length ? [...picked, ...others] : picked.filter(value => !offered.includes(value))
}

export function multiResult<Option extends object>(
  picked: readonly unknown[], options: readonly Option[], label: string, value: string,
): MultiSelectResult<Option> {
  const values = new Set(picked)
  const selected = options.filter(option => values.has(field(option, value)))
  return { value: [...picked], label: selected.map(option => field(option, label)), selected }
}

/** What is picked, as its field shows it. Hundreds of names would push the rest of the form out of sight. */
export function enumerate(names: readonly unknown[]) {
  const MOST = 12
  return names.length > MOST ? `${names.slice(0, MOST).join()} 等${names.length}项` : names.join()
}

/** Whether a value is this option's: 5 and "5" are the same one, nothing and 0 are not. */
export const isSame = (one: unknown, other: unknown) =>
  one === other || (isGiven(one) && isGiven(other) && String(one) === String(other))

export function shownLabel(bound: unknown, options: readonly object[], label: string, value: string) {
  const option = options.find(candidate => isSame(field(candidate, value), bound))
  return option ? textOf(field(option, label)) : ''
}
