import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { p } from '@/common/p'
import type { TreeKey } from '@/components/tree/treeNode'

/** A node of the engineering specialties. */
export interface Specialty {
  id: number
  label: string
  children?: Specialty[]
}

interface Choice {
  id?: number
  name: string
}

interface Specification extends Choice {
  /** The specialties that acceptance covers. */
  cate?: Specialty[]
}

interface Settings {
  province_id?: number
  province_name?: string
  project_category_id?: number
  project_category_name?: string
  acceptance_specification_id?: number
  acceptance_specification_name?: string
  specialty?: number[]
}

/** A person's professional category: province, engineering category, specification and its specialties. */
export function useSpecialty(personId?: string) {
  const chosen = reactive<{ city: Choice; engineering: Choice; specification: Specification }>({
    city: { name: '' },
    engineering: { name: '' },
    specification: { name: '' },
  })
  const lists = reactive({ city: [] as Choice[], engineering: [] as Choice[], specification: [] as Specification[] })
  const defaultChecked = shallowRef<TreeKey[]>([])
  const hasSettings = ref(false)
  const hasSpecifications = ref(true)
  const turns = latest()

  async function load() {
    const { data } = await api.userEngineerSpecialty<Settings>({ user_id: personId })
    chosen.engineering = { id: data.project_category_id, name: data.project_category_name ?? '' }
    chosen.city = { id: data.province_id, name: data.province_name ?? '' }
    chosen.specification = { id: data.acceptance_specification_id, name: data.acceptance_specification_name ?? '' }
    defaultChecked.value = data.specialty ?? []

    const options = await api.cityProvince<{ province: Choice[]; project_category: Choice[] }>()
    lists.city = options.data.province
    lists.engineering = options.data.project_category
    hasSettings.value = true
  }
  let loading: Promise<void> | undefined
  const loadSettings = () => loading ??= busy(load()).finally(() => { loading = undefined })
  void loadSettings()

  async function loadSpecifications() {
    const { city: { id: province_id }, engineering: { id: cate_id } } = chosen
    if (!province_id || !cate_id) return
    const isCurrent = turns.start()
    hasSpecifications.value = false
    const { data } = await busy(
      api.v3AppAcceptanceDocumentGetCategory<Specification[]>({ cate_id, province_id, source: 'user' }))
    if (!isCurrent()) return
    lists.specification = data
    chosen.specification = data.find(({ id }) => id === chosen.specification.id) ?? { name: '' }
    hasSpecifications.value = true
  }
  watch([() => chosen.city.id, () => chosen.engineering.id], loadSpecifications)

  /** Whoever opens a list that didn't come asks for it again. */
  async function loadMissing() {
    if (!hasSettings.value) await loadSettings()
    if (!hasSpecifications.value) await loadSpecifications()
  }

  async function save(specialties: TreeKey[]) {
    await busy(api.userEngineerSpecialtyStore({
      user_id: personId,
      province_id: chosen.city.id,
      project_category_id: chosen.engineering.id,
      acceptance_specification_id: chosen.specification.id,
      acceptance_specification_name: chosen.specification.name,
      project_engineer_specialty_id: specialties,
    }))
    defaultChecked.value = specialties
    p.t('设置成功', 'success')
  }

  return {
    chosen, lists, defaultChecked, loadMissing, save,
    /** What was never read must not be overwritten. */
    canSave: computed(() => hasSettings.value && hasSpecifications.value),
  }
}
