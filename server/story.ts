import { accounts } from './accounts'
import { hashPassword } from './features/account/login'
import { takePlace, type Job, type User } from './features/account/people'
import { addNode, found, openOffice, topNode, type OrgNode, type Point } from './features/organisation/organisation'
import { one, TIME, type State } from './state'

export type Story = ReturnType<typeof beginStory>

/** A contractor with two projects, and the people there. What they have done so far is told by each feature. */
export function beginStory(state: State) {
  const places = build(state)
  return { ...places, ...employ(state, places) }
}

/** Everything happens around this point of the map. */
const centre: Point = { longitude: 121.2486, latitude: 31.3958 }

function build(state: State) {
  const contractor = found(state, { kind: 1, name: '上海澄垣建设工程有限公司', code: '91310114MA1GXK7T3B', natureId: 1 })
  const labour = found(state, { kind: 1, name: '上海砺行建筑劳务有限公司', code: '91310114MA1GYP2R8D', natureId: 3 })
  const service = found(state, { kind: 1, name: '上海檀筑信息科技有限公司', code: '91310114MA1GZT5N6C', natureId: 4 })
  found(state, { kind: 2, name: '机电安装分部', parentId: contractor.id })
  found(state, { kind: 3, name: '质量攻关工作组', parentId: contractor.id })
  found(state, { kind: 4, name: '测量放线团队', parentId: contractor.id })
  // Whoever registered it left the name open.
  found(state, { kind: 5, name: '', parentId: contractor.id })

  const housing = state.add(state.projects, {
    companyId: contractor.id,
    name: '云栖苑A&B地块住宅',
    address: '环城路2390号',
    position: centre,
    signRange: 300,
    needsExam: true,
    organisationId: 0,
  })
  const tunnel = state.add(state.projects, {
    companyId: contractor.id,
    name: '胜辛路综合管廊（二期）',
    address: '胜辛路',
    position: { longitude: centre.longitude + 0.012, latitude: centre.latitude + 0.006 },
    signRange: 500,
    needsExam: true,
    organisationId: 0,
  })
  const dormitory = state.add(state.projects, {
    companyId: labour.id,
    name: '工人宿舍维修',
    address: '永盛路',
    position: { longitude: centre.longitude - 0.01, latitude: centre.latitude + 0.004 },
    signRange: 200,
    needsExam: false,
    organisationId: 0,
  })

  const headquarters = topNode(state, contractor.id)!
  const management = addNode(state, headquarters, '总经办')
  const engineering = addNode(state, headquarters, '工程部')
  const finance = addNode(state, headquarters, '财务部', { isDivision: true })
  const accounting = addNode(state, finance, '会计', { nodeType: 2 })
  addNode(state, finance, '出纳', { nodeType: 2 })
  const personnel = addNode(state, headquarters, '人力行政部')
  addNode(state, headquarters, '材料设备部')

  const siteOffice = openOffice(state, housing, '云栖苑项目部')
  const crews = addNode(state, siteOffice, '主体结构施工队', { teamKind: 'team' })
  const steelCrew = addNode(state, crews, '钢筋班', { teamKind: 'class', workTypes: ['钢筋工'] })
  const formworkCrew = addNode(state, crews, '木工班', { teamKind: 'class', workTypes: ['木工'] })
  openOffice(state, dormitory, '宿舍维修组')

  return {
    contractor, labour, service, housing, tunnel, headquarters, management, engineering, finance, accounting, personnel,
    siteOffice, steelCrew, formworkCrew,
  }
}

/** Worked out once, since every reset registers all accounts anew. */
const passwords = new Map(Object.values(accounts).map(({ phone, password }) => [phone, hashPassword(password)]))

function employ(state: State, places: ReturnType<typeof build>) {
  const { contractor, labour, service, tunnel, management, engineering, finance, accounting, personnel } = places
  const { siteOffice, steelCrew, formworkCrew } = places

  const register = ({ phone, name }: Pick<User, 'phone' | 'name'>, more: Partial<User> = {}) => state.add<User>(state.users, {
    phone,
    password: passwords.get(phone)!,
    name,
    sex: 0,
    idNumber: `31011419880315${phone.slice(-4)}`,
    birthDate: '1988-03-15',
    ...more,
  })
  const assign = (user: User, { id, companyId, projectId }: OrgNode, position: string, more: Partial<Job> = {}) =>
    takePlace(state, user, companyId, { projectId, nodeId: id, position, role: 36, rank: 0, ...more })

  const administrator = register(accounts.administrator)
  assign(administrator, management, '超级管理员', { role: 1, rank: 9 })

  const manager = register(accounts.manager, {
    sex: 1,
    home: {
      location: [{ id: 310000, name: '上海市' }, { id: 310100, name: '市辖区' }, { id: 310114, name: '嘉定区' }],
      address: '新成路500弄12号601室',
    },
  })
  const managerInOffice = assign(manager, engineering, '工程部经理', { role: 9, rank: 3, isLeader: true })
  const managerOnSite = assign(manager, siteOffice, '项目经理', { role: 9, rank: 3, isLeader: true })

  const worker = register(accounts.worker)
  assign(worker, engineering, '工人')
  const workerOnSite = assign(worker, steelCrew, '钢筋工')

  const guest = register(accounts.guest)
  const guestInLabour = assign(guest, topNode(state, labour.id)!, '木工')
  const guestOnSite = assign(guest, formworkCrew, '木工')

  const foremanOnSite = assign(register(accounts.foreman), steelCrew, '钢筋班班长', { isLeader: true })

  const leaver = assign(register(accounts.leaver), engineering, '施工员')
  one(state.identities, leaver.identityId).leftAt = state.now().subtract(20, 'day').format(TIME)

  const colleague = (name: string, phone: string) => register({ phone, name }, { password: '' })
  assign(colleague('罗志强', '13900000031'), finance, '财务部经理', { role: 7, rank: 2, isLeader: true })
  const accountant = assign(colleague('许文静', '13900000032'), accounting, '会计', { isLeader: true })
  state.add(state.seats, { personId: accountant.id, nodeId: personnel.id, position: '文员', isLeader: false })

  const inTunnel = { projectId: tunnel.id, nodeId: 0, position: '普工', role: 36, rank: 0 } as const
  const examinee = takePlace(state, register(accounts.examinee), contractor.id, inTunnel)
  const applicant = assign(register(accounts.applicant), steelCrew, '普工')
  const newcomer = takePlace(state, register(accounts.newcomer), contractor.id, inTunnel)

  assign(register(accounts.operator), topNode(state, service.id)!, '平台运营', { role: 100, rank: 1 })

  register(accounts.stranger, { idNumber: '', birthDate: '' })

  return {
    administrator, manager, managerInOffice, managerOnSite, worker, workerOnSite, guestInLabour, guestOnSite, foremanOnSite,
    examinee, applicant, newcomer,
  }
}
