/*
 * Shows people their own account and lets them change it, set a picture or cancel it. Changes go
 * straight to the user in the shared state, and those of name and code to the company of the
 * current place, where all its people see them. Newcomers are admitted, so the code copes with a
 * caller who has no place and hence no company.
 */
import { get, post, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { dismiss } from '../organisation/orgPeople'
import { storeFile } from './files'
import { endSessions } from './login'
import { companyOf, identitiesOf, isManager, personsOf, roles } from './people'

/** What people see and change of their own account. */
export const profile: Feature = {
  admitsNewcomers: true,
  operations: [
    get('v5/user/info', ({ state, user, current: person }) => {
      const company = person && companyOf(state, person)
      return {
        Phone: user.phone,
        Name: user.name,
        Sex: user.sex,
        groupname: company?.name,
        groupcode: company?.code,
        typename: person && roles[person.role],
        TypeID: person?.role,
        UserID: user.idNumber,
        BirthDate: user.birthDate,
        url: user.avatar,
        Address: user.home,
        is_employ_must_select_engineer_specialty: person?.role === 9 ? 1 : 0,
      }
    }),

    post('user/modifypost', ({ state, user, current: person, params }) => {
      const company = person && companyOf(state, person)
      if (company) {
        const name = params.text('GroupName', company.name)
        const code = params.text('Code', company.code)
        const isChanged = name !== company.name || code !== company.code
        // Refuses before any field of the user is set, so a refused save changes nothing at all.
        if (isChanged && !isManager(person)) throw new Refusal('只有管理人员可以修改企业信息')
        Object.assign(company, { name, code })
      }
      user.name = params.text('UserName', user.name)
      user.sex = params.number('sex', user.sex)
      user.idNumber = params.text('userid')
      user.birthDate = params.text('birthdate', '')
      user.home = { location: params.list('location'), address: params.text('address', '') }
    }),

    post('user/userfacemodifypost', async ({ state, user, params }) => {
      // Splits a data URL into its type, such as `image/png`, and its content. Without a match
      // both stay undefined and the picture is refused.
      const [, type, base64] = params.text('pictrue').match(/^data:(image\/\w+);base64,(.+)$/s) ?? []
      if (!type || !base64) throw new Refusal('图片格式不正确')
      const { url } = await storeFile(state, new File([Buffer.from(base64, 'base64')], 'avatar', { type }))
      user.avatar = url
      return { url }
    }),

    post('user/deluser', ({ state, user }) => {
      // An identity ends with its last place, so one that hasn't ended has a first place to
      // dismiss.
      for (const identity of identitiesOf(state, user)) dismiss(state, personsOf(state, identity)[0]!)
      endSessions(state, user)
      // The record itself stays, with its name, since requests and identities still refer to it.
      Object.assign(user, { phone: '', password: '', idNumber: '', birthDate: '', home: undefined, avatar: undefined })
    }),
  ],
}
