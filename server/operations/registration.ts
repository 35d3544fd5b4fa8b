import { publicPost } from '../operation'
import { TIME } from '../records/attendance'
import { hashPassword, takePlace, userByPhone, type User } from '../records/people'
import { sendSmsCode, withSmsCode } from '../records/smsCodes'
import { engineerSpecialties } from '../records/specialties'
import { natures, templates } from '../records/templates'
import { Refusal } from '../refusal'
import { one, type State } from '../state'
import { registrations } from './registrationKinds'

export const registration = [
  publicPost('user/getcode', ({ state, params }) => {
    const phone = params.text('mobile')
    refuseRegistered(state, phone)
    sendSmsCode(state, phone, 'registration')
  }),

  publicPost('v2/app/signed/enterpriseNature', () => ({
    nature: natures,
    engineer_specialty: engineerSpecialties,
    template: templates.map(({ id, name }) => ({ id, name })),
  })),

  publicPost('v5/org-template/preview', ({ params }) => ({ list: one(templates, params.number('template_id')).departments })),

  publicPost('v5/app/user/register', ({ state, params }) => {
    const [phone, name, password] = [params.text('phone'), params.text('name'), params.text('password')]
    refuseRegistered(state, phone)
    if (password !== params.text('password_confirmation')) throw new Refusal('两次输入的密码不一致')
    const findPlace = registrations.get(params.text('register_type'))
    if (!findPlace) throw new Refusal('注册类型不存在')

    withSmsCode(state, phone, 'registration', params.text('code'), () => {
      const place = findPlace(state, params)
      const person = { phone, name, password: hashPassword(password), sex: 2, idNumber: '', birthDate: '' }
      const user = state.add<User>(state.users, person)
      if (!place) return
      const { id: personId } = takePlace(state, user, place.company.id, place.job)
      if (place.needsReview) state.add(state.siteEntries, { personId, pending: 4, registeredAt: state.now().format(TIME) })
    })
  }),
]

function refuseRegistered(state: State, phone: string) {
  if (userByPhone(state, phone)) throw new Refusal('该手机号已注册，请直接登录')
}
