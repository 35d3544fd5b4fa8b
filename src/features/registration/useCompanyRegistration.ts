/*
 * Holds the form of a company that registers, the lists it picks from, and the template preview.
 * The chosen nature steers the rest: it decides which templates are disabled and whether
 * specialties may stay chosen. `payload` then reads the model at the moment it is called.
 */
import { computed, reactive, watch } from 'vue'
import { busy } from '@/common/busy'
import { useChoices } from '@/common/useChoices'
import type { TreeKey } from '@/components/tree/treeNode'
import { canUsedTemplate, getLeaf, readCompanyOptions, readTemplate, type PreviewNode, type Template } from './company'

/** What a company says of itself when it registers, and what it chooses from. */
export function useCompanyRegistration() {
  const model = reactive({
    companyName: '',
    creditCode: '',
    enterprise_nature_id: '' as number | '',
    selectedArr: [] as TreeKey[],
    selectedname: '',
    email: '',
    template_id: '' as number | '',
  })
  const natures = useChoices(async () => (await readCompanyOptions()).natures)
  const specialties = useChoices(async () => (await readCompanyOptions()).specialties)
  const allTemplates = useChoices(async () => (await readCompanyOptions()).templates)

  const selectedCategory = computed(() => natures.list.find(({ id }) => id === model.enterprise_nature_id))
  // Only `list` is replaced; the other properties are copied from `allTemplates`. Without a chosen
  // nature, `canUsedTemplate` gets undefined and disables nothing.
  const templates = computed(() => ({ ...allTemplates, list: canUsedTemplate(allTemplates.list, selectedCategory.value?.templates) }))

  function chooseSpecialties(nodes: Parameters<typeof getLeaf>[0]) {
    const { ids, names } = getLeaf(nodes)
    Object.assign(model, { selectedArr: ids, selectedname: names.join(',') })
  }

  watch(selectedCategory, nature => {
    if (!nature?.hasSpecialties) chooseSpecialties([])
    // `templates` is computed, so it already follows the new nature here. With template 3 chosen,
    // a nature that allows [1, 2] empties the choice, while one with an empty list keeps it.
    if (templates.value.list.some(({ id, disabled }) => disabled && id === model.template_id)) model.template_id = ''
  })

  const preview = reactive({ show: false, title: '', tree: [] as PreviewNode[] })

  return {
    model, natures, specialties, templates, selectedCategory, chooseSpecialties, preview,
    async previewTemplate(template: Template) {
      // Nothing is assigned until the template has been read, so the preview doesn't open with the
      // previous tree.
      Object.assign(preview, await busy(readTemplate(template)), { show: true })
    },
    payload: () => ({
      register_type: 'enterprise',
      company: model.companyName,
      credit: model.creditCode,
      email: model.email,
      enterprise_nature_id: model.enterprise_nature_id,
      project_engineer_specialty_id: model.selectedArr,
      template_id: model.template_id,
    }),
  }
}
