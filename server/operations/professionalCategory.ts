import { post, type MemberCall } from '../operation'
import { isInView, isManager, ownPersons } from '../records/people'
import { projectCategories, provinces, specificationsFor } from '../records/specialties'
import { Refusal } from '../refusal'
import { one } from '../state'

export const professionalCategory = [
  post('v2/app/city/province', () => ({ province: provinces, project_category: projectCategories })),

  post('v3/app/acceptanceDocument/getCategory', ({ params }) =>
    specificationsFor(params.number('province_id'), params.number('cate_id')).map(({ id, name, cate }) => ({ id, name, cate }))),

  post('v2/app/user/userEngineerSpecialty', call => {
    const { category } = owner(call)
    if (!category) return {}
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
    const [provinceId, categoryId] = [params.number('province_id', 0), params.number('project_category_id', 0)]
    const specificationId = params.number('acceptance_specification_id', 0)
    if (!specificationsFor(provinceId, categoryId).some(({ id }) => id === specificationId)) throw new Refusal('请选择地区、工程类别和规范')
    owner(call).category = { provinceId, categoryId, specificationId, specialtyIds: params.list('project_engineer_specialty_id', []) }
  }),
]

/** Managers keep the settings of their people too. */
function owner(call: MemberCall) {
  const { state, user, params } = call
  const id = params.number('user_id', user.id)
  if (id === user.id) return user
  const other = one(state.users, id)
  const isOwn = isManager(call.person) && ownPersons(state, other).some(person => isInView(state, call.person, person))
  if (!isOwn) throw new Refusal('您不能查看或修改该人员的专业类别')
  return other
}
