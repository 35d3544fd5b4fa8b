/** An entry of the menu that the server grants; `ImgName` is both its route code and its icon. */
export interface MenuItem {
  Name: string
  ImgName: string
  Code?: string
  /** 0: not ready yet. */
  is_development?: number
  childs?: MenuItem[]
}

export interface MenuGroup {
  child: MenuItem[]
}
