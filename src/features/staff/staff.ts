import type { ConfigType } from 'dayjs'
import { recordOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { m } from '@/common/m'
import { sexes } from '@/features/account/profile'
import type { Department } from '@/features/organisation/departments'

/** The tabs of the staff list, by the number that pages hand on as `isjob`. */
export const staffTabs = [
  { title: '在职', status: 1 },
  { title: '离职', status: 5 },
]

interface StaffListAnswer {
  /** 1: the people come by departments; else only their names. */
  is_office?: Numeric
  user_data?: Department[]
}

export async function listStaff(tab: number, search: string) {
  const { is_office, user_data } = recordOf(await api.getpersionlist<StaffListAnswer>({ status: staffTabs[tab]!.status, search }))
  return { hasDepartments: Number(is_office) === 1, rows: user_data ?? [] }
}

/** A member of the company, as the staff pages know them. */
export interface StaffRecord {
  /** By which requests and other pages name the person. */
  ID: number
  Name?: string
  Phone?: string
  /** The resident's ID number. */
  UserID?: string
  Address?: string
  Sex?: Numeric | null
  BirthDate?: string
  Regtime?: string
  orgname?: string
  dname?: string | null
  typename?: string
  TypeID?: Id
  /** 1 for whoever holds the extra right of department managers. */
  auth?: Numeric
}

export async function readStaff(id?: string) {
  const { user } = recordOf(await api.getstaffDetail<{ user: StaffRecord }>({ id }))
  return { ...user, hasExtraRight: Number(user.auth) === 1 }
}

/** In full years; -1 for a year that is still to come. */
export function ageOn(today: ConfigType, birthDate: string) {
  const [now, birth] = [m(today), m(birthDate)]
  const years = now.year() - birth.year()
  if (years <= 0) return Math.max(years, -1)
  return now.format('MMDD') < birth.format('MMDD') ? years - 1 : years
}

export const staffFacts = ({ Sex, BirthDate, Regtime, ...staff }: Partial<StaffRecord>) => ({
  姓名: staff.Name || '-',
  电话: staff.Phone || '-',
  身份证号: staff.UserID || '-',
  家庭住址: staff.Address || '-',
  性别: sexes.find(({ id }) => String(id) === String(Sex))?.name ?? '保密',
  年龄: BirthDate ? ageOn(m(), BirthDate) : '-',
  入职时间: Regtime?.slice(0, 'YYYY-MM-DD HH:mm'.length) || '-',
  企业名称: staff.orgname || '-',
  所在部门: staff.dname || '--',
  职位名称: staff.typename || '-',
})

/** Whether a viewer of this role may grant somebody the extra right. */
export const mayGrantExtraRight = (viewerRole: unknown, { TypeID }: StaffRecord) => Number(viewerRole) === 1 && Number(TypeID) === 7
