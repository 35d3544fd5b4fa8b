import { addOnce } from '@/common/addOnce'
import { listOf } from '@/common/answers'
import { api } from '@/common/api'
import { deleteOnce } from '@/common/saving'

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

export const addWorkContent = addOnce('工作内容', {
  toSend: (name: string) => ({ name }),
  send: api.v2SignedAddUserWorkType,
  about: ({ name }) => name,
  list: listWorkContents,
  isUnique: true,
})
export const renameWorkContent = (id: number, name: string) => api.v2SignedUpUserWorkType({ id, name })
export const deleteWorkContent = ({ ID: id }: WorkContentType) => deleteOnce(
  api.v2SignedDestroyUserWorkType({ id }),
  async () => (await listWorkContents()).some(({ ID }) => ID === id),
)

const wantsDescription = ({ is_write_work_content }: WorkContentType) => Number(is_write_work_content) === 1

/** Only where every chosen work speaks for itself, nothing more is asked for. */
export const needsDescription = (chosen: readonly WorkContentType[]) =>
  chosen.some(wantsDescription) || !chosen.some(({ is_write_work_content }) => Number(is_write_work_content) === 0)

const describeWork = (chosen: readonly WorkContentType[]) =>
  chosen.filter(wantsDescription).map(({ Name }) => Name).join('，')

function renameIn(description: string, old: string, now?: string) {
  const parts = description.split(/[，,]/)
  const place = parts.indexOf(old)
  if (place < 0 || old === now) return description
  parts.splice(place, 1, ...now ? [now] : [])
  return parts.join('，')
}

/** Follows what is ticked, unticked and called anew; whatever else has been typed stays. */
export function followWorks(description: string, before: readonly WorkContentType[], now: readonly WorkContentType[]) {
  if (description === describeWork(before)) return describeWork(now)
  const kept = before.filter(wantsDescription).reduce(
    (text, { ID, Name }) => renameIn(text, Name, now.find(type => type.ID === ID)?.Name), description,
  )
  const added = now.filter(({ ID }) => !before.some(type => type.ID === ID))
  return [kept, describeWork(added)].filter(Boolean).join('，')
}
