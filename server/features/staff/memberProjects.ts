import { get, post, Reply, type Feature } from '../../feature'
import { one, type State } from '../../state'
import { companyOf, personsOf, type Identity, type Person } from '../account/people'
import { projectsOf, type Project } from '../organisation/organisation'
import { may, mustManage } from '../organisation/rights'
import { memberInView } from './staff'

declare module '../account/people' {
  interface Identity {
    /** The projects that somebody may see. Until these are chosen, it is those in which they work. */
    projectIds?: number[]
  }
}

export const memberProjects: Feature = {
  operations: [
    get('userproject/getuserproject', call => {
      const { identity } = memberInView(call, call.params.number('userid'))
      return projectsSeenBy(call.state, identity).map(describe)
    }),

    post('userproject/addproject', call => {
      const { state, params } = call
      const { identity, person } = memberInView(call, params.number('userid'))
      mustManage(call, person)
      const own = projectsOf(state, companyOf(state, person))
      identity.projectIds = params.numbers('proid').map(id => one(own, id).id)
      return new Reply(null, { message: '设置成功' })
    }),

  ],
}

/** All of the company's for whoever may see the company. */
export const projectsInView = (state: State, person: Person) => may(state, person, 'viewCompany')
  ? projectsOf(state, companyOf(state, person))
  : projectsSeenBy(state, one(state.identities, person.identityId))

function projectsSeenBy(state: State, identity: Identity) {
  const ids = identity.projectIds ?? personsOf(state, identity).map(({ projectId }) => projectId)
  return state.projects.filter(({ id }) => ids.includes(id))
}

const describe = ({ id, name }: Project) => ({ id, prid: id, Name: name })
