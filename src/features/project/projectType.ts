import { addOnce } from '@/common/addOnce'
import { listOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'

export interface TypeSpecItem {
  attr_name: string
  isTicked: boolean
  /** Brought by the user or a template; it can be taken away again. */
  isCustom?: boolean
}

export interface TypeProcess {
  name: string
  process: { name: string; is_photo_accept: boolean }[]
}

export interface ProjectTypeTemplate {
  id: number
  name: string
  attr?: { attr_name: string }[] | null
  project_process?: { name: string; attr_values?: { name: string; is_photo_accept?: Numeric | null }[] | null }[] | null
}

export interface ProjectType {
  name: string
  specifications: TypeSpecItem[]
  processes: TypeProcess[]
}

export async function startType() {
  const [templates, common] = await Promise.all([
    api.v2workmajortypegetList<ProjectTypeTemplate[]>(),
    api.v2workmajortypegetCommonAttr<{ attr_name: string }[]>(),
  ])
  const specifications = listOf(common).map(({ attr_name }): TypeSpecItem => ({ attr_name, isTicked: false }))
  return { templates: listOf(templates), type: { name: '', specifications, processes: [] } as ProjectType }
}

/** Keeps what is ticked of the common specifications, and adds the template's own. */
export function followTemplate({ specifications }: ProjectType, template: ProjectTypeTemplate): ProjectType {
  const { name, attr, project_process } = template
  const wanted = (attr ?? []).map(({ attr_name }) => attr_name)
  const common = specifications.filter(({ isCustom }) => !isCustom)
  const isCommon = (text: string) => common.some(({ attr_name }) => attr_name === text)
  return {
    name,
    specifications: [
      ...common.map(item => ({ ...item, isTicked: item.isTicked || wanted.includes(item.attr_name) })),
      ...wanted.filter(text => !isCommon(text)).map(attr_name => ({ attr_name, isTicked: true, isCustom: true })),
    ],
    processes: (project_process ?? []).map(({ name, attr_values }) => ({
      name,
      process: (attr_values ?? []).map(({ name, is_photo_accept }) => ({ name, is_photo_accept: Boolean(Number(is_photo_accept)) })),
    })),
  }
}

/** Swaps an entry with its neighbour, if it has one there. */
export function move<T>(list: T[], index: number, by: -1 | 1) {
  const other = index + by
  if (other < 0 || other >= list.length) return
  ;[list[index], list[other]] = [list[other]!, list[index]!]
}

export const addType = addOnce('新项目类型', {
  toSend: ({ name, specifications, processes }: ProjectType) => ({
    name: name.trim(),
    attr_name: specifications.filter(({ isTicked }) => isTicked).map(({ attr_name }) => attr_name),
    project_process: processes.map(({ name, process }) => ({
      name,
      process: process.map(({ name, is_photo_accept }) => ({ name, is_photo_accept: is_photo_accept ? 1 : 0 })),
    })),
  }),
  send: api.v2workmajortypeadd,
  list: async () => listOf(await api.parjectType<{ ID: Id; MajorType: string }[]>()),
  asSent: ({ MajorType: name }) => ({ name }),
  showsEnough: true,
})
