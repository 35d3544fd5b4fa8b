import { isIdNumber } from '@/components/form/rules'

export interface RegionLevel {
  id: string
  name: string
}

/** The user's own profile, as the server keeps it. */
export interface ProfileRecord {
  Phone: string
  Name: string
  /** 0 男, 1 女, 2 保密. */
  Sex?: number
  groupname: string
  groupcode: string
  typename: string
  TypeID: number
  /** The resident's ID number. */
  UserID: string
  BirthDate?: string
  url?: string
  Address?: { address?: string; location?: RegionLevel[] }
  is_employ_must_select_engineer_specialty?: number
}

export interface Profile extends ProfileRecord {
  BirthDate: string
  address?: string
  /** Province, city and district. */
  location?: RegionLevel[]
}

export const sexes = ['男', '女', '保密']
export const sexText = (sex?: number) => sexes[sex ?? 2] ?? '保密'

export function readProfile(record: ProfileRecord): Profile {
  const { address, location } = record.Address ?? {}
  return {
    ...record,
    BirthDate: record.BirthDate ?? '',
    ...(address && { address }),
    ...(location?.length && { location }),
  }
}

/** The birth date within an ID number; the empty text while the number isn't complete. */
export const birthDate = (idNumber: string) =>
  (isIdNumber(idNumber) ? `${idNumber.slice(6, 10)}-${idNumber.slice(10, 12)}-${idNumber.slice(12, 14)}` : '')

/** What keeps the profile from being saved; the empty text when nothing does. */
export function profileProblem({ UserID, location, address }: Profile) {
  if (!isIdNumber(UserID ?? '')) return '请输入正确的身份证号'
  if (!location) return '请选择地区'
  return address === undefined || address === null ? '请输入家庭住址' : ''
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
