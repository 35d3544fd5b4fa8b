import type { Feature } from './feature'
import acceptance from './features/acceptance'
import account from './features/account'
import approvalFlow from './features/approvalFlow'
import approvals from './features/approvals'
import approvalSettings from './features/approvalSettings'
import attendanceTables from './features/attendanceTables'
import capital from './features/capital'
import cards from './features/cards'
import contracts from './features/contracts'
import devices from './features/devices'
import entryExams from './features/entryExams'
import expenses from './features/expenses'
import feedback from './features/feedback'
import home from './features/home'
import journals from './features/journals'
import leave from './features/leave'
import materials from './features/materials'
import notices from './features/notices'
import operator from './features/operator'
import organisation from './features/organisation'
import project from './features/project'
import quickEntry from './features/quickEntry'
import registration from './features/registration'
import resignation from './features/resignation'
import sheets from './features/sheets'
import signIn from './features/signIn'
import siteEntry from './features/siteEntry'
import staff from './features/staff'
import teamSign from './features/teamSign'
import wages from './features/wages'
import { State } from './state'
import { beginStory } from './story'

/** Everything that the server keeps and answers. An area that begins with what another has stands after it. */
export const features: Feature[] = [
  ...account,
  ...organisation,
  ...approvalFlow,
  ...approvalSettings,
  ...staff,
  ...project,
  ...signIn,
  ...quickEntry,
  ...entryExams,
  ...siteEntry,
  ...registration,
  ...home,
  ...notices,
  ...contracts,
  ...teamSign,
  ...leave,
  ...attendanceTables,
  ...resignation,
  ...devices,
  ...cards,
  ...expenses,
  ...approvals,
  ...sheets,
  ...feedback,
  ...journals,
  ...acceptance,
  ...materials,
  ...wages,
  ...capital,
  ...operator,
]

export function createState(now: () => Date) {
  const state = new State(now)
  for (const { tables = [] } of features) for (const name of tables) state[name] = []
  const story = beginStory(state)
  for (const { seed } of features) seed?.(state, story)
  return state
}
