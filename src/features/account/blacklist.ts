/** A person whom the company doesn't want back on its sites. */
export interface BlacklistEntry {
  id: number
  name: string
  phone: string
  /** The resident's ID number, unlike the ids of accounts. */
  userid: string
  address?: string
  content?: string
  attach_img?: string[]
}
