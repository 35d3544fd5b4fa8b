/*
 * Answers the lists from which somebody picks a workplace before having an account: companies,
 * their projects, departments and positions. The choices narrow step by step, as the id from one
 * list is the parameter of the next. The handlers only read the state.
 */
import { publicGet, publicPost, type Feature } from '../../feature'
import { one } from '../../state'
import { companyNodes, projectsOf, type OrgNode } from '../organisation/organisation'
import { inOffices, positionsAt } from '../organisation/positions'
import { companyType } from './companyTemplates'

/** Where somebody can register to work: also people without a login choose from these lists. */
export const workplaces: Feature = {
  operations: [
    publicGet('user/getcompany', ({ state }) =>
      state.companies.filter(({ kind }) => kind === 1).map(({ id, name }) => ({ ID: id, Name: name }))),

    publicGet('v5/group/index', ({ state, params }) => state.companies
      .filter(({ kind }) => kind === params.number('type'))
      .map(company => ({ id: company.id, name: company.name, company_type: companyType(company) }))),

    // A company is named by its own number, or by that of somebody's belonging to it.
    publicGet('v5/project/project', ({ state, params }) => {
      const id = params.number('id')
      // Identities are searched first, so a number that is both an identity's and a company's
      // means the company of that identity.
      const companyId = state.identities.find(identity => identity.id === id)?.companyId ?? id
      return projectsOf(state, one(state.companies, companyId)).map(({ id, name }) => ({ id, name }))
    }),

    publicGet('v5/group/department', ({ state, params }) =>
      departments(companyNodes(state, one(state.companies, params.number('id')).id))),

    publicGet('v5/project/structure', ({ state, params }) => {
      const { id } = one(state.projects, params.number('id'))
      return departments(state.nodes.filter(({ projectId }) => projectId === id))
    }),

    publicGet('v5/group/position', ({ state, params }) => positionsAt(state, one(state.nodes, params.number('id')))),
    publicGet('v5/project/position', ({ state, params }) => positionsAt(state, one(state.nodes, params.number('id')))),
    publicPost('v2/app/user/asyncPosition', () => inOffices),
  ],
}

interface Department {
  id: number
  name: string
  children: Department[]
}

/**
 * Builds the tree from a flat list by looking for the children of each node in turn, starting at
 * parent 0. Nodes of another type are left out together with whatever hangs below them, and a node
 * without children gets an empty list.
 */
function departments(nodes: OrgNode[], parentId = 0): Department[] {
  return nodes
    .filter(node => node.parentId === parentId && node.nodeType === 1)
    .map(({ id, name }) => ({ id, name, children: departments(nodes, id) }))
}
