import type { Company, Point } from '../records/organisation'
import type { State } from '../state'

/** Everything happens around this point of the map. */
const centre: Point = { longitude: 121.2486, latitude: 31.3958 }

export type Places = ReturnType<typeof seedOrganisation>

export function seedOrganisation(state: State) {
  const found = (name: string, code: string) =>
    state.add(state.companies, { name, code, organisationId: state.newId(), templateId: state.newId() })
  const contractor = found('上海澄垣建设工程有限公司', '91310114MA1GXK7T3B')
  const labour = found('上海砺行建筑劳务有限公司', '91310114MA1GYP2R8D')

  const project = { companyId: contractor.id, needsExam: true }
  const housing = state.add(state.projects, {
    ...project,
    name: '云栖苑A&B地块住宅',
    address: '环城路2390号',
    position: centre,
    signRange: 300,
  })
  const tunnel = state.add(state.projects, {
    ...project,
    name: '胜辛路综合管廊（二期）',
    address: '胜辛路',
    position: { longitude: centre.longitude + 0.012, latitude: centre.latitude + 0.006 },
    signRange: 500,
  })

  const tree = (company: Company, projectId: number) => (name: string, parentId = 0, teamKind: '' | 'team' | 'class' = '') =>
    state.add(state.nodes, { companyId: company.id, projectId, parentId, name, nodeType: 1, teamKind }).id

  const office = tree(contractor, 0)
  const top = office(contractor.name)
  const departments = {
    management: office('总经办', top),
    engineering: office('工程部', top),
    finance: office('财务部', top),
    people: office('人力行政部', top),
    supplies: office('材料设备部', top),
  }

  const site = tree(contractor, housing.id)
  const siteTop = site('云栖苑项目部')
  const crews = site('主体结构施工队', siteTop, 'team')
  const siteTeams = {
    top: siteTop,
    steel: site('钢筋班', crews, 'class'),
    formwork: site('木工班', crews, 'class'),
  }
  const labourTop = tree(labour, 0)(labour.name)

  const scheme = {
    worktype: 0,
    auto_holiday: 1,
    late_time: 15,
    absent_time: 4,
    no_sign_out_notify: 1,
    notify_time: '21:00',
  } as const
  state.add(state.schemes, {
    ...scheme,
    nodeId: top,
    hour: 8,
    days: [1, 2, 3, 4, 5],
    starttime: '08:30:00',
    endtime: '17:30:00',
    reststarttime: '12:00:00',
    restendtime: '13:00:00',
  })
  state.add(state.schemes, {
    ...scheme,
    nodeId: siteTop,
    auto_holiday: 0,
    hour: 9,
    days: [1, 2, 3, 4, 5, 6],
    starttime: '07:00:00',
    endtime: '17:30:00',
    reststarttime: '11:30:00',
    restendtime: '13:00:00',
  })

  return { contractor, labour, housing, tunnel, departments, siteTeams, labourTop }
}
