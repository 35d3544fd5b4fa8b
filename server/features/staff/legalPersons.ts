import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf, isEmployed, mainSeat, userOf, type Person } from '../account/people'
import { mustUse } from '../organisation/menu'
import { projectsOf, type Company, type Project } from '../organisation/organisation'
import { mustManage, personToChange } from '../organisation/rights'

declare module '../../state' {
  interface State { legalPersons: LegalPerson[] }
}

declare module '../organisation/organisation' {
  interface Company {
    /** Absent for the one who was added first. */
    defaultLegalId?: number
  }
  interface Project {
    /** Signs in place of the company's default. */
    legalId?: number
  }
}

/** Somebody whose signature stands for their company in labour contracts. */
interface LegalPerson {
  id: number
  personId: number
}

export const legalPersons: Feature = {
  tables: ['legalPersons'],

  seed(state, { administrator }) {
    state.add(state.legalPersons, { personId: administrator.personId! })
  },

  operations: [
    get('v5/company-legal/list', call => {
      mustUse(call, 'qiyefaren')
      return overview(call)
    }),

    post('v5/company-legal/add', call => {
      const { id: personId } = personToChange(call, call.params.number('org_self_person_id'))
      if (legalsOf(call.state, own(call)).some(legal => legal.personId === personId)) throw new Refusal('该人员已是企业法人')
      return change(call, state => { state.add(state.legalPersons, { personId }) })
    }),

    post('v5/company-legal/set-default', call => {
      const { id } = named(call)
      return change(call, () => { own(call).defaultLegalId = id })
    }),

    post('v5/company-legal/delete', call => {
      const { id } = named(call)
      return change(call, state => {
        state.legalPersons = state.legalPersons.filter(legal => legal.id !== id)
        for (const project of state.projects) if (project.legalId === id) delete project.legalId
      })
    }),

    post('v5/company-legal/assign-projects', call => {
      const { id } = named(call)
      const projects = projectsOf(call.state, own(call))
      const chosen = call.params.numbers('project_ids').map(projectId => one(projects, projectId))
      return change(call, () => {
        for (const project of projects) {
          if (chosen.includes(project)) project.legalId = id
          else if (project.legalId === id) delete project.legalId
        }
      })
    }),
  ],
}

const own = ({ state, person }: MemberCall) => companyOf(state, person)

/** In the order in which they were added; who has left the company signs no more. */
const legalsOf = (state: State, company: Company) => state.legalPersons.filter(({ personId }) => {
  const person = one(state.persons, personId)
  return companyOf(state, person) === company && isEmployed(state, person)
})

const named = (call: MemberCall) => one(legalsOf(call.state, own(call)), call.params.number('id'))

/** Every change answers what holds afterwards. */
function change(call: MemberCall, apply: (state: State) => void) {
  mustManage(call, { projectId: 0 })
  apply(call.state)
  return overview(call)
}

const defaultOf = (legals: LegalPerson[], { defaultLegalId }: Company) => legals.find(({ id }) => id === defaultLegalId) ?? legals[0]

/** Whose signature stands for the company in the contracts of a project, or in its own (0). */
export function signerOf(state: State, company: Company, projectId: number) {
  const legals = legalsOf(state, company)
  const assigned = legals.find(({ id }) => id === state.projects.find(({ id }) => id === projectId)?.legalId)
  const legal = assigned ?? defaultOf(legals, company)
  return legal && { person: one(state.persons, legal.personId), source: assigned ? 'project' : 'company' }
}

function overview(call: MemberCall) {
  const { state } = call
  const company = own(call)
  const projects = projectsOf(state, company)
  const legals = legalsOf(state, company)
  const defaultLegal = defaultOf(legals, company)
  const personOf = ({ personId }: LegalPerson): Person => one(state.persons, personId)
  const assignedTo = ({ legalId }: Project) => legals.find(({ id }) => id === legalId)

  return {
    has_legal: legals.length ? 1 : 0,
    legals: legals.map(legal => {
      const assigned = projects.filter(project => assignedTo(project) === legal)
      return {
        id: legal.id,
        name: userOf(state, personOf(legal)).name,
        position: mainSeat(state, personOf(legal)).position,
        mobile: userOf(state, personOf(legal)).phone,
        is_default: legal === defaultLegal,
        projects: assigned.map(({ id, name }) => ({ project_id: id, project_name: name })),
        project_ids: assigned.map(({ id }) => id),
      }
    }),
    projects: projects.map(project => {
      const signer = assignedTo(project) ?? defaultLegal
      return {
        project_id: project.id,
        project_name: project.name,
        legal_name: signer ? userOf(state, personOf(signer)).name : '',
        legal_source: assignedTo(project) ? 'project' : 'company',
      }
    }),
  }
}
