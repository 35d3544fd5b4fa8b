import type { Id, Numeric } from '@/common/answers'
import { isIdNumber } from '@/components/form/rules'

export interface RegionLevel {
  id: string
  name: string
}

/** The user's own profile, as the server keeps it. */
export interface ProfileRecord {
  Phone: string
  Name: string
  Sex?: Numeric | null
  groupname: string
  groupcode: string
  typename: string
  TypeID: number
  /** The resident's ID number. */
  UserID?: string
  BirthDate?: string
  url?: string
  Address?: { address?: string; location?: { id: Id; name: string }[] }
  is_employ_must_select_engineer_specialty?: number
}

export const sexes = [{ id: 0, name: '男' }, { id: 1, name: '女' }, { id: 2, name: '保密' }]

export function readProfile({ Address, ...record }: ProfileRecord) {
  const { address, location } = Address ?? {}
  return {
    ...record,
    Sex: sexes.find(({ id }) => String(id) === String(record.Sex))?.id ?? 2,
    UserID: record.UserID ?? '',
    BirthDate: record.BirthDate ?? '',
    address: address || undefined,
    /** Province, city and district; the wheels know their codes as texts. */
    location: location?.length ? location.map(({ id, name }): RegionLevel => ({ id: String(id), name })) : undefined,
  }
}

export type Profile = ReturnType<typeof readProfile>

export const regionText = (location: RegionLevel[] = []) => location.map(({ name }) => name).join('-')

/** The birth date within an ID number; the empty text while the number isn't complete. */
export const birthDate = (idNumber: string) =>
  (isIdNumber(idNumber) ? `${idNumber.slice(6, 10)}-${idNumber.slice(10, 12)}-${idNumber.slice(12, 14)}` : '')

/** What keeps the profile from being saved; the empty text when nothing does. */
export function profileProblem({ UserID, location, address }: Profile) {
  if (!isIdNumber(UserID)) return '请输入正确的身份证号'
  if (!location) return '请选择地区'
  return address === undefined ? '请输入家庭住址' : ''
}

export const profilePayload = ({ Name, groupname, groupcode, Sex, UserID, BirthDate, location, address }: Profile) => ({
  UserName: Name,
  GroupName: groupname,
  Code: groupcode,
  sex: Sex,
  userid: UserID,
  birthdate: BirthDate,
  location,
  address,
})
