/*
 * Serves the screens on which a leader takes on workers, ending in a QR code that carries the job.
 * The place acted from is sought among the user's own persons in a company through placesOf, with
 * project 0 for the company itself. The context lists places that have labour templates, the
 * preview shows the branches below the leader, and the exam check names work types without a
 * paper. Generating checks the posted job against place and templates again, whatever the earlier
 * answers said, before a code is issued.
 */
import encodeQR from 'qr'
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, identitiesOf, mainSeat, nameOf, personsOf, userOf, type Person, type User } from '../account/people'
import { hasPaper } from '../entryExams/examPapers'
import { projectsOf, upwards, type OrgNode } from '../organisation/organisation'
import { issueCode, newCodeText } from '../siteEntry/businessCodes'
import { mayTakeOn, show, templatesOf } from './labourTemplates'

/** How managers and team leaders take workers on: by a code that says for what. */
export const quickEntry: Feature = {
  operations: [
    get('v5/quick-entry/context', ({ state, user, person }) => {
      const company = companyOf(state, person)
      const places = placesOf(state, user, company.id)
      return {
        company_id: company.id,
        list: [
          ...projectsOf(state, company).map(({ id, name, organisationId }) => ({ project_id: id, project_name: name, id: organisationId })),
          { project_id: 0, project_name: company.name, id: company.organisationId },
        ].flatMap(place => {
          // A place is listed when the user has a person there and it has at least one template;
          // otherwise flatMap drops it. The company's own entry is matched by project 0 in the
          // same way.
          const own = places.find(({ projectId }) => projectId === place.project_id)
          const specialties = templatesOf(state, company.id, place.project_id).map(show)
          return own && specialties.length ? [{ ...place, leader: describeLeader(state, own), specialties }] : []
        }),
      }
    }),

    get('v5/quick-entry/org-preview', call => {
      const { state, params } = call
      const leader = leaderIn(call)
      const echo = { project_id: leader.projectId, position_name: params.text('position_name'), applied: 1 }
      const below = branchesBelow(state, leader)
      // Project 0 means the company itself, which is answered with plain nodes and no teams or
      // work types.
      if (!leader.projectId) {
        return {
          ...echo,
          org_type: 'company',
          position_options: positionsBelow(state, leader),
          direct_nodes: [
            { node_id: -1, name: '新的直属下级', path: '新的直属下级', level: '', is_new_subordinate: 1 },
            ...below.map(node => describeNode(state, node)),
          ],
        }
      }
      const teams = below.filter(({ teamKind }) => teamKind)
      const wanted = JSON.parse(params.text('work_types', '[]')) as string[]
      const classFor = (type: string) => teams.find(({ teamKind, workTypes }) => teamKind === 'class' && workTypes.includes(type))
      const anchor = teams.find(({ teamKind }) => teamKind === 'team')
      // New classes hang under the first team found. Without such a team there is nothing to
      // attach them to, so none is proposed.
      const missing = anchor ? wanted.filter(type => !classFor(type)) : []
      return {
        ...echo,
        org_type: 'project',
        teams: [
          ...teams.map(node => describeNode(state, node)),
          ...missing.map((type, index) => ({
            node_id: -(index + 1),
            name: `${type}班（新建）`,
            path: `${describeNode(state, anchor!).path} > ${type}班（新建）`,
            level: 'class',
            is_new_class: 1,
            anchor_id: anchor!.id,
            team_id: anchor!.id,
            work_type: type,
          })),
        ],
        default_targets: wanted.flatMap(work_type => {
          const node = classFor(work_type)
          // A class still to be created has a negative number from its index in missing: the
          // second missing type has index 1 and gets -2, the same node_id as in teams above. A
          // type that has neither class nor proposal has index -1, which makes zero, and the next
          // line leaves it out.
          const node_id = node?.id ?? -(missing.indexOf(work_type) + 1)
          return node_id ? [{ work_type, node_id }] : []
        }),
        a_outside_team: [...upwards(state, mainSeat(state, leader).nodeId)].some(({ teamKind }) => teamKind) ? 0 : 1,
      }
    }),

    get('v5/quick-entry/exam-check', ({ state, params }) => {
      const project = one(state.projects, params.number('project_id'))
      const types = JSON.parse(params.text('work_types')) as string[]
      return { is_team_scope: 1, missing: project.needsExam ? types.filter(type => !hasPaper(state, project.id, type)) : [] }
    }),

    post('v5/qr-business/generate', call => {
      const { state, params } = call
      if (params.text('abbr') !== 'rcdj') throw new Refusal('二维码类型不存在')
      const job = JSON.parse(params.text('value')) as Job
      // The job comes from the request, so its company and project count only if the user has a
      // person in that very place.
      const person = placesOf(state, call.user, job.company_id).find(({ projectId }) => projectId === job.project_id)
      if (!person || !mayTakeOn(state, person)) throw new Refusal('当前身份不能生成入职二维码')
      const template = one(templatesOf(state, job.company_id, job.project_id), job.specialty_id)
      if (!job.wage_config.length) throw new Refusal(`用工模版「${template.name}」没有工种，请先选择工种`)
      // An empty wage passes only when the worker may fill it in.
      if (!job.wage_editable && !job.wage) throw new Refusal('请填写岗位日薪，或允许员工自行填写')

      const text = newCodeText('RC')
      // The validity runs from the state's clock: 30 minutes issued at 09:00 end at 09:30. The QR
      // image holds just the text, while the job stays with the issued code.
      issueCode(state, text, 'rcdj', job, state.now().add(job.valid_minutes, 'minute').format(TIME))
      return { qr_base64: encodeQR(text, 'data-url', { scale: 8 }), business_name: params.text('name') }
    }),
  ],
}

interface Job {
  company_id: number
  project_id: number
  specialty_id: number
  wage: string
  wage_editable: number
  valid_minutes: number
  wage_config: { id: number; name: string }[]
}

const placesOf = (state: State, user: User, companyId: number) => identitiesOf(state, user)
  .filter(identity => identity.companyId === companyId)
  .flatMap(identity => personsOf(state, identity))

function leaderIn({ state, user, person, params }: MemberCall) {
  const place = placesOf(state, user, companyOf(state, person).id).find(({ projectId }) => projectId === params.number('project_id'))
  if (!place) throw new Refusal('您不在该项目的组织架构中')
  return place
}

/**
 * The role is taken from the position's wording, so '木工班长' gives '班长'. Other positions give an
 * empty role if they may take on workers, and '工人' if not.
 */
function describeLeader(state: State, person: Person) {
  const { name, phone } = userOf(state, person)
  const { position, nodeId } = mainSeat(state, person)
  return {
    name,
    position,
    mobile: phone,
    person_id: person.id,
    org_sys_pos_id: 0,
    org_project_node_id: nodeId,
    position_role: /班长|组长/.exec(position)?.[0] ?? (mayTakeOn(state, person) ? '' : '工人'),
    position_options: person.projectId ? positionsBelow(state, person) : [],
    can_generate: mayTakeOn(state, person) ? 1 : 0,
    hint: mayTakeOn(state, person) ? '' : '当前身份为工人，无下级岗位，不能生成入职二维码',
  }
}

/** Crews take on workers, those above them also leaders of crews. */
const positionsBelow = (state: State, person: Person) =>
  /班长|组长/.test(mainSeat(state, person).position) ? ['工人'] : ['队长', '班长', '组长', '工人', '自定义']

/** The leader's own part of the tree, from the top. */
function branchesBelow(state: State, { projectId, ...person }: Person): OrgNode[] {
  const { nodeId } = mainSeat(state, { projectId, ...person })
  // A node belongs to the leader when the way up from it meets the node of the leader's main seat.
  return state.nodes.filter(({ id, nodeType }) => nodeType === 1 && [...upwards(state, id)].some(node => node.id === nodeId))
}

function describeNode(state: State, node: OrgNode) {
  // Reversed to run from the top down, which gives the path its reading order and makes the search
  // for team_id find the uppermost team.
  const line = [...upwards(state, node.id)].reverse()
  const holder = state.seats.find(({ nodeId, isLeader }) => nodeId === node.id && isLeader)
  return {
    node_id: node.id,
    name: node.name,
    path: line.map(({ name }) => name).join(' > '),
    level: node.teamKind,
    holder_name: holder && nameOf(state, holder.personId),
    team_id: line.find(({ teamKind }) => teamKind === 'team')?.id ?? 0,
    work_types: node.workTypes,
  }
}

