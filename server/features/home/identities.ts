/*
 * Tells a user in which places they can work, describes the current one and moves them to another.
 * An identity ties the user to a company, and its persons are the places within it: one with
 * projectId 0 for the office, others for projects. Requests arrive with the current person, which
 * is absent for a user without a company. Only the change of place writes anything, to the session
 * and to the user; the other operations derive their answers from the state on each call.
 */
import { get, post, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import {
  companyOf, identitiesOf, isAdministrator, isManager, mainSeat, ownPerson, ownPersons, personsOf, roles,
  type Identity, type Person, type User,
} from '../account/people'
import { unreadMessages } from '../notices/messageCentre'
import { schemeOf } from '../organisation/attendanceSchemes'
import { menuOf } from '../organisation/menu'
import { may } from '../organisation/rights'
import { entryOf } from '../siteEntry/siteEntry'

/** The places in which a user works, and the change from one to another. */
export const identities: Feature = {
  admitsNewcomers: true,
  operations: [
    post('v5/user/identities', ({ state, user, current }) =>
      identitiesOf(state, user).map(identity => identityCompany(state, identity, current))),

    get('user/getinfo', ({ state, user, current, params }) => {
      // Without an id, or with the current one, the current person is used. Searching by identity
      // instead could return another project of the same company.
      const identityId = params.number('org_identities_id', 0)
      if (!identityId || identityId === current?.identityId) return userRecord(state, user, current)

      // Takes the first of the user's own persons in that identity. This only reads: the session
      // stays where it is.
      const person = ownPersons(state, user).find(person => person.identityId === identityId)
      if (!person) throw new Refusal('身份不存在')
      return userRecord(state, user, person)
    }),

    post('v2/app/user/upUserIdentitiesDefaultId', ({ state, user, session, params }) => {
      // person_id alone selects the place. The other two values must match it, so a form with a
      // stale company or project is refused before anything changes. A missing project_id means
      // the office.
      const person = ownPerson(state, user, params.number('person_id'))
      if (person.identityId !== params.number('id') || person.projectId !== params.number('project_id', 0)) {
        throw new Refusal('身份与所选公司或项目不符')
      }
      // The next login begins there, too.
      session.personId = user.personId = person.id
      // The menu is built for the new person, so the caller can show it without asking for the
      // record again.
      return menuOf(state, person)
    }),
  ],
}

function identityCompany(state: State, identity: Identity, current?: Person) {
  const persons = personsOf(state, identity)
  const company = one(state.companies, identity.companyId)
  // An identity may have projects only; its position is then an empty string.
  const office = persons.find(person => !person.projectId)
  const position = office ? mainSeat(state, office).position : ''
  // The outer default_id is 1 if the current person is among these persons, the inner one just for
  // that person. Without a current person, undefined matches no id and all marks are 0.
  return {
    id: identity.id,
    company_name: company.name,
    default_id: persons.some(({ id }) => id === current?.id) ? 1 : 0,
    position_name: position,
    departments: { position_name: position },
    project: persons.map(person => ({
      project_id: person.projectId,
      name: person.projectId ? one(state.projects, person.projectId).name : company.name,
      default_id: person.id === current?.id ? 1 : 0,
      is_msg: unreadMessages(state, person).length > 0 ? 1 : 0,
      pending_state: entryOf(state, person)?.pending ?? 0,
      position_name: mainSeat(state, person).position,
      departments: {
        person_id: person.id,
        division_name: departmentName(state, person),
        position_name: mainSeat(state, person).position,
      },
    })),
  }
}

function departmentName(state: State, person: Person) {
  // A seat without a node has no department to name, so the lookup is skipped.
  const { nodeId } = mainSeat(state, person)
  return nodeId ? one(state.nodes, nodeId).name : ''
}

function userRecord(state: State, user: User, person?: Person) {
  const own = { ID: user.id, Name: user.name, url: user.avatar }
  // A user without a place still gets a record: has_company tells the client, and the empty menu
  // keeps app_menu a list.
  if (!person) return { ...own, has_company: 0, app_menu: [] }

  const company = companyOf(state, person)
  const entry = entryOf(state, person)
  const scheme = schemeOf(state, person)
  // ID stays the same across places, while org_self_person_id and org_identities_id follow the
  // person. Without a site entry, pending is 0 and the entry's id undefined. The scheme's days go
  // out as text, so [1, 2, 3] becomes "1,2,3".
  return {
    ...own,
    TypeID: person.role,
    typename: roles[person.role],
    groupid: company.id,
    GroupID: company.id,
    groupname: company.name,
    dname: departmentName(state, person),
    Rank: person.rank,
    auth: person.hasExtraRight ? 1 : 0,
    has_company: 1,
    labor_entry_pending: entry?.pending ?? 0,
    labor_entry_id: entry?.id,
    app_menu: menuOf(state, person),
    category: person.projectId ? 2 : 1,
    project_id: person.projectId,
    org_identities_id: person.identityId,
    org_self_person_id: person.id,
    identities_id: company.organisationId,
    template_id: company.templateId,
    division_id: mainSeat(state, person).nodeId,
    staff_type: isManager(person) ? 2 : 1,
    is_manager: isManager(person) ? 1 : 0,
    is_supper_manager: isAdministrator(person) ? 1 : 0,
    is_show_enterprise_org: may(state, person, 'viewCompany') ? 1 : 0,
    is_edit_enterprise_org: may(state, person, 'editCompany') ? 1 : 0,
    is_engineer_specialty: 2,
    attendance: scheme && { ...scheme, days: scheme.days.join(',') },
  }
}
