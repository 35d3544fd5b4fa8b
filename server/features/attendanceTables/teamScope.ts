import type { MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { companyOf, isEmployed, mainSeat } from '../account/people'
import { mustUse } from '../organisation/menu'
import { projectsInView } from '../staff/memberProjects'

/** Whose records a manager's tables hold: the company's own people, with those of its projects or without, or one project. */
export function scopeOf(call: MemberCall) {
  const { state, person, params } = call
  mustUse(call, 'tuanduikaoqinbiaochaxun', 'qingjiajiabantongji')
  const projects = projectsInView(state, person)
  const projectId = params.number('project_id', 0)
  if (projectId && !projects.some(({ id }) => id === projectId)) throw new Refusal('您无权查看该项目')

  const isMerged = !projectId && params.number('merge', 0) === 1
  const all = state.persons.filter(other => isEmployed(state, other)
    && companyOf(state, other) === companyOf(state, person) && (isMerged || other.projectId === projectId))
  const nodeIds = params.text('node_ids', '').split(',').filter(Boolean).map(Number)
  const nodes = state.nodes.filter(({ id }) => all.some(other => mainSeat(state, other).nodeId === id))
  return {
    persons: nodeIds.length ? all.filter(other => nodeIds.includes(mainSeat(state, other).nodeId)) : all,
    nodes,
    options: {
      org_nodes: nodes.map(({ id, name }) => ({ id, name })),
      projects: projects.map(({ id, name }) => ({ project_id: id, name })),
    },
  }
}
