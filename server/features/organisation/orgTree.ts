/*
 * Answers the reading calls of the organisation pages: which projects there are, what the caller
 * may do, and a tree of departments, posts and people. Each operation has `namedCompany` check the
 * number in the request against the caller's own company. For a tree, `treeOf` groups seats and
 * nodes by the node they hang on; `grow` then descends from the top nodes and brings back both the
 * finished node and the people below it, from which the counts are made. Nothing here changes
 * `state`.
 */
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import type { State } from '../../state'
import { companyOf, isAdministrator, type Person, type Seat, type User } from '../account/people'
import { inOrder, projectsOf, type Company, type OrgNode } from './organisation'
import { may, mayManage } from './rights'

/** What the organisation pages show: the trees of a company and its projects, and who may do what there. */
export const orgTree: Feature = {
  operations: [
    post('v5/org-project-node/project', call => {
      // Projects without an organisation are left out, as they have no tree to open. Whoever may
      // not see the company gets only the project they work in, unless all are asked for.
      const { state, person } = call
      return projectsOf(state, namedCompany(call))
        .filter(({ organisationId }) => organisationId)
        .filter(({ id }) => isWhole(call) || may(state, person, 'viewCompany') || person.projectId === id)
        .map(({ id, organisationId, name }) => ({ id: organisationId, project_id: id, name }))
    }),

    get('v5/org-project-node/is-show-add-project', call => {
      const { state, params, person } = call
      const company = namedCompany(call)
      const flag = (isSet: boolean) => (isSet ? 1 : 0)
      const mayAdd = may(state, person, 'addProjects')
      // The app expects 1 and 0 here. Project 0 stands for the company's own tree, a missing
      // `project_id` for the caller's own project, and `is_show` is 1 only while there is no
      // project yet.
      return {
        has_project_manage_permission: flag(mayAdd),
        has_approval_process_config_permission: flag(may(state, person, 'setApprovals')),
        can_view_company_org: flag(may(state, person, 'viewCompany')),
        can_manage_company_org: flag(mayManage(state, person, { projectId: 0 })),
        can_manage_project_org: flag(mayManage(state, person, { projectId: params.number('project_id', 0) || person.projectId })),
        is_show: flag(mayAdd && !projectsOf(state, company).length),
      }
    }),

    get('v5/org-template-node/tree', call => {
      const { state, params, person } = call
      const company = namedCompany(call)
      if (params.number('template_id') !== company.templateId) throw new Refusal('组织架构模板不存在')
      // The company's own tree is asked for without any project, not with project 0.
      const isOfProject = params.has('project_id')
      // Without `project_id` this is 0 and means the company's tree. A `project_id` of 0 that was
      // sent gives the same number, but `isOfProject` is then true and the answer is an empty
      // list.
      const projectId = params.number('project_id', 0)
      if (!isOfProject && !isWhole(call) && !may(state, person, 'viewCompany')) throw new Refusal('您没有查看企业组织架构的权限')
      return {
        org_type: isOfProject ? 2 : 1,
        list: isOfProject && !projectId ? [] : treeOf(state, person, company, projectId),
        org_identities_id: person.identityId,
      }
    }),
  ],
}

/** Whoever writes to colleagues chooses among all of them. */
const isWhole = ({ params }: MemberCall) => params.number('is_show_all', 0) === 1

/** The organisation pages name a company by the number of its organisation, not by one of the caller's identities. */
export function namedCompany({ state, params, person }: MemberCall) {
  // The company comes from the caller's place; the number in the request can only confirm it, not
  // choose another.
  const company = companyOf(state, person)
  if (params.number('identities_id') !== company.organisationId) throw new Refusal('组织不存在')
  return company
}

const byId = <Row extends { id: number }>(rows: Row[]) => new Map(rows.map(row => [row.id, row]))

/**
 * Rows keep their order within a group, so it is enough to sort them once before grouping.
 */
function groupBy<Row>(rows: Row[], keyOf: (row: Row) => number) {
  const groups = new Map<number, Row[]>()
  for (const row of rows) {
    const group = groups.get(keyOf(row))
    if (group) group.push(row)
    else groups.set(keyOf(row), [row])
  }
  return groups
}

/**
 * One seat joined with whoever holds it; somebody in two departments has two of these with the
 * same `person`.
 */
interface Member {
  seat: Seat
  person: Person
  user: User
  isMe: 0 | 1
}

/** A node of the answer, with the people in it and below it: somebody in two departments counts once. */
interface Branch {
  node: object
  people: Set<Person>
}

function treeOf(state: State, viewer: Person, { id: companyId, templateId }: Company, projectId: number) {
  // Looked up by id once for each seat, so maps spare a search through the lists every time.
  const [persons, identities, users] = [byId(state.persons), byId(state.identities), byId(state.users)]
  // `isMe` compares users, as one user can have several persons.
  const ownUserId = identities.get(viewer.identityId)!.userId
  const membersIn = groupBy(inOrder(state.seats).flatMap((seat): Member[] => {
    const person = persons.get(seat.personId)!
    const { userId, leftAt } = identities.get(person.identityId)!
    // The empty list drops the seat from the result. Somebody can have left this place or the
    // whole company, and either is enough.
    return person.leftAt || leftAt ? [] : [{ seat, person, user: users.get(userId)!, isMe: userId === ownUserId ? 1 : 0 }]
  }), ({ seat }) => seat.nodeId)
  const nodes = state.nodes.filter(node => node.companyId === companyId && node.projectId === projectId)
  const nodesBelow = groupBy(inOrder(nodes), ({ parentId }) => parentId)
  // No project is found for 0, so the nodes of the company's tree carry null here.
  const organisationId = state.projects.find(({ id }) => id === projectId)?.organisationId ?? null

  // Builds a node after those below it, because its count needs their people.
  function grow(node: OrgNode): Branch {
    const members = membersIn.get(node.id) ?? []
    const holder = members.find(({ seat }) => seat.isLeader)
    const others = members.filter(member => member !== holder)
    const below = (nodesBelow.get(node.id) ?? []).map(grow)
    // The set compares `Person` objects, and both seats of somebody lead to the same one. With A
    // and B here and B and C in a department below, it holds three people, not four.
    const people = new Set([members.map(({ person }) => person), ...below.map(({ people }) => [...people])].flat())
    const shared = { template_id: templateId, org_pm_project_id: organisationId }
    return {
      people,
      node: {
        ...describeNode(node),
        ...describeHolder(node, holder),
        ...shared,
        person_num: people.size,
        show_person_num: others.length ? 1 : 0,
        children: numbered([...others.map(other => ({ ...describePerson(other), ...shared })), ...below.map(({ node }) => node)]),
      },
    }
  }
  // Top nodes have the parent 0, and a tree may have several of them.
  return numbered((nodesBelow.get(0) ?? []).map(root => grow(root).node))
}

/**
 * Counts people and nodes in one sequence from 1; the `sort` kept in `state` never reaches the
 * app.
 */
const numbered = (siblings: object[]) => siblings.map((sibling, index) => ({ ...sibling, sort: index + 1 }))

const describeNode = ({ id, parentId, name, nodeType, isDivision, teamKind, workTypes }: OrgNode) => ({
  id,
  pid: parentId,
  name,
  node_type: nodeType,
  is_division: isDivision ? 1 : 0,
  team_kind: teamKind,
  work_type: workTypes.length ? JSON.stringify(workTypes) : '',
  is_enable: 1,
})

/**
 * Without a leader this is undefined, and spreading that adds no field, so `holder_id` is missing
 * rather than empty.
 */
const describeHolder = ({ nodeType }: OrgNode, holder?: Member) => holder && {
  holder_id: holder.person.id,
  holder_name: holder.user.name,
  holder_position: holder.seat.position,
  holder_mobile: holder.user.phone,
  holder_role: nodeType === 1 ? '负责人' : '',
  holder_is_me: holder.isMe,
}

/**
 * `id` is the seat's, so somebody in two departments appears as two entries with different ids.
 * Calls that change a person need `org_self_person_id` instead.
 */
const describePerson = ({ seat, person, user, isMe }: Member) => ({
  id: seat.id,
  pid: seat.nodeId,
  name: user.name,
  isUser: 1,
  org_self_person_id: person.id,
  position: seat.position,
  mobile: user.phone,
  header: user.avatar ?? '',
  isLeader: seat.isLeader ? 1 : 0,
  isAdmin: isAdministrator(person) ? 1 : 0,
  isMe,
})
