import { computed, reactive, ref, watch } from 'vue'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import type { TreeKey } from '@/components/tree/treeNode'
import type { Specialty } from '@/features/account/useSpecialty'

interface Nature {
  id: number
  name: string
  /** 1: companies of this kind name their engineering specialties. */
  is_engineer_specialty: number
  /** The templates that this kind may use; all when empty. */
  org_template_ids: number[]
}

interface Template {
  id: number
  name: string
  disabled?: boolean
}

export interface PreviewNode {
  id: number | string
  name: string
  is_position?: number
  children?: PreviewNode[]
}

/** Departments and positions are numbered apart, so that one tree may hold the same number twice. */
export const mapPreviewTree = (nodes: PreviewNode[]): PreviewNode[] => nodes.map(node => ({
  ...node,
  id: (Number(node.is_position) === 1 ? 'p_' : 'n_') + node.id,
  ...(node.children && { children: mapPreviewTree(node.children) }),
}))

interface CheckedNode {
  key: TreeKey
  label: string
  children?: CheckedNode[]
}

/** The leaves under the checked nodes; ids and names are each listed once. */
export function getLeaf(nodes: CheckedNode[]) {
  const leaves = (node: CheckedNode): CheckedNode[] => (node.children?.length ? node.children.flatMap(leaves) : [node])
  const all = nodes.flatMap(leaves)
  return { ids: [...new Set(all.map(({ key }) => key))], names: [...new Set(all.map(({ label }) => label))] }
}

/** What a company says of itself when it registers, and the server's lists that it chooses from. */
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
  const QYclassifyList = ref<Nature[]>([])
  const majorsList = ref<Specialty[]>([])
  const templateList = ref<Template[]>([])

  const selectedCategory = computed(() => QYclassifyList.value.find(({ id }) => id === model.enterprise_nature_id))
  const hasSpecialties = computed(() => Number(selectedCategory.value?.is_engineer_specialty) === 1)
  const canUsedTemplate = computed(() => {
    const allowed = selectedCategory.value?.org_template_ids ?? []
    if (!allowed.length) return templateList.value
    return templateList.value.map(template => ({ ...template, disabled: !allowed.includes(template.id) }))
  })

  async function QYgetList() {
    const { data } = await api.v2AppSignedEnterpriseNature<{ nature: Nature[]; engineer_specialty: Specialty[]; template: Template[] }>()
    QYclassifyList.value = data.nature
    majorsList.value = data.engineer_specialty
    templateList.value = data.template
  }
  void QYgetList()

  /** Whoever opens a list that didn't come asks for it again. */
  const loadMissing = () => { if (!templateList.value.length) void QYgetList() }

  function chooseSpecialties(nodes: CheckedNode[]) {
    const { ids, names } = getLeaf(nodes)
    Object.assign(model, { selectedArr: ids, selectedname: names.join(',') })
  }

  watch(() => model.enterprise_nature_id, () => {
    if (!hasSpecialties.value) chooseSpecialties([])
    if (canUsedTemplate.value.find(({ id }) => id === model.template_id)?.disabled) model.template_id = ''
  })

  const preview = reactive({ show: false, title: '模板预览', tree: [] as PreviewNode[] })

  async function previewTemplate({ id, name }: Template) {
    const { data } = await busy(api.v5OrgTemplatePreview<{ list?: PreviewNode[] }>({ template_id: id }))
    Object.assign(preview, { show: true, title: name || '模板预览', tree: mapPreviewTree(data?.list ?? []) })
  }

  const payload = () => ({
    register_type: 'enterprise',
    company: model.companyName,
    credit: model.creditCode,
    email: model.email,
    enterprise_nature_id: model.enterprise_nature_id,
    project_engineer_specialty_id: hasSpecialties.value ? model.selectedArr : [],
    template_id: model.template_id,
  })

  return {
    model, QYclassifyList, majorsList, hasSpecialties, canUsedTemplate, loadMissing, chooseSpecialties, preview, previewTemplate, payload,
  }
}
