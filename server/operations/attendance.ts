import { get, post, type MemberCall } from '../operation'
import { openSignIn, position, signInsOf, signInsOfToday, TIME } from '../records/attendance'
import { distance } from '../records/organisation'
import { currentPerson, ownPersons } from '../records/people'
import { entryObstacle } from '../records/siteEntry'
import { one } from '../state'

export const attendance = [
  get('signed/maxsigned', ({ state, user }) => {
    const place = signInsOf(state, user).at(-1) ?? currentPerson(state, user)
    return { proid: place?.projectId ?? 0 }
  }),

  get('v5/signed/checksigned', call => {
    if (call.params.has('latitude')) signInAutomatically(call)
    return signState(call)
  }),

  post('signed/modifypost', ({ state, user, params }) => {
    const signIn = openSignIn(state, user, params.number('id'), 'personal')
    signIn.end = {
      at: state.now().format(TIME),
      from: position(params),
      isTransfer: params.number('isturn') === 1,
      isOutOfRange: params.number('is_anomaly') === 1,
    }
  }),
]

function signState({ state, user }: MemberCall) {
  const today = signInsOfToday(state, user)
  const current = today.find(signIn => !signIn.end)
  if (!current) return { signed: 0, turn: today.at(-1)?.end?.isTransfer ? 1 : 0 }

  const project = one(state.projects, current.projectId)
  return {
    signed: 1,
    is_team_signed: current.leaderPersonId ? 1 : 0,
    data: { ID: current.id, WorkRemark: current.workRemark },
    count: today.filter(signIn => signIn.end?.isTransfer).length,
    proname: project.name,
    prodata: {
      PrjPositionXYVal: JSON.stringify({ Longitude: project.position.longitude, Latitude: project.position.latitude }),
      SignRange: project.signRange,
    },
  }
}

/** Signs people in who open the app on their site. Whoever has signed out for the day stays signed out. */
function signInAutomatically({ state, user, params }: MemberCall) {
  const last = signInsOfToday(state, user).at(-1)
  if (last && !last.end?.isTransfer) return

  const startedFrom = position(params)
  const person = ownPersons(state, user).find(person => {
    const project = state.projects.find(({ id }) => id === person.projectId)
    return project && !entryObstacle(state, person) && distance(project.position, startedFrom) <= project.signRange
  })
  if (!person) return

  const startedAt = state.now().format(TIME)
  state.add(state.signIns, { personId: person.id, projectId: person.projectId, startedAt, startedFrom, workRemark: '' })
}
