/*
 * Manages the terms on which a company takes workers on: templates per project, the work types
 * they offer, the approvers of an entry and the companies that contracts name as first party. Each
 * row belongs to a company, and requests reach rows through helpers or checks that compare it with
 * the caller's own. Changing requests are wrapped in change, which tests the right before the
 * handler runs, while reading ones use plain get. Templates keep copies of work type names, so
 * renaming or deleting a type has to update the templates too.
 */
import { get, post, Reply, type Feature, type MemberCall } from '../../feature'
import type { Params } from '../../params'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf, nameOf, ownPersons, seatsOf, userOf, type Person } from '../account/people'
import { mayUse } from '../organisation/menu'
import { projectsOf } from '../organisation/organisation'
import { signerOf } from '../staff/legalPersons'

declare module '../../state' {
  interface State {
    labourTemplates: LabourTemplate[]
    labourWorkTypes: LabourWorkType[]
    labourClients: LabourClient[]
  }
}

/** On what terms a project, or the company itself (0), takes workers on. */
export interface LabourTemplate {
  id: number
  companyId: number
  projectId: number
  name: string
  /**
   * Copies of id and name from labourWorkTypes, not references to its rows, which is why editing a
   * type also walks through the templates.
   */
  workTypes: { id: number; name: string }[]
  isWageEditable: boolean
  /** The template that every company may use, and whom its contract names; 0 for a template of the company's own. */
  genericId: number
  clientId: number
  /** Who approves an entry, besides whoever made the code. */
  approvers: EntryApprover[]
}

/**
 * Travels to and from the page in this form, hence the key names with underscores.
 */
interface EntryApprover {
  key: string
  name: string
  sign_placeholder: string
  /**
   * With "specified" the person is the one in approver_person_id; the seeded chain uses the
   * automatic modes and leaves that at 0.
   */
  approver_mode: 'specified' | 'auto_superior' | 'auto_team_role' | 'auto_legal'
  team_role: string
  /** 0 for nobody. */
  approver_person_id: number
}

/** What the company's workers can be. */
interface LabourWorkType {
  id: number
  companyId: number
  name: string
}

/** The company that a contract names as its first party. */
type LabourClient = Record<(typeof clientFields)[number], string> & { id: number; companyId: number }
/**
 * Both the type LabourClient and readClient are derived from this list, so a field added here is
 * also read from requests and stored.
 */
const clientFields = ['company_name', 'legal_person', 'registered_address', 'contact_address', 'phone'] as const

/**
 * Ready-made templates for every company. One with has_contract 0 is listed but cannot be applied.
 */
const generics = [
  { id: 61, name: '通用劳务合同（日薪）', has_contract: 1, party_a_fields: ['company_name', 'legal_person', 'phone'] },
  { id: 62, name: '通用劳务合同（计件）', has_contract: 1, party_a_fields: [] },
  { id: 63, name: '通用实习协议', has_contract: 0 },
]

/**
 * The role is filled in for the mode auto_team_role alone, where it equals the displayed name: the
 * second approver gets the role 队长, the others an empty one.
 */
const node = (key: string, name: string, approver_mode: EntryApprover['approver_mode'], sign_placeholder = ''): EntryApprover =>
  ({ key, name, approver_mode, sign_placeholder, team_role: approver_mode === 'auto_team_role' ? name : '', approver_person_id: 0 })

/**
 * A function and not a constant, so that each template gets approvers of its own and no two share
 * the objects.
 */
const firstApprovers = () => [
  node('superior', '直属上级', 'auto_superior'),
  node('team', '队长', 'auto_team_role', '队长签名'),
  node('legal', '法人', 'auto_legal', '法人签名'),
]

/**
 * Either is enough: the menu entry, or leading in at least one seat.
 */
export const mayTakeOn = (state: State, person: Person) =>
  mayUse(state, person, 'kuaisuruzhi') || seatsOf(state, person).some(({ isLeader }) => isLeader)

/** Only for whoever takes workers on, in whichever of their places in the company. */
const change = (path: string, answer: (call: MemberCall) => unknown) => post(path, call => {
  // A user may have several places under the same identity, and one of them with the right
  // suffices, even if the request was made from another.
  const { state, user, person } = call
  const isAble = ownPersons(state, user).some(place => place.identityId === person.identityId && mayTakeOn(state, place))
  if (!isAble) throw new Refusal('您没有管理用工模版的权限')
  return answer(call)
})

export const labourTemplates: Feature = {
  tables: ['labourTemplates', 'labourWorkTypes', 'labourClients'],

  seed(state, { contractor: { id: companyId }, housing, tunnel }) {
    const types = ['钢筋工', '木工', '混凝土工', '普工'].map(name => state.add(state.labourWorkTypes, { companyId, name }))
    const add = (projectId: number, name: string, workTypes: LabourWorkType[]) =>
      addTemplate(state, { companyId, projectId, name, workTypes: workTypes.map(({ id, name }) => ({ id, name })) })
    // The slices give the first three types, then carpenters alone, and further down just the last
    // type for the company itself, which has place 0.
    add(housing.id, '主体结构', types.slice(0, 3))
    add(housing.id, '装饰装修', types.slice(1, 2))
    add(tunnel.id, '管廊结构', types)
    add(0, '公司用工', types.slice(3))
    state.add(state.labourClients, {
      companyId,
      company_name: '上海澄垣建设工程有限公司',
      legal_person: '陈志远',
      registered_address: '上海市嘉定区环城路2390号',
      contact_address: '上海市嘉定区环城路2390号',
      phone: '021-59530000',
    })
  },

  operations: [
    get('v5/labor-specialty/index', call => templatesOf(call.state, companyOf(call.state, call.person).id, placeIn(call)).map(show)),

    change('v5/labor-specialty/del', call => {
      const template = ownTemplate(call)
      call.state.labourTemplates.splice(call.state.labourTemplates.indexOf(template), 1)
      return new Reply(null, { message: '删除成功' })
    }),
    change('v5/labor-specialty/save-work-types', call => {
      const template = ownTemplate(call)
      // The request supplies ids only; the names come from the company's own catalogue, so a
      // foreign id or an altered name does not get in.
      const types = call.params.list<{ id: number }>('work_types').map(({ id }) => one(typesOf(call), Number(id)))
      template.workTypes = types.map(({ id, name }) => ({ id, name }))
    }),

    get('v5/labor-specialty/generic-list', () => generics),
    change('v5/labor-specialty/apply-generic', call => {
      const { state, params } = call
      const generic = one(generics, params.number('generic_id'))
      if (!generic.has_contract) throw new Refusal('该通用模版尚未上传劳务合同')
      // The company named as first party is found under its own parameter name and must be one of
      // the caller's.
      const client = ownClient(call, 'labor_company_info_id')
      const place = { companyId: client.companyId, projectId: placeIn(call) }
      // Applying the same generic template for the same client at the same place returns the
      // existing copy with is_new 0. Another client or another project gets a copy of its own.
      const earlier = templatesOf(state, place.companyId, place.projectId)
        .find(({ genericId, clientId }) => genericId === generic.id && clientId === client.id)
      const template = earlier
        ?? addTemplate(state, { ...place, name: generic.name, workTypes: [], genericId: generic.id, clientId: client.id })
      return new Reply({ ...show(template), is_new: earlier ? 0 : 1 }, { message: '套用成功，已生成公司私有模版' })
    }),
    get('v5/labor-specialty/company-project-list', call => {
      const { state, person } = call
      const company = companyOf(state, person)
      const here = placeIn(call)
      // Offers templates to copy from: the current project is skipped, and the company's own
      // templates at place 0 do not appear because the walk goes over projects. Asked from place
      // 0, it covers every project.
      return projectsOf(state, company).filter(({ id }) => id !== here).flatMap(({ id: project_id, name: project_name }) =>
        templatesOf(state, company.id, project_id).map(template => ({ ...show(template), project_id, project_name })))
    }),
    change('v5/labor-specialty/apply-from-project', call => {
      const { state, person, params } = call
      const source = one(state.labourTemplates, params.number('source_id'))
      // The source is looked up in the whole table, so its company has to be compared before
      // anything is copied.
      if (source.companyId !== companyOf(state, person).id) throw new Refusal('用工模版不存在')
      const { companyId, name, workTypes, isWageEditable } = source
      // The copy has the source's name, work types and wage setting. The link to a generic
      // template, the client and the approvers are not passed on, so they take addTemplate's
      // defaults.
      const copy = addTemplate(state, { companyId, projectId: placeIn(call), name, workTypes: [...workTypes], isWageEditable })
      return new Reply(show(copy), { message: '已复制到当前项目' })
    }),

    get('v5/labor-specialty/approval-flow', call => showFlow(call, ownTemplate(call))),
    change('v5/labor-specialty/approval-flow-save', call => {
      const template = ownTemplate(call)
      const nodes = call.params.list<EntryApprover>('nodes')
      // Also refuses an empty list, since there is no first node then.
      if (nodes[0]?.key !== 'superior') throw new Refusal('直属上级固定为第一个审批人')
      // Picks the stored fields one by one, so that approver_name, which showFlow adds for
      // display, is not saved when the page sends its nodes back. The person's id may come as text
      // and becomes a number, on which the tests for 0 rely.
      template.approvers = nodes.map(({ key, name, sign_placeholder, approver_mode, team_role, approver_person_id }) =>
        ({ key, name, sign_placeholder, approver_mode, team_role, approver_person_id: Number(approver_person_id) }))
      return showFlow(call, template)
    }),

    get('v5/labor-company-info/list', ({ state, person }) => clientsOf(state, person)),
    change('v5/labor-company-info/add', ({ state, person, params }) => {
      const { id } = state.add(state.labourClients, { companyId: companyOf(state, person).id, ...readClient(params) })
      return new Reply({ id }, { message: '保存成功' })
    }),
    change('v5/labor-company-info/edit', call => {
      // The row is changed in place and keeps its id and company, so templates that refer to it by
      // clientId remain linked.
      const client = Object.assign(ownClient(call), readClient(call.params))
      return new Reply({ id: client.id }, { message: '保存成功' })
    }),
    change('v5/labor-company-info/del', call => {
      call.state.labourClients.splice(call.state.labourClients.indexOf(ownClient(call)), 1)
    }),

    get('v5/labor-work-type/index', call => typesOf(call).map(({ id, name }) => ({ id, name }))),
    change('v5/labor-work-type/add', call => {
      const { state, person } = call
      const { id } = state.add(state.labourWorkTypes, { companyId: companyOf(state, person).id, name: newName(call) })
      return new Reply({ id }, { message: '保存成功' })
    }),
    change('v5/labor-work-type/edit', call => {
      const type = one(typesOf(call), call.params.number('id'))
      type.name = newName(call)
      // Carries the new name into every template that uses the type. Type ids are unique in the
      // table, so matching by id is enough without comparing companies.
      for (const { workTypes } of call.state.labourTemplates) {
        for (const used of workTypes) if (used.id === type.id) used.name = type.name
      }
      return new Reply(null, { message: '保存成功' })
    }),
    change('v5/labor-work-type/del', call => {
      const { id } = one(typesOf(call), call.params.number('id'))
      // Puts a new array in the state instead of changing the old one, so read the table from
      // state each time and do not hold on to it.
      call.state.labourWorkTypes = call.state.labourWorkTypes.filter(type => type.id !== id)
      for (const template of call.state.labourTemplates) template.workTypes = template.workTypes.filter(type => type.id !== id)
    }),
  ],
}

type NewTemplate = Pick<LabourTemplate, 'companyId' | 'projectId' | 'name' | 'workTypes'> & Partial<LabourTemplate>

/**
 * Defaults for a template of the company's own; the given values come last and override them, as
 * apply-generic does for genericId and clientId.
 */
const addTemplate = (state: State, template: NewTemplate) => state.add<LabourTemplate>(state.labourTemplates, {
  isWageEditable: true, genericId: 0, clientId: 0, approvers: firstApprovers(), ...template,
})

export const templatesOf = (state: State, companyId: number, projectId: number) =>
  state.labourTemplates.filter(template => template.companyId === companyId && template.projectId === projectId)

/** The project that a request names; 0 for the company itself. */
function placeIn({ state, person, params }: MemberCall) {
  // Missing counts as 0, which is returned without a lookup. Any other id has to be among the
  // projects of the caller's company.
  const projectId = params.number('project_id', 0)
  return projectId && one(projectsOf(state, companyOf(state, person)), projectId).id
}

/**
 * The page's view of a template. Its id is sent twice, the second time as contract_template_id,
 * since a template stands for its own contract here.
 */
export const show = ({ id, name, workTypes, isWageEditable, genericId }: LabourTemplate) => ({
  id, name, contract_template_id: id, wage_editable: isWageEditable ? 1 : 0, wage_config: workTypes, source_generic_id: genericId,
})

/**
 * Finds the template named by id for reading or changing it. One of another company is refused in
 * the same words as a copy source that is not the caller's.
 */
function ownTemplate({ state, person, params }: MemberCall) {
  const template = one(state.labourTemplates, params.number('id'))
  if (template.companyId !== companyOf(state, person).id) throw new Refusal('用工模版不存在')
  return template
}

function showFlow({ state, person }: MemberCall, { projectId, approvers }: LabourTemplate) {
  // The signer depends on the template's project, so two templates of one company may show
  // different legal persons. Without a signer the lock is 0 and the person null.
  const legal = signerOf(state, companyOf(state, person), projectId)
  return {
    nodes: approvers.map(approver => ({
      ...approver,
      approver_name: approver.approver_person_id ? nameOf(state, approver.approver_person_id) : '',
    })),
    warnings: approvers.some(({ approver_mode, approver_person_id }) => approver_mode === 'specified' && !approver_person_id)
      ? ['有审批节点还没有指定审批人，入职时将跳过'] : [],
    legal_locked: legal ? 1 : 0,
    legal_source: legal?.source ?? '',
    legal_person: legal ? { name: userOf(state, legal.person).name } : null,
  }
}

const clientsOf = (state: State, person: Person) => state.labourClients.filter(({ companyId }) => companyId === companyOf(state, person).id)
/**
 * Searches among the company's clients alone, so a foreign id is treated like one that does not
 * exist.
 */
const ownClient = ({ state, person, params }: MemberCall, name = 'id') => one(clientsOf(state, person), params.number(name))

const readClient = (params: Params) =>
  Object.fromEntries(clientFields.map(name => [name, params.text(name)])) as Record<(typeof clientFields)[number], string>

export const typesOf = ({ state, person }: MemberCall) =>
  state.labourWorkTypes.filter(({ companyId }) => companyId === companyOf(state, person).id)

/**
 * Trims first, then compares within the caller's company, so two companies may use the same name.
 * The comparison is exact and respects upper and lower case.
 */
function newName(call: MemberCall) {
  const name = call.params.text('name').trim()
  if (typesOf(call).some(type => type.name === name)) throw new Refusal(`工种「${name}」已存在`)
  return name
}
