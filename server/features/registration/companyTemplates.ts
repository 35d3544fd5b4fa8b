import { publicPost, type Feature } from '../../feature'
import { one } from '../../state'
import { engineerSpecialties } from '../account/professionalCategory'
import type { Company } from '../organisation/organisation'

/** A department or position of a template. The two are numbered apart, so that a tree may hold a number twice. */
export interface TemplateNode {
  id: number
  name: string
  is_position: 0 | 1
  children: TemplateNode[]
}

const last = { department: 0, position: 0 }
const department = (name: string, positions: string[], departments: TemplateNode[] = []): TemplateNode => ({
  id: ++last.department,
  name,
  is_position: 0,
  children: [
    ...positions.map((name): TemplateNode => ({ id: ++last.position, name, is_position: 1, children: [] })),
    ...departments,
  ],
})

/** The organisations that a new company can start with. */
export const templates = [
  {
    id: 1,
    name: '施工企业标准架构',
    departments: [
      department('总经办', ['总经理', '办公室主任']),
      department('工程部', ['部门经理', '施工员'], [
        department('质量安全组', ['质量员', '安全员']),
        department('资料组', ['资料员']),
      ]),
      department('材料设备部', ['部门经理', '材料员']),
      department('财务部', ['会计', '出纳']),
    ],
  },
  {
    id: 2,
    name: '劳务企业标准架构',
    departments: [
      department('综合办公室', ['主任', '劳资员']),
      department('班组管理部', ['部门经理', '队长']),
    ],
  },
  { id: 3, name: '空白架构（自行搭建）', departments: [] },
]

interface Nature {
  id: number
  name: string
  /** 1 for contractors, whose people always work in a project. */
  company_type: number
  is_engineer_specialty: 0 | 1
  /** The templates that suit it; all when empty. */
  org_template_ids: number[]
}

/** What a company can be, in the server's own words. */
export const natures: Nature[] = [
  { id: 1, name: '施工总承包', company_type: 1, is_engineer_specialty: 1, org_template_ids: [1, 3] },
  { id: 2, name: '专业承包', company_type: 1, is_engineer_specialty: 1, org_template_ids: [1, 3] },
  { id: 3, name: '劳务分包', company_type: 2, is_engineer_specialty: 0, org_template_ids: [2, 3] },
  { id: 4, name: '材料供应', company_type: 3, is_engineer_specialty: 0, org_template_ids: [] },
]

export const companyType = ({ natureId }: Company) => natures.find(({ id }) => id === natureId)?.company_type

export const companyTemplates: Feature = {
  operations: [
    publicPost('v2/app/signed/enterpriseNature', () => ({
      // The server keeps these ids in a text field.
      nature: natures.map(nature => ({ ...nature, org_template_ids: nature.org_template_ids.map(String) })),
      engineer_specialty: engineerSpecialties,
      template: templates.map(({ id, name }) => ({ id, name })),
    })),

    publicPost('v5/org-template/preview', ({ params }) => ({ list: one(templates, params.number('template_id')).departments })),
  ],
}
