import { TIME } from '../records/attendance'
import type { Company } from '../records/organisation'
import { hashPassword, takePlace, type Identity, type Person, type User } from '../records/people'
import type { PendingStep, SiteEntry } from '../records/siteEntry'
import type { State } from '../state'
import type { Places } from './organisation'

/** Who can log in. */
export const accounts = {
  administrator: { phone: '13800000001', password: 'tandrel01', name: '陈志远', shows: '超级管理员：组织架构、人员和审批设置，不参加考勤' },
  manager: { phone: '13800000002', password: 'tandrel02', name: '周敏', shows: '经理：公司和项目两个身份，今天已签到，有待审批的入职' },
  worker: { phone: '13800000003', password: 'tandrel03', name: '李大山', shows: '工人：公司和项目两个身份，今天还没签到' },
  guest: { phone: '13800000004', password: 'tandrel04', name: '吴强', shows: '工人：同时属于第二家公司，今天在班组签到中' },
  leaver: { phone: '13800000005', password: 'tandrel05', name: '赵建军', shows: '已离职：登录时提示申请复职' },
  examinee: { phone: '13800000006', password: 'tandrel06', name: '刘洋', shows: '入职中：待完成安全考试' },
  applicant: { phone: '13800000007', password: 'tandrel07', name: '孙磊', shows: '入职中：待审批' },
  newcomer: { phone: '13800000008', password: 'tandrel08', name: '马俊', shows: '入职中：待管理员审核' },
  stranger: { phone: '13800000009', password: 'tandrel09', name: '林晓雨', shows: '还没有公司' },
  foreman: { phone: '13800000010', password: 'tandrel10', name: '黄国平', shows: '班长：他的签到二维码要求工人签名' },
}

export type People = ReturnType<typeof seedPeople>

type Job = Omit<Person, 'id' | 'identityId'>

export function seedPeople(state: State, { contractor, labour, housing, tunnel, departments, siteTeams, labourTop }: Places) {
  const register = ({ phone, password, name }: typeof accounts.worker, more: Partial<User> = {}) =>
    state.add<User>(state.users, {
      phone,
      password: hashPassword(password),
      name,
      sex: 0,
      idNumber: `31011419880315${phone.slice(-4)}`,
      birthDate: '1988-03-15',
      ...more,
    })
  const take = (user: User, company: Company, job: Job) => takePlace(state, user, company.id, job)

  const inOffice = { projectId: 0, rank: 0 }
  const onSite = { projectId: housing.id, rank: 0 }

  const administrator = register(accounts.administrator)
  take(administrator, contractor, {
    ...inOffice, nodeId: departments.management, position: '超级管理员', role: 1, rank: 9,
  })

  const manager = register(accounts.manager, {
    sex: 1,
    home: {
      location: [{ id: '310000', name: '上海市' }, { id: '310100', name: '市辖区' }, { id: '310114', name: '嘉定区' }],
      address: '新成路500弄12号601室',
    },
  })
  const managerInOffice = take(manager, contractor, {
    ...inOffice, nodeId: departments.engineering, position: '工程部经理', role: 9, rank: 3,
  })
  const managerOnSite = take(manager, contractor, { ...onSite, nodeId: siteTeams.top, position: '项目经理', role: 9, rank: 3 })

  const worker = register(accounts.worker)
  take(worker, contractor, { ...inOffice, nodeId: departments.engineering, position: '工人', role: 36 })
  const workerOnSite = take(worker, contractor, { ...onSite, nodeId: siteTeams.steel, position: '钢筋工', role: 36 })

  const guest = register(accounts.guest)
  const guestInLabour = take(guest, labour, { ...inOffice, nodeId: labourTop, position: '木工', role: 36 })
  const guestOnSite = take(guest, contractor, { ...onSite, nodeId: siteTeams.formwork, position: '木工', role: 36 })

  const foremanOnSite = take(register(accounts.foreman), contractor, {
    ...onSite, nodeId: siteTeams.steel, position: '钢筋班班长', role: 36,
  })

  const leftAt = state.now().subtract(20, 'day').format(TIME)
  state.add<Identity>(state.identities, { userId: register(accounts.leaver).id, companyId: contractor.id, leftAt })

  const enter = (account: typeof accounts.worker, pending: PendingStep, projectId: number, nodeId = 0) => {
    const user = register(account)
    const person = take(user, contractor, { projectId, nodeId, position: '普工', role: 36, rank: 0 })
    const registeredAt = state.now().subtract(1, 'day').format(TIME)
    return state.add<SiteEntry>(state.siteEntries, { personId: person.id, pending, registeredAt })
  }
  enter(accounts.examinee, 1, tunnel.id)
  const applicantEntry = enter(accounts.applicant, 2, housing.id, siteTeams.steel)
  enter(accounts.newcomer, 4, tunnel.id)

  register(accounts.stranger, { idNumber: '', birthDate: '' })

  // The approval only begins after the exam.
  for (const personId of [managerOnSite.id, foremanOnSite.id, workerOnSite.id, guestOnSite.id, applicantEntry.personId]) {
    state.add(state.examAttempts, { personId, projectId: housing.id, score: 92, isPassed: true })
  }

  return { administrator, managerInOffice, managerOnSite, foremanOnSite, workerOnSite, guestInLabour, guestOnSite, applicantEntry }
}
