import type { Feature } from './feature'
import { appInfo } from './features/appInfo'
import { approvalFlows } from './features/approvalFlows'
import { approvals } from './features/approvals'
import { attendance } from './features/attendance'
import { attendanceSchemes } from './features/attendanceSchemes'
import { blacklist } from './features/blacklist'
import { buildings } from './features/buildings'
import { businessCodes } from './features/businessCodes'
import { companyReviews } from './features/companyReviews'
import { companyTemplates } from './features/companyTemplates'
import { contacts } from './features/contacts'
import { corrections } from './features/corrections'
import { deviceCosts } from './features/deviceCosts'
import { dutyReviews } from './features/dutyReviews'
import { entryRegistration } from './features/entryRegistration'
import { examPapers } from './features/examPapers'
import { expenses } from './features/expenses'
import { feedback } from './features/feedback'
import { files } from './features/files'
import { firms } from './features/firms'
import { flowEditing } from './features/flowEditing'
import { flowForms } from './features/flowForms'
import { flowSettings } from './features/flowSettings'
import { home } from './features/home'
import { identities } from './features/identities'
import { labourTemplates } from './features/labourTemplates'
import { leaves } from './features/leaves'
import { leaveTables } from './features/leaveTables'
import { legalPersons } from './features/legalPersons'
import { login } from './features/login'
import { memberProjects } from './features/memberProjects'
import { members } from './features/members'
import { messages } from './features/messages'
import { olderRequests } from './features/olderRequests'
import { organisation } from './features/organisation'
import { monthTables } from './features/monthTables'
import { orgNodes } from './features/orgNodes'
import { orgPeople } from './features/orgPeople'
import { orgTree } from './features/orgTree'
import { overtimes } from './features/overtimes'
import { ownSignIn } from './features/ownSignIn'
import { passwordReset } from './features/passwordReset'
import { people } from './features/people'
import { peopleOrders } from './features/peopleOrders'
import { permissions } from './features/permissions'
import { positions } from './features/positions'
import { professionalCategory } from './features/professionalCategory'
import { profile } from './features/profile'
import { projectFiles } from './features/projectFiles'
import { projects } from './features/projects'
import { projectStaff } from './features/projectStaff'
import { quickEntry } from './features/quickEntry'
import { registration } from './features/registration'
import { requests } from './features/requests'
import { resignation } from './features/resignation'
import { organisationRights } from './features/rights'
import { safetyExams } from './features/safetyExams'
import { signInChecks } from './features/signInChecks'
import { signInPlaces } from './features/signInPlaces'
import { signInReports } from './features/signInReports'
import { siteEntry } from './features/siteEntry'
import { smsCodes } from './features/smsCodes'
import { staff } from './features/staff'
import { teamAttendance } from './features/teamAttendance'
import { teamSignIn } from './features/teamSignIn'
import { workplaces } from './features/workplaces'
import { State } from './state'
import { beginStory } from './story'

/** Everything that the server keeps and answers. A feature that needs what another begins with stands after it. */
export const features: Feature[] = [
  appInfo,
  organisation,
  companyTemplates,
  workplaces,
  people,
  organisationRights,
  orgTree,
  orgNodes,
  orgPeople,
  positions,
  members,
  permissions,
  staff,
  memberProjects,
  firms,
  projectFiles,
  signInPlaces,
  buildings,
  projectStaff,
  projects,
  legalPersons,
  labourTemplates,
  smsCodes,
  login,
  passwordReset,
  registration,
  profile,
  professionalCategory,
  identities,
  files,
  contacts,
  siteEntry,
  entryRegistration,
  examPapers,
  safetyExams,
  attendanceSchemes,
  attendance,
  teamSignIn,
  teamAttendance,
  ownSignIn,
  signInChecks,
  monthTables,
  signInReports,
  businessCodes,
  quickEntry,
  messages,
  approvalFlows,
  flowForms,
  flowSettings,
  flowEditing,
  requests,
  resignation,
  corrections,
  leaves,
  overtimes,
  olderRequests,
  expenses,
  deviceCosts,
  leaveTables,
  peopleOrders,
  companyReviews,
  dutyReviews,
  approvals,
  home,
  feedback,
  blacklist,
]

export function createState(now: () => Date) {
  const state = new State(now)
  for (const { tables = [] } of features) for (const name of tables) state[name] = []
  const story = beginStory(state)
  for (const { seed } of features) seed?.(state, story)
  return state
}
