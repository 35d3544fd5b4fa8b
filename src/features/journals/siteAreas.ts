import { listOf, recordOf } from '@/common/answers'
import { api } from '@/common/api'
import { storage } from '@/kit/storage'

export interface SiteArea {
  id: number
  construction_area: string
}

type ProjectId = number | ''

const placeOf = (projectId: ProjectId) => ({ project_id: projectId, type: Number(projectId) > 0 ? 1 : 2 })

export const listAreas = async (projectId: ProjectId) =>
  (projectId === '' ? [] : listOf(await api.worklogAreaList<SiteArea[]>(placeOf(projectId))))

export const addArea = async (projectId: ProjectId, construction_area: string) =>
  recordOf(await api.worklogAreaAdd<SiteArea>({ ...placeOf(projectId), construction_area }))

export const renameArea = async (projectId: ProjectId, id: number, construction_area: string) =>
  recordOf(await api.worklogAreaEdit<SiteArea>({ ...placeOf(projectId), id, construction_area }))

export const deleteArea = (projectId: ProjectId, id: number) => api.worklogAreaDelete({ ...placeOf(projectId), id })

/** Where somebody worked last, which is where they mostly go on; and when they were last asked whether it still holds. */
interface LastArea {
  id: number | ''
  area: string
  projectId: ProjectId
  popupAt: number
}

const KEY = 'journal_construction_area'

export const lastArea = (): LastArea => ({ id: '', area: '', projectId: '', popupAt: 0, ...storage.get<Partial<LastArea>>(KEY) })

export const rememberArea = (facts: Partial<LastArea>) => storage.set(KEY, { ...lastArea(), ...facts })
