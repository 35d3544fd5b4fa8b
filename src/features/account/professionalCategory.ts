import { listOf, recordOf, settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import { shared } from '@/common/timing'
import type { TreeKey } from '@/components/tree/treeNode'

/** A node of the engineering specialties. */
export interface Specialty {
  id: number
  label: string
  children?: Specialty[]
}

interface Choice {
  id: number
  name: string
}

export interface Specification extends Choice {
  /** The specialties that acceptance covers. */
  cate?: Specialty[]
}

/** By which rules somebody checks finished work, and in which specialties. */
export interface ProfessionalCategory {
  province_id: number
  province_name: string
  project_category_id: number
  project_category_name: string
  acceptance_specification_id: number
  acceptance_specification_name: string
  specialty: TreeKey[]
}

export async function readCategory(user_id?: string) {
  const category = settingsOf(await api.userEngineerSpecialty<ProfessionalCategory>({ user_id }))
  return { ...category, acceptance_specification_id: Number(category.acceptance_specification_id) || undefined }
}

/** Provinces and engineering categories come in one answer. */
export const readCategoryOptions = shared(async () => {
  const { province, project_category } = recordOf(await api.cityProvince<{ province?: Choice[]; project_category?: Choice[] }>())
  return { provinces: province ?? [], categories: project_category ?? [] }
})

export async function listSpecifications(province_id: number, cate_id: number) {
  const answer = await api.v3AppAcceptanceDocumentGetCategory<Specification[]>({ cate_id, province_id, source: 'user' })
  return listOf(answer).map(specification => ({ ...specification, id: Number(specification.id) }))
}

export const storeCategory = (
  { province_id, project_category_id }: Partial<ProfessionalCategory>,
  specification: Specification | undefined,
  specialties: TreeKey[],
  user_id?: string,
) => api.userEngineerSpecialtyStore({
  user_id,
  province_id,
  project_category_id,
  acceptance_specification_id: specification?.id,
  acceptance_specification_name: specification?.name,
  project_engineer_specialty_id: specialties,
})
