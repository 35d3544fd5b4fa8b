import type { FieldRule } from 'vant'

export interface Option {
  id: number
  name: string
}

export interface TreeOption extends Option {
  children?: TreeOption[]
}

const isMissing = (id: unknown) => id === undefined || id === null || id === ''

export function findNameById<T extends object>(list: T[] | undefined, id: unknown, nameKey = 'name', idKey = 'id'): string {
  const entry = isMissing(id) ? undefined : list?.find(candidate => (candidate as Record<string, unknown>)[idKey] === id)
  return String((entry as Record<string, unknown> | undefined)?.[nameKey] ?? '')
}

/** Depth first: a node's children come before its next sibling. */
export function findNodeById<T extends { id: unknown; children?: T[] }>(tree: T[] | undefined, id: unknown): T | null {
  if (isMissing(id)) return null
  for (const node of tree ?? []) {
    const found = node.id === id ? node : findNodeById(node.children, id)
    if (found) return found
  }
  return null
}

/** Rows as options; the server may have rows without a name. */
export const mapOptionList = <T extends Option>(rows: T[] | undefined, extraKeys: (keyof T)[] = []) =>
  (rows ?? []).map(row => ({
    id: row.id,
    name: row.name || '无名字',
    ...Object.fromEntries(extraKeys.map(key => [key, row[key]])),
  })) as T[]

export const requiredRule = (message: string): FieldRule[] => [{ required: true, message }]
export const validatorRule = (message: string, validator: () => boolean): FieldRule[] => [{ validator, message, validateEmpty: true }]
