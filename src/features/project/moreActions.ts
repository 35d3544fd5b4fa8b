import { app_type } from '@/config'
import { givenNumber, type Numeric } from '@/common/answers'
import { chooseAction } from '@/kit/feedback'
import { openPage } from '@/kit/pages'

interface Project {
  ID: number
  Name: string
  cate_id: number
  is_accept?: Numeric
}

export const openArchive = ({ ID: id, Name: title, cate_id }: Project) => openPage('/pages/building/archiveList', { id, title, cate_id })

interface More {
  first?: Record<string, () => Promise<unknown>>
  acceptance?: '/pages/production/accept' | '/pages/production/accept2'
  hasDevices?: boolean
}

/** What else can be done with a project; `first` brings entries of the page's own. */
export async function openMore(project: Project, more: More = {}) {
  const { first, acceptance = '/pages/production/accept2', hasDevices = app_type !== 'kwel' } = more
  const { ID: id, Name: title, is_accept } = project
  const isArchived = givenNumber(is_accept) !== 0
  const entries = {
    ...first,
    归档列表及流程: () => openArchive(project),
    项目验收: () => openPage(acceptance, { id, title }),
    ...(hasDevices && { 设备状态: () => openPage('/pages/project/mvone/mvone', { id, name: title }) }),
  }
  const names = Object.keys(entries)
  const choice = await chooseAction(names.map(name =>
    (name === '项目验收' && !isArchived ? { name, disabled: true, note: '该项目未进行类型/地区归档' } : name)))
  await Object.values(entries)[choice]!()
}
