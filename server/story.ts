import { accounts } from './accounts'
import { hashPassword } from './features/account/login'
import { takePlace, type Job, type User } from './features/account/people'
import { addNode, found, openOffice, topNode, type Company, type OrgNode, type Point } from './features/organisation/organisation'
import { one, type State } from './state'

export type Story = ReturnType<typeof beginStory>

/** A contractor with two projects, and the people there. What they have done so far is told by each feature. */
export function beginStory(state: State) {
  const places = foundPlaces(state)
  return { ...places, ...employ(state, places) }
}

/** Everything happens around this point of the map. */
const centre: Point = { longitude: 121.2486, latitude: 31.3958 }

function foundPlaces(state: State) {
  const contractor = found(state, { kind: 1, name: '上海澄垣建设工程有限公司', code: '91310114MA1GXK7T3B', natureId: 1 })
  const labour = found(state, { kind: 1, name: '上海砺行建筑劳务有限公司', code: '91310114MA1GYP2R8D', natureId: 3 })
  const service = found(state, { kind: 1, name: '上海檀筑信息科技有限公司', code: '91310114MA1GZT5N6C', natureId: 4 })
  found(state, { kind: 2, name: '机电安装分部', parentId: contractor.id })
  found(state, { kind: 3, name: '质量攻关工作组', parentId: contractor.id })
  found(state, { kind: 4, name: '测量放线团队', parentId: contractor.id })
  // Whoever registered it left the name open.
  found(state, { kind: 5, name: '', parentId: contractor.id })

  const build = ({ id: companyId }: Company, name: string, address: string, [east, north]: [number, number], signRange: number) => {
    const position = { longitude: centre.longitude + east, latitude: centre.latitude + north }
    const needsExam = companyId === contractor.id
    return state.add(state.projects, { companyId, name, address, position, signRange, needsExam, organisationId: 0 })
  }
  const housing = build(contractor, '云栖苑A&B地块住宅', '环城路2390号', [0, 0], 300)
  const tunnel = build(contractor, '胜辛路综合管廊（二期）', '胜辛路', [0.012, 0.006], 500)
  const school = build(contractor, '白银路小学扩建', '白银路518号', [0.03, 0.02], 200)
  const clinic = build(contractor, '菊园社区医院改造', '平城路811号', [-0.03, 0.02], 200)
  const market = build(contractor, '新成路菜场翻建', '新成路108号', [0.03, -0.02], 200)
  const dormitory = build(labour, '工人宿舍维修', '永盛路', [-0.01, 0.004], 200)

  const headquarters = topNode(state, contractor.id)!
  const management = addNode(state, headquarters, '总经办')
  const engineering = addNode(state, headquarters, '工程部')
  const finance = addNode(state, headquarters, '财务部', { isDivision: true })
  const accounting = addNode(state, finance, '会计', { nodeType: 2 })
  addNode(state, finance, '出纳', { nodeType: 2 })
  const personnel = addNode(state, headquarters, '人力行政部')
  const supplies = addNode(state, headquarters, '材料设备部')

  const siteOffice = openOffice(state, housing, '云栖苑项目部')
  const crews = addNode(state, siteOffice, '主体结构施工队', { teamKind: 'team' })
  const steelCrew = addNode(state, crews, '钢筋班', { teamKind: 'class', workTypes: ['钢筋工'] })
  const formworkCrew = addNode(state, crews, '木工班', { teamKind: 'class', workTypes: ['木工'] })
  openOffice(state, dormitory, '宿舍维修组')

  return {
    contractor, labour, service, housing, tunnel, school, clinic, market,
    headquarters, management, engineering, finance, accounting, personnel, supplies, siteOffice, steelCrew, formworkCrew,
  }
}

/** Worked out once, since every reset registers all accounts anew. */
const passwords = new Map(Object.values(accounts).map(({ phone, password }) => [phone, hashPassword(password)]))

function employ(state: State, places: ReturnType<typeof foundPlaces>) {
  const { contractor, labour, service, tunnel, management, engineering, finance, accounting, personnel, supplies } = places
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
  one(state.identities, leaver.identityId).leftAt = state.ago(20)

  const colleague = (name: string, phone: string) => register({ phone, name }, { password: '' })
  const financier = assign(register(accounts.financier), finance, '财务部经理', { role: 7, rank: 2, isLeader: true })
  const accountant = assign(colleague('许文静', '13900000032'), accounting, '会计', { isLeader: true })
  state.add(state.seats, { personId: accountant.id, nodeId: personnel.id, position: '文员', isLeader: false })

  const buyer = register(accounts.buyer)
  const buyerOnSite = assign(buyer, siteOffice, '采购员', { role: 14 })
  const buyerInOffice = assign(buyer, supplies, '采购员', { role: 14 })

  // They have all been there for a while. Who comes next is new.
  for (const person of state.persons) person.joinedAt = state.ago(400)

  const inTunnel = { projectId: tunnel.id, nodeId: 0, position: '普工', role: 36, rank: 0 } as const
  const examinee = takePlace(state, register(accounts.examinee), contractor.id, inTunnel)
  const applicant = assign(register(accounts.applicant), steelCrew, '普工')
  const newcomer = takePlace(state, register(accounts.newcomer), contractor.id, inTunnel)

  assign(register(accounts.operator), topNode(state, service.id)!, '平台运营', { role: 110, rank: 1 })

  register(accounts.stranger, { idNumber: '', birthDate: '' })

  return {
    administrator, manager, managerInOffice, managerOnSite, worker, workerOnSite, guestInLabour, guestOnSite, foremanOnSite,
    financier, buyerInOffice, buyerOnSite, examinee, applicant, newcomer,
  }
}
