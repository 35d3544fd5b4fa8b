/*
 * Keeps by which region, project category and specification a user checks work, and serves the
 * lists to choose from. Saving accepts a specification only if `specificationsFor` offers it for
 * the chosen province and category. Reading turns the stored ids back into names from the same
 * constant lists. Both go through `owner`, which settles whose record is meant and whether the
 * caller may touch it. The settings sit on the user, not on a place, so they stay the same when
 * somebody switches project.
 */
import { post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one } from '../../state'
import { isInView, isManager, ownPersons } from './people'

declare module './people' {
  interface User {
    /** Absent until it is set. */
    category?: ProfessionalCategory
  }
}

/** By which rules somebody checks finished work, and in which specialties. */
interface ProfessionalCategory {
  provinceId: number
  categoryId: number
  specificationId: number
  specialtyIds: number[]
}

export const professionalCategory: Feature = {
  admitsNewcomers: true,
  operations: [
    post('v2/app/city/province', () => ({ province: provinces, project_category: projectCategories })),

    post('v2/app/user/userEngineerSpecialty', call => {
      const { category } = owner(call)
      if (!category) return null
      const { provinceId, categoryId, specificationId, specialtyIds } = category
      return {
        province_id: provinceId,
        province_name: one(provinces, provinceId).name,
        project_category_id: categoryId,
        project_category_name: one(projectCategories, categoryId).name,
        acceptance_specification_id: specificationId,
        acceptance_specification_name: one(specificationsFor(provinceId, categoryId), specificationId).name,
        specialty: specialtyIds,
      }
    }),

    post('v2/app/user/userEngineerSpecialtyStore', call => {
      const { params } = call
      // A missing id becomes 0, which no list contains, so an incomplete form ends in the refusal
      // below.
      const [provinceId, categoryId] = [params.number('province_id', 0), params.number('project_category_id', 0)]
      const specificationId = params.number('acceptance_specification_id', 0)
      if (!specificationsFor(provinceId, categoryId).some(({ id }) => id === specificationId)) throw new Refusal('请选择地区、工程类别和规范')
      // Replaces the settings as a whole: specialties that aren't sent again are gone.
      owner(call).category = { provinceId, categoryId, specificationId, specialtyIds: params.list('project_engineer_specialty_id', []) }
    }),
  ],
}

/** Managers keep the settings of their people too. */
function owner(call: MemberCall) {
  const { state, user, params } = call
  const id = params.number('user_id', user.id)
  // Comes before the check for managers, so workers reach their own settings.
  if (id === user.id) return user
  const other = one(state.users, id)
  // One current place in the caller's view is enough. A manager in a project identity reaches only
  // the people of that project, one in a company identity the whole company.
  const isOwn = isManager(call.person) && ownPersons(state, other).some(person => isInView(state, call.person, person))
  if (!isOwn) throw new Refusal('您不能查看或修改该人员的专业类别')
  return other
}

/** A branch of engineering with its specialties. */
interface Specialty {
  id: number
  label: string
  children?: Specialty[]
}

/**
 * All branches draw from this one counter, so an id is unique across every list of specialties.
 * The ids follow from the order of the declarations: inserting a branch shifts all later ones, and
 * stored `specialtyIds` would then mean something else.
 */
let lastId = 0
/**
 * The branch takes its number before its children: the first gets 1 and its four specialties 2 to
 * 5, so the next branch is 6.
 */
const branch = (label: string, specialties: string[]): Specialty => ({
  id: ++lastId,
  label,
  children: specialties.map(label => ({ id: ++lastId, label })),
})

/** What a contractor can do. */
export const engineerSpecialties = [
  branch('房屋建筑', ['地基基础', '主体结构', '装饰装修', '给排水']),
  branch('市政公用', ['道路', '桥梁', '综合管廊', '给排水']),
  branch('机电安装', ['电气', '暖通', '智能化']),
]

const provinces = [
  { id: 310000, name: '上海市' },
  { id: 320000, name: '江苏省' },
  { id: 330000, name: '浙江省' },
]

const projectCategories = [
  { id: 1, name: '房屋建筑工程' },
  { id: 2, name: '市政基础设施工程' },
]

interface Specification {
  id: number
  name: string
  categoryId: number
  /** Only for local rules. */
  provinceId?: number
  cate: Specialty[]
}

/**
 * Numbering goes on after `engineerSpecialties`, which takes 1 to 14, so the first branch here is
 * 15.
 */
const specifications: Specification[] = [
  {
    id: 1,
    name: '建筑工程施工质量验收统一标准',
    categoryId: 1,
    cate: [
      branch('地基与基础', ['土方', '基坑支护', '桩基础']),
      branch('主体结构', ['混凝土结构', '砌体结构', '钢结构']),
      branch('建筑屋面', ['保温与隔热', '防水与密封']),
    ],
  },
  {
    id: 2,
    name: '上海市住宅工程质量验收规程',
    categoryId: 1,
    provinceId: 310000,
    cate: [branch('主体结构', ['预制构件安装', '套筒灌浆']), branch('分户验收', ['空间尺寸', '渗漏'])],
  },
  {
    id: 3,
    name: '城镇道路工程施工与质量验收规范',
    categoryId: 2,
    cate: [branch('路基', ['土方路基', '石方路基']), branch('面层', ['沥青混合料', '水泥混凝土'])],
  },
]

/**
 * The `undefined` lets through specifications that hold everywhere. Category 1 yields 1 and 2 for
 * province 310000, but only 1 for 320000.
 */
export const specificationsFor = (provinceId: number, categoryId: number) => specifications.filter(specification =>
  specification.categoryId === categoryId && [undefined, provinceId].includes(specification.provinceId))
