import { listOf, type Id } from '@/common/answers'
import { api } from '@/common/api'

/** A division, what it consists of, and so on down to the processes. */
export interface PartCategoryNode {
  id: Id
  label: string
  children?: PartCategoryNode[]
}

export const listPartCategories = async (cate_id: Id) => listOf(await api.v3AppProjectPartCategory<PartCategoryNode[]>({ cate_id }))

/** One choice on each level, from the top. */
export type CategoryPath = { id: Id; label: string }[]

/** What each level offers below the choices above it. */
export function offersOf(tree: readonly PartCategoryNode[], path: CategoryPath, depth: number) {
  const offers: (readonly PartCategoryNode[])[] = [tree]
  while (offers.length < depth) {
    const chosen = path[offers.length - 1]
    offers.push(offers.at(-1)!.find(({ id }) => String(id) === String(chosen?.id))?.children ?? [])
  }
  return offers
}

/** Another choice on a level drops those below it. */
export function chooseOn(path: CategoryPath, level: number, { id, label }: PartCategoryNode): CategoryPath {
  const isSame = String(path[level]?.id) === String(id)
  return [...path.slice(0, level), { id, label }, ...(isSame ? path.slice(level + 1) : [])]
}
