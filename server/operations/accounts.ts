import { get, post, publicGet, publicPost, Reply } from '../operation'
import { agreements } from '../records/agreements'
import { TIME } from '../records/attendance'
import { storeFile } from '../records/files'
import { menuOf } from '../records/menu'
import {
  companyOf, currentPerson, hasLeft, identitiesOf, isManager, openSession, passwordFits, roles, userByPhone,
} from '../records/people'
import { LOGIN_EXPIRED, Refusal } from '../refusal'

export const accounts = [
  publicPost('user/loginpost', ({ state, params }) => {
    const phone = params.text('mobile')
    const user = userByPhone(state, phone)
    if (!user || !passwordFits(params.text('password'), user.password)) throw new Refusal('手机号或密码错误')
    if (hasLeft(state, user)) throw new Refusal('您已离职，无法登录', LOGIN_EXPIRED)

    const person = currentPerson(state, user)
    const menu = person ? menuOf(person) : []
    return {
      token: openSession(state, user),
      app_menu: menu,
      AppSoftType: menu.flatMap(group => group.child),
      app_version: params.number('app_version'),
    }
  }),

  publicPost('user/applyResumeWork', ({ state, params }) => {
    const phone = params.text('mobile')
    const user = userByPhone(state, phone)
    if (!user || !hasLeft(state, user)) throw new Refusal('该账号没有离职，无需申请复职')
    if (state.reinstatements.some(({ userId }) => userId === user.id)) throw new Refusal('您已申请过复职，请等待审核')
    state.add(state.reinstatements, { userId: user.id, appliedAt: state.now().format(TIME) })
    return new Reply(null, { message: '申请成功，请耐心等待审批' })
  }),

  get('v5/user/info', ({ state, user }) => {
    const person = currentPerson(state, user)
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

  post('user/modifypost', ({ state, user, params }) => {
    const person = currentPerson(state, user)
    const company = person && companyOf(state, person)
    if (company) {
      const name = params.text('GroupName', company.name)
      const code = params.text('Code', company.code)
      const isChanged = name !== company.name || code !== company.code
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
    const [, type, base64] = params.text('pictrue').match(/^data:(image\/\w+);base64,(.+)$/s) ?? []
    if (!type || !base64) throw new Refusal('图片格式不正确')
    const { url } = await storeFile(state, new File([Buffer.from(base64, 'base64')], 'avatar', { type }))
    user.avatar = url
    return { url }
  }),

  post('user/deluser', ({ state, user }) => {
    const leftAt = state.now().format(TIME)
    for (const identity of identitiesOf(state, user)) identity.leftAt = leftAt
    state.sessions = state.sessions.filter(({ userId }) => userId !== user.id)
    Object.assign(user, { phone: '', password: '', idNumber: '', birthDate: '', home: undefined, avatar: undefined })
  }),

  publicGet('message/appInfo', () => ({ is_close_group_register: 0 })),

  publicGet('version/getinfo', ({ state, params }) => {
    const { code, name, info, downloadUrl } = state.newestVersion
    const isNewer = code > params.number('version')
    return { status: isNewer ? 1 : 0, versionCode: code, versionName: name, versionInfo: info, downloadUrl }
  }),

  // The agreements also open in plain web pages, which sign nothing.
  publicPost('agreement/show/:kind', ({ params }) => {
    const content = agreements[params.text('kind')]
    if (!content) throw new Refusal('协议不存在')
    return { content }
  }, { needsSignature: false }),
]
