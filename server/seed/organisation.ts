import { found, topNode, type Company, type Point } from '../records/organisation'
import type { State } from '../state'

/** Everything happens around this point of the map. */
const centre: Point = { longitude: 121.2486, latitude: 31.3958 }

export type Places = ReturnType<typeof seedOrganisation>

export function seedOrganisation(state: State) {
  const contractor = found(state, { kind: 1, name: '上海澄垣建设工程有限公司', code: '91310114MA1GXK7T3B', natureId: 1 })
  const labour = found(state, { kind: 1, name: '上海砺行建筑劳务有限公司', code: '91310114MA1GYP2R8D', natureId: 3 })
  found(state, { kind: 2, name: '机电安装分部', parentId: contractor.id })
  found(state, { kind: 3, name: '质量攻关工作组', parentId: contractor.id })
  found(state, { kind: 4, name: '测量放线团队', parentId: contractor.id })
  // Whoever registered it left the name open.
  found(state, { kind: 5, name: '', parentId: contractor.id })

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
  const dormitory = state.add(state.projects, {
    companyId: labour.id,
    needsExam: false,
    name: '工人宿舍维修',
    address: '永盛路',
    position: { longitude: centre.longitude - 0.01, latitude: centre.latitude + 0.004 },
    signRange: 200,
  })

  const tree = (company: Company, projectId: number) => (name: string, parentId = 0, teamKind: '' | 'team' | 'class' = '') =>
    state.add(state.nodes, { companyId: company.id, projectId, parentId, name, nodeType: 1, teamKind }).id

  const office = tree(contractor, 0)
  const top = topNode(state, contractor.id)!.id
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
  const labourTop = topNode(state, labour.id)!.id
  tree(labour, dormitory.id)('宿舍维修组')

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
