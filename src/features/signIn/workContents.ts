import { listOf } from '@/common/answers'
import { api } from '@/common/api'

/** What people can say that they work on. */
export interface WorkContentType {
  ID: number
  Name: string
  /** 1: everybody's, which nobody can change. */
  is_default: number
  /** 1: wants to be described. */
  is_write_work_content: number
}

export const listWorkContents = async () =>
  listOf(await api.getSignedtype<WorkContentType[]>()).map(type => ({ ...type, ID: Number(type.ID) }))

const wantsDescription = ({ is_write_work_content }: WorkContentType) => Number(is_write_work_content) === 1

/** Only where every chosen work speaks for itself, nothing more is asked for. */
export const needsDescription = (chosen: readonly WorkContentType[]) =>
  chosen.some(wantsDescription) || !chosen.some(({ is_write_work_content }) => Number(is_write_work_content) === 0)

export const describeWork = (chosen: readonly WorkContentType[]) =>
  chosen.filter(wantsDescription).map(({ Name }) => Name).join('，')

/** Follows a work content that got another name, or none any more. */
export function renameIn(description: string, old: string, now?: string) {
  const parts = description.split(/[，,]/)
  const place = parts.indexOf(old)
  if (place < 0) return description
  parts.splice(place, 1, ...now ? [now] : [])
  return parts.join('，')
}
