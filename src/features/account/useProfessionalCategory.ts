import { computed } from 'vue'
import { save } from '@/common/saving'
import { walk } from '@/common/tree'
import { useChoices } from '@/common/useChoices'
import { useForm } from '@/common/useRecord'
import type { TreeKey } from '@/components/tree/treeNode'
import { listSpecifications, readCategory, readCategoryOptions, storeCategory } from './professionalCategory'

/** A person's professional category, and what it may be. */
export function useProfessionalCategory(personId?: string) {
  const { form, hasFailed, load, send } = useForm(() => readCategory(personId))

  const provinces = useChoices(async () => (await readCategoryOptions()).provinces)
  const categories = useChoices(async () => (await readCategoryOptions()).categories)

  const isChosen = ({ id }: { id: number }) => id === form.value?.acceptance_specification_id
  const specifications = useChoices(async () => {
    const { province_id, project_category_id } = form.value ?? {}
    return province_id && project_category_id ? listSpecifications(province_id, project_category_id) : []
  }, list => {
    // Each province has rules of its own.
    if (form.value && !list.some(isChosen)) form.value.acceptance_specification_id = undefined
  })
  const specification = computed(() => specifications.list.find(isChosen))

  return {
    form, hasFailed, load, provinces, categories, specifications, specification,
    /** Specialties that couldn't be shown must not be overwritten. */
    canSave: computed(() => !form.value?.acceptance_specification_id || specification.value !== undefined),
    async store(specialties: TreeKey[]) {
      const category = form.value!
      category.specialty = specialties
      await save(() => send(async () => {
        // By then it may be another specification, which has specialties of its own.
        if (!await specifications.ready()) throw new Error('The specialties are unknown')
        const offered = [...walk(specification.value?.cate)].map(({ node }) => String(node.id))
        category.specialty = category.specialty!.filter(key => offered.includes(String(key)))
        await storeCategory(category, specification.value, category.specialty, personId)
      }), '设置成功')
    },
  }
}
