import { listOf } from '@/common/answers'
import { api } from '@/common/api'

type Id = number | string

export interface Colleague {
  ID: Id
  username: string
}

interface Department {
  Name: string
  user_data?: Colleague[] | null
}

/** Wages are decided by the management alone. */
export const listApprovers = async () => listOf(await api.getdepartment<Department[]>({}, { isSilent: true }))
  .filter(({ Name }) => Name === '总经办')
  .flatMap(({ user_data }) => user_data ?? [])
