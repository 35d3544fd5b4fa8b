import { get, type Feature } from '../feature'
import { one } from '../state'
import { companyOf } from './people'

declare module '../state' {
  interface State { labourTemplates: LabourTemplate[] }
}

/** The trades that a project takes workers on for. */
interface LabourTemplate {
  id: number
  projectId: number
  name: string
  workTypes: string[]
}

export const labourTemplates: Feature = {
  tables: ['labourTemplates'],

  seed(state, { housing }) {
    state.add(state.labourTemplates, { projectId: housing.id, name: '主体结构', workTypes: ['钢筋工', '木工', '混凝土工'] })
    state.add(state.labourTemplates, { projectId: housing.id, name: '装饰装修', workTypes: ['木工', '油漆工'] })
  },

  operations: [
    get('v5/labor-specialty/index', ({ state, params, person }) => {
      const project = one(state.projects.filter(({ companyId }) => companyId === companyOf(state, person).id), params.number('project_id'))
      return state.labourTemplates
        .filter(({ projectId }) => projectId === project.id)
        .map(({ id, name, workTypes }) => ({ id, name, wage_config: workTypes.map(name => ({ name })) }))
    }),
  ],
}
