import { recordOf, type Id } from '@/common/answers'
import { api } from '@/common/api'
import { shared } from '@/common/timing'
import type { TreeKey } from '@/components/tree/treeNode'
import type { Specialty } from '@/features/account/professionalCategory'

interface NatureAnswer {
  id: number
  name: string
  /** 1: companies of this kind name their engineering specialties. */
  is_engineer_specialty: number
  /** The templates that this kind may use; all when empty. */
  org_template_ids?: Id[]
}

export interface Template {
  id: number
  name: string
}

interface OptionsAnswer {
  nature?: NatureAnswer[]
  engineer_specialty?: Specialty[]
  template?: Template[]
}

/** All that a company chooses from comes in one answer. */
export const readCompanyOptions = shared(async () => {
  const { nature, engineer_specialty, template } = recordOf(await api.v2AppSignedEnterpriseNature<OptionsAnswer>())
  return {
    natures: (nature ?? []).map(({ id, name, is_engineer_specialty, org_template_ids }) => ({
      id,
      name,
      hasSpecialties: Number(is_engineer_specialty) === 1,
      templates: (org_template_ids ?? []).map(Number),
    })),
    specialties: engineer_specialty ?? [],
    templates: (template ?? []).map(({ id, name }) => ({ id: Number(id), name })),
  }
})

/** A kind of company may be bound to some of the templates. */
export const canUsedTemplate = (templates: readonly Template[], allowed: readonly number[] = []) =>
  templates.map(template => ({ ...template, disabled: allowed.length > 0 && !allowed.includes(template.id) }))

export interface PreviewNode {
  id: Id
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

export async function readTemplate({ id, name }: Template) {
  const { data } = await api.v5OrgTemplatePreview<{ list?: PreviewNode[] } | null>({ template_id: id })
  return { title: name || '模板预览', tree: mapPreviewTree(data?.list ?? []) }
}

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
