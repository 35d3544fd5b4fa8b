/** Somebody whom a company doesn't want back. */
export interface BlacklistEntry {
  id: number
  companyId: number
  name: string
  phone: string
  idNumber: string
  address: string
  reason: string
  fileIds: number[]
}
