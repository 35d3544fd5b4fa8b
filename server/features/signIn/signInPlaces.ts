import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf, ownPersons, type Person } from '../account/people'
import { mustUse } from '../organisation/menu'
import { projectsOf, type Company, type Point, type Project } from '../organisation/organisation'
import { fileOf, openFile } from '../project/projectFiles'
import { projectsInView } from '../staff/memberProjects'

declare module '../organisation/organisation' {
  interface Company { office?: Office }
}

/** Where people sign in, and how many metres around it. */
export interface Office {
  address: string
  position: Point
  signRange: number
}

/** Where people sign in for their company and its projects, and who decides that. */
export const signInPlaces: Feature = {
  seed(_, { contractor, housing }) {
    const { longitude, latitude } = housing.position
    contractor.office = { address: '环城路2200号', position: { longitude: longitude + 0.02, latitude }, signRange: 200 }
  },

  operations: [
    post('v5/signed/getall', ({ state, user, person }) => {
      const company = companyOf(state, person)
      const own = ownPersons(state, user).filter(place => companyOf(state, place) === company)
      const ids = new Set(own.map(({ projectId }) => projectId))
      return {
        company: ids.has(0) ? describe({ id: company.id, name: company.name, office: company.office }) : null,
        projects: projectsOf(state, company).filter(({ id }) => ids.has(id))
          .map(project => ({ ...describe({ ...project, office: officeOf(project) }), prid: project.id })),
      }
    }),
    get('signed/getall', ({ state, person }) => projectsInView(state, person).map(({ id, name }) => ({ prid: id, Name: name }))),

    get('project/officelist', call => managed(call)
      .filter(({ position, name }) => position.longitude && name.includes(call.params.text('search', '')))
      .map(project => ({ ID: project.id, Name: project.name, InnCode: fileOf(call.state, project).number }))),
    get('project/oneoffice', call => {
      const project = one(managed(call), call.params.number('id'))
      const { address, position, signRange, name } = project
      return {
        Name: name,
        InnCode: fileOf(call.state, project).number,
        groundassign: leadersOf(call.state, project),
        PrjPositionXYVal: pointText(position),
        PrjPositionName: address,
        SignRange: position.longitude ? signRange : '',
      }
    }),
    get('project/modify', call => ({ groundassign: leadersOf(call.state, one(managed(call), call.params.number('id'))) })),
    post('project/saveoffice', call => {
      const project = one(managed(call), call.params.number('id'))
      keep(call, project)
    }),
    post('project/addoffice', call => {
      const { state, person } = call
      managed(call)
      const project = state.add<Project>(state.projects, {
        companyId: companyOf(state, person).id,
        name: '',
        address: '',
        position: { longitude: 0, latitude: 0 },
        signRange: 0,
        needsExam: false,
        organisationId: 0,
      })
      openFile(state, project, { createdBy: call.user.id })
      keep(call, project)
    }),

    get('v5/project/locationlist', call => {
      const { state, person } = call
      const company = companyOf(state, person)
      const row = (ID: number, Name: string, location_type: string, { address, position, signRange }: Office) => ({
        ID, Name, location_type, PrjPositionName: address, PrjPositionXYVal: pointText(position), SignRange: signRange,
      })
      return [
        ...company.office ? [row(company.id, company.name, 'company', company.office)] : [],
        ...projectsOf(state, company).filter(({ position }) => position.longitude)
          .map(project => row(project.id, project.name, 'project', project)),
      ]
    }),
    post('v5/project/locationproject', ({ state, person }) => {
      const company = companyOf(state, person)
      return {
        company: { id: company.id, name: company.name, has_coordinate: company.office ? 1 : 0 },
        projects: projectsOf(state, company)
          .map(({ id, name, position }) => ({ prid: id, name, has_coordinate: position.longitude ? 1 : 0 })),
      }
    }),
    post('v5/project/savelocation', call => {
      mustUse(call, 'dakazuobiao')
      const { state, person, params } = call
      const company = companyOf(state, person)
      const office = {
        address: params.text('name'),
        position: { longitude: params.number('longitude'), latitude: params.number('latitude') },
        signRange: params.number('signrange'),
      }
      if (!params.has('company_id')) return void Object.assign(one(projectsOf(state, company), params.number('prid')), office)
      if (params.number('company_id') !== company.id) throw new Refusal('只能设置自己公司的坐标')
      company.office = office
    }),
  ],
}

export const pointText = ({ longitude, latitude }: Point) => (longitude ? JSON.stringify({ Longitude: longitude, Latitude: latitude }) : '')

const officeOf = (project: Project): Office | undefined => (project.position.longitude ? project : undefined)

const describe = ({ id, name, office }: { id: number; name: string; office?: Office }) =>
  ({ id, name, sign_range: office?.signRange ?? '', prj_position_xyval: office ? pointText(office.position) : '' })

/** Where somebody works: their project, or the company itself. */
export function workplaceOf(state: State, person: Person, company: Company = companyOf(state, person)) {
  const project = state.projects.find(({ id }) => id === person.projectId)
  return { name: project?.name ?? company.name, office: project ? officeOf(project) : company.office }
}

function managed(call: MemberCall) {
  mustUse(call, 'bangongdidian')
  return projectsOf(call.state, companyOf(call.state, call.person))
}

const leadersOf = (state: State, project: Project) =>
  fileOf(state, project).subcontractLeaderIds.map(id => ({ UserID: id, username: one(state.users, id).name }))

function keep({ state, params }: MemberCall, project: Project) {
  const point = params.has('longitude')
    ? { longitude: params.number('longitude'), latitude: params.number('latitude') }
    : { longitude: 0, latitude: 0 }
  Object.assign(project, {
    name: params.text('proname'),
    address: params.text('location', ''),
    position: point,
    signRange: params.number('signrange', 0),
  })
  const subcontractLeaderIds = params.numbers('userids', [])
  Object.assign(fileOf(state, project), { number: params.text('code', ''), subcontractLeaderIds })
}
