import { publicGet, publicPost } from '../operation'
import { projectsOf, type OrgNode } from '../records/organisation'
import { companyType, officePositions, positionsAt } from '../records/templates'
import { one, type State } from '../state'

/** Where somebody can register to work: also people without a login choose from these lists. */
export const workplaces = [
  publicGet('user/getcompany', ({ state }) =>
    state.companies.filter(({ kind }) => kind === 1).map(({ id, name }) => ({ ID: id, Name: name }))),

  publicGet('v5/group/index', ({ state, params }) => state.companies
    .filter(({ kind }) => kind === params.number('type'))
    .map(company => ({ id: company.id, name: company.name, company_type: companyType(company) }))),

  publicGet('v5/project/project', ({ state, params }) =>
    projectsOf(state, one(state.companies, params.number('id'))).map(({ id, name }) => ({ id, name }))),

  publicGet('v5/group/department', ({ state, params }) => {
    const { id } = one(state.companies, params.number('id'))
    return departments(state, node => node.companyId === id && !node.projectId)
  }),

  publicGet('v5/project/structure', ({ state, params }) => {
    const { id } = one(state.projects, params.number('id'))
    return departments(state, node => node.projectId === id)
  }),

  publicGet('v5/group/position', ({ state, params }) => positionsAt(one(state.nodes, params.number('id')))),
  publicGet('v5/project/position', ({ state, params }) => positionsAt(one(state.nodes, params.number('id')))),
  publicPost('v2/app/user/asyncPosition', () => officePositions),
]

interface Department {
  id: number
  name: string
  children: Department[]
}

function departments(state: State, isIn: (node: OrgNode) => boolean, parentId = 0): Department[] {
  return state.nodes
    .filter(node => node.parentId === parentId && node.nodeType === 1 && isIn(node))
    .map(({ id, name }) => ({ id, name, children: departments(state, isIn, id) }))
}
