/*
 * Creates accounts, and with them the place where somebody starts: one in an existing
 * organisation, one at the head of a new one, or none. The register type selects a function that
 * finds or founds that place, and the user is added only after it returns. All this happens inside
 * withSmsCode, so a refusal leaves the code usable for another try. Those who join an existing
 * organisation get an entry to be decided on, while founders start at once.
 */
import { publicPost, type Feature } from '../../feature'
import type { Params } from '../../params'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { hashPassword } from '../account/login'
import { takePlace, userByPhone, type Job, type User } from '../account/people'
import { found, projectsOf, topNode, type Company, type OrganisationKind } from '../organisation/organisation'
import { positionsAt } from '../organisation/positions'
import { addEntry, tellDeciders } from '../siteEntry/siteEntry'
import { companyType, natures, templates } from './companyTemplates'
import { sendSmsCode, withSmsCode } from './smsCodes'

export const registration: Feature = {
  operations: [
    publicPost('user/getcode', ({ state, params }) => {
      const phone = params.text('mobile')
      refuseRegistered(state, phone)
      sendSmsCode(state, phone, 'registration')
    }),

    publicPost('v5/app/user/register', ({ state, params }) => {
      const [phone, name, password] = [params.text('phone'), params.text('name'), params.text('password')]
      refuseRegistered(state, phone)
      if (password !== params.text('password_confirmation')) throw new Refusal('两次输入的密码不一致')
      const findPlace = registrations.get(params.text('register_type'))
      if (!findPlace) throw new Refusal('注册类型不存在')

      withSmsCode(state, phone, 'registration', params.text('code'), () => {
        // This must come before the user is added: a refusal thrown here then leaves no account
        // that would block the phone.
        const place = findPlace(state, params)
        const user = state.add<User>(state.users, { phone, name, password: hashPassword(password), sex: 2, idNumber: '', birthDate: '' })
        if (!place) return
        const person = takePlace(state, user, place.company.id, place.job)
        if (place.needsReview) tellDeciders(state, addEntry(state, person, 4))
      })
    }),
  ],
}

function refuseRegistered(state: State, phone: string) {
  if (userByPhone(state, phone)) throw new Refusal('该手机号已注册，请直接登录')
}

interface Place {
  company: Company
  job: Job
  needsReview?: true
}

/** Finds or founds the place that somebody registers for. Whatever may be refused is checked before anything is founded. */
type Registration = (state: State, params: Params) => Place | undefined

/**
 * The group entries are made while the module loads, which works because group is a hoisted
 * function. It uses founder, a constant defined further down, only when somebody registers.
 */
const registrations = new Map<string, Registration>([
  ['employee', employee],
  ['enterprise', enterprise],
  ['department', group(2, 'department_name')],
  ['work_group', group(3, 'work_group_name')],
  ['teams', group(4, 'team_name')],
  ['custom_identity', group(5, 'custom_name')],
  // Has an account, and no company yet.
  ['individual', () => undefined],
])

function employee(state: State, params: Params): Place {
  const company = one(state.companies, params.number('bind_id'))
  if (company.kind !== params.number('bind_type')) throw new Refusal('所选组织与类型不符')
  if (state.blacklist.some(({ companyId, phone }) => companyId === company.id && phone === params.text('phone'))) {
    throw new Refusal('您已被该企业列入黑名单，不能注册')
  }

  const isCompany = company.kind === 1
  const projectId = params.has('project_id') ? one(projectsOf(state, company), params.number('project_id')).id : 0
  // A project may be left out only in a company of kind 1 that is not a contractor.
  if (!projectId && (!isCompany || companyType(company) === 1)) throw new Refusal('请选择项目')

  // A company's nodes are those of the chosen project, or of its offices when the project is 0.
  // Other kinds use their nodes outside projects and place the newcomer in the first, though the
  // job still names the project.
  const nodes = state.nodes.filter(node => node.companyId === company.id && node.projectId === (isCompany ? projectId : 0))
  const node = isCompany ? one(nodes, params.number('department_id')) : nodes[0]!
  const position = company.kind <= 2 ? one(positionsAt(state, node), params.number('position_id')).name : '成员'
  return { company, job: { projectId, nodeId: node.id, position, role: 36, rank: 0 }, needsReview: true }
}

function enterprise(state: State, params: Params): Place {
  const [name, code, email] = [params.text('company'), params.text('credit'), params.text('email', '')]
  if (state.companies.some(company => company.code === code)) throw new Refusal('该信用代码已注册')

  const template = one(templates, params.number('template_id'))
  const nature = natures.find(({ id }) => id === params.number('enterprise_nature_id', 0))
  // Nature 1 allows templates 1 and 3, so template 2 is refused. An empty list, as nature 4 has,
  // or an unknown nature allows any.
  if (nature?.org_template_ids.length && !nature.org_template_ids.includes(template.id)) {
    throw new Refusal('所选企业分类不能使用该组织架构模板')
  }
  const specialtyIds = params.numbers('project_engineer_specialty_id', [])
  if (specialtyIds.length && !nature?.is_engineer_specialty) throw new Refusal('所选企业分类没有专业分类')

  const facts = { kind: 1, name, code, email, natureId: nature?.id ?? 0, specialtyIds } as const
  return founder(state, found(state, facts, template.departments))
}

/**
 * Returns the function for one kind, which differs from the others only in its number and the
 * field that holds the name.
 */
function group(kind: OrganisationKind, nameField: string): Registration {
  return (state, params) => {
    const parentId = params.has('groupid') ? one(state.companies, params.number('groupid')).id : 0
    return founder(state, found(state, { kind, name: params.text(nameField), parentId }))
  }
}

/**
 * Relies on the organisation already having its top node, where the founder is seated.
 */
const founder = (state: State, company: Company): Place =>
  ({ company, job: { projectId: 0, nodeId: topNode(state, company.id)!.id, position: '超级管理员', role: 1, rank: 9 } })
