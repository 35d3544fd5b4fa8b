import { storage } from '@/kit/storage'

/** An entry of the menu that the server grants; `ImgName` is both its route code and its icon. */
export interface MenuItem {
  Name: string
  ImgName: string
  Code?: string
  /** 0: not ready yet. */
  is_development?: number
  childs?: MenuItem[] | null
  /** What some answers call `childs`. */
  child?: MenuItem[] | null
}

export interface MenuGroup {
  child: MenuItem[]
}

export const storedMenu = () => storage.get<MenuGroup[]>('menu') ?? []

/** Wherever in the menu it stands. */
export const hasMenuItem = (code: string, items: readonly Partial<MenuItem>[] = storedMenu()): boolean =>
  items.some(({ ImgName, childs, child }) => ImgName === code || hasMenuItem(code, [...childs ?? [], ...child ?? []]))

/** An identity without a menu of its own keeps the last one. */
export const keepMenu = (groups?: MenuGroup[]) => { if (groups?.length) storage.set('menu', groups) }
