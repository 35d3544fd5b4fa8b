import type { FieldRule } from 'vant'
import { isGiven } from '@/common/answers'
import { findNode, regrow } from '@/common/tree'

export interface Option {
  id: number
  name: string
}

export interface TreeOption extends Option {
  children?: TreeOption[]
}

export function findNameById<T extends object>(list: readonly T[] | undefined, id: unknown, nameKey = 'name', idKey = 'id'): string {
  const entry = isGiven(id) ? list?.find(candidate => (candidate as Record<string, unknown>)[idKey] === id) : undefined
  return String((entry as Record<string, unknown> | undefined)?.[nameKey] ?? '')
}

export const findNodeById = <T extends { id: unknown; children?: T[] }>(tree: readonly T[] | undefined, id: unknown) =>
  (isGiven(id) ? findNode(tree, node => node.id === id) : null)

/** The server may have rows without a name; they can be chosen like the others. */
const nameOf = ({ name }: Option) => name || '无名字'

export const mapOptionList = <T extends Option>(rows: readonly T[] | undefined, extraKeys: (keyof T)[] = []) =>
  (rows ?? []).map(row => ({
    id: row.id,
    name: nameOf(row),
    ...Object.fromEntries(extraKeys.map(key => [key, row[key]])),
  })) as T[]

/** Options in a tree, whose nodes keep all that they have. */
export const mapOptionTree = <T extends TreeOption>(nodes: readonly T[]) =>
  regrow(nodes, (node, children) => ({ ...node, name: nameOf(node), ...(children && { children }) }))

export const requiredRule = (message: string): FieldRule[] => [{ required: true, message }]
const numbers = { number: /^-?(\d+\.?\d*|\.\d+)$/, digit: /^\d+$/ }
/** Whoever types a comma may mean a point or thousands: nobody but the user can tell. */
export const numberRules = (label: string, type: keyof typeof numbers, min = -Infinity): FieldRule[] => [
  { pattern: numbers[type], message: `请输入正确的${label}`, validateEmpty: false },
  { validator: text => Number(text) >= min, message: `不能小于${min}`, validateEmpty: false },
]
export const validatorRule = (message: string, validator: () => boolean): FieldRule[] => [{ validator, message, validateEmpty: true }]
