import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, isEmployed, isManager, mainSeat, nameOf, ownPersons, userOf, type Person } from '../account/people'
import { isForFinance, moveOn, requestsOf, rowOf, Status, statusOf, stepInTurn, type Step } from '../approvalFlow/requests'
import { decideRequests, isInTurn } from '../approvalFlow/olderDecisions'
import { mayUse, mustUse } from '../organisation/menu'
import { fileOf, projectsInState, seenProject } from '../project/projectFiles'
import { projectsInView } from '../staff/memberProjects'
import { numbersOfDevices } from './deviceWork'

/** What a device has cost a project. */
interface DeviceCost {
  projectId: number
  /** The number of the device; empty for what belongs to none. */
  device: string
  /** From 1 on, in the order of `deviceCostTypes`. */
  type: number
  at: string
  /** 0 while nobody knows it. */
  money: number
  remark: string
  /** Finance wants the general manager to decide anew. */
  sentBack?: Pick<NonNullable<Step['decision']>, 'reason' | 'at'>
}

export const deviceCostTypes = ['进场', '出场', '设备维修', '设备保养', '设备租赁']
const [superior, generalManager, finance] = ['上级领导', '总经理', '财务'] as const

export const deviceCost = requestsOf<DeviceCost>({
  name: '设备费用',
  count: 'approval_count',
  financeCount: 'accountant_count',
  messages: { forApprover: 28, forApplicant: 30 },
  outlivesLeaving: true,
  steps: ({ state, params }) => {
    const step = (name: string, field: string) =>
      ({ name, approverId: workingOn(state, params.number('proid'), params.number(field)).id, copyIds: [] })
    return [
      ...params.number('department_userid', 0) ? [step(superior, 'department_userid')] : [],
      step(generalManager, 'manager_userid'),
      step(finance, 'finance_userid'),
    ]
  },
  read: ({ state, params }) => ({
    projectId: one(state.projects, params.number('proid')).id,
    device: params.text('deviceid', ''),
    type: params.number('type'),
    at: params.text('devicetime'),
    money: params.number('money'),
    remark: params.text('remark', ''),
  }),
  show: ({ id, facts, askedAt }, state) => ({
    id,
    addtime: askedAt,
    proname: one(state.projects, facts.projectId).name,
    typename: deviceCostTypes[facts.type - 1],
    money: facts.money,
  }),
})

/** The form names users; each decides in the place that they hold in the project, else in the company. */
function workingOn(state: State, projectId: number, userId: number) {
  const places = ownPersons(state, one(state.users, userId))
  const place = places.find(place => place.projectId === projectId) ?? places.find(place => !place.projectId)
  if (!place) throw new Refusal('审批人不在该项目')
  return place
}

export const deviceCosts: Feature = {
  seed(state, { housing, workerOnSite, foremanOnSite, managerOnSite }) {
    type Cost = [type: number, money: number, remark: string, device?: string]
    const keep = (days: number, [type, money, remark, device = '']: Cost, decisions: boolean[], first = foremanOnSite) => {
      const steps = [first, managerOnSite, managerOnSite].map(({ id: approverId }, index): Step => {
        const isAgreed = decisions[index]
        const decision = isAgreed === undefined ? undefined : { isAgreed, reason: isAgreed ? '属实' : '请附租赁合同', at: state.ago(days - 1) }
        return { name: [superior, generalManager, finance][index]!, approverId, copyIds: [], decision }
      })
      const facts = { projectId: housing.id, device, type, at: state.ago(days).slice(0, 16), money, remark }
      deviceCost.keep(state, { applicantId: workerOnSite.id, askedAt: state.ago(days), flowId: 0, isOlder: true, steps }, facts)
    }
    keep(190, [1, 0, '', 'QR-0831'], [true, true, true])
    keep(60, [4, 320, '更换滤芯 & 密封圈', 'QR-0831'], [true, true, true])
    keep(45, [5, 9000, '', 'MV-2107'], [true, true, true])
    keep(28, [1, 6800, '塔吊进场运输'], [true, true, true])
    keep(15, [5, 12000, '发电机月租'], [true, false])
    keep(6, [4, 450, '施工电梯季度保养'], [true, true])
    keep(5, [3, 1350.5, '钢筋弯曲机换电机'], [true])
    keep(2, [3, 260, '切断机换刀片'], [], managerOnSite)
  },

  operations: [
    post('deviceproject/add', deviceCost.ask),
    get('deviceproject/info', describe),

    get('deviceproject/getlist', call => {
      mustSee(call)
      return projectsInState(call).map(({ id, name }) => ({ id, Name: name, InnCode: fileOf(call.state, { id }).number }))
    }),
    get('deviceproject/getdevice', call => {
      mustSee(call)
      return numbersOfDevices(call.state, seenProject(call, 'proid')).map(DeviceID => ({ DeviceID }))
    }),
    get('deviceproject/getdevicemoney', call => {
      const device = call.params.text('deviceid', '')
      return costsSeen(call).filter(({ facts }) => facts.device === device).map(costRow)
    }),
    get('deviceproject/getdevicelist', call => {
      const costs = costsSeen(call)
      const of = (device: string) => costs.filter(({ facts }) => facts.device === device).map(costRow)
      const devices = numbersOfDevices(call.state, seenProject(call, 'proid'))
      return costs.length ? { device: devices.map(DeviceID => ({ DeviceID, deviceinout: of(DeviceID) })), deviceinout: of('') } : []
    }),
    post('deviceproject/cost', call => {
      const { facts } = costToComplete(call)
      if (facts.money) throw new Refusal('该费用已填写')
      facts.money = call.params.number('money')
    }),
    post('deviceproject/remark', call => {
      const { facts } = costToComplete(call)
      if (facts.remark) throw new Refusal('该说明已填写')
      facts.remark = call.params.text('remark')
    }),

    get('deviceproject/getuser', call => {
      const { state, person, user } = call
      const { id } = seenProject(call, 'project_id')
      const people = state.persons.filter(other =>
        isEmployed(state, other) && companyOf(state, other) === companyOf(state, person) && userOf(state, other) !== user)
      const list = (fits: (person: Person) => boolean) => people.filter(fits)
        .map(person => ({ ID: userOf(state, person).id, username: nameOf(state, person.id), typename: mainSeat(state, person).position }))
      return {
        department: list(person => person.projectId === id && mainSeat(state, person).isLeader),
        manager: list(person => isManager(person) && !person.projectId && person.rank >= 3),
        accountant: list(person => /财务|会计/.test(mainSeat(state, person).position)),
      }
    }),
  ],
}

const mustSee = (call: MemberCall) => mustUse(call, 'shebeifeiyongguanli', 'chakanshebeifeiyong')

function costsSeen(call: MemberCall) {
  mustSee(call)
  const { id } = seenProject(call, 'proid')
  return deviceCost.all(call.state).filter(({ facts }) => facts.projectId === id)
}

/** The cost that a request names, for whoever looks after those of its project. */
function ownCost({ state, person, params }: MemberCall) {
  const cost = one(deviceCost.all(state), params.number('id'))
  const isInView = projectsInView(state, person).some(({ id }) => id === cost.facts.projectId)
  return isInView && mayUse(state, person, 'shebeifeiyongguanli') ? cost : undefined
}

function costToComplete(call: MemberCall) {
  const cost = ownCost(call)
  if (!cost) throw new Refusal('您无权修改该费用')
  return cost
}

const costRow = (request: ReturnType<typeof deviceCost.all>[number]) => {
  const { type, at, money, remark } = request.facts
  return { ID: request.id, Type: type, DateTime: `${at}:00`, Cost: money || null, Remark: remark || null, Status: statusOf(request) }
}

function describe(call: MemberCall) {
  const { state } = call
  const request = ownCost(call) ?? deviceCost.seen(call, call.params.number('id'))
  const { facts, steps } = request
  const status = statusOf(request)
  return {
    ...rowOf(state, request),
    Status: status,
    statusname: status === Status.pending ? `${stepInTurn(request)!.name}处理中` : status === Status.agreed ? '已通过' : '已拒绝',
    Cost: facts.money,
    Remark: facts.remark,
    file: [],
    is_show_submit: isInTurn(call, request) ? 1 : 0,
    finance_status: facts.sentBack ? 2 : 0,
    manager_userid: userOf(state, one(state.persons, managerStep(steps).approverId)).id,
    examine: steps.map(step => {
      const { decision } = step
      const sentBack = isForFinance(step) ? facts.sentBack : undefined
      return {
        username: nameOf(state, step.approverId),
        status: sentBack ? 3 : decision ? (decision.isAgreed ? 1 : 2) : 0,
        remark: (sentBack ?? decision)?.reason ?? '',
        addtime: (sentBack ?? decision)?.at ?? '',
        signature_thumb_url: decision?.signature ?? '',
      }
    }),
  }
}

const managerStep = (steps: Step[]) => steps.find(({ name }) => name === generalManager)!

/** What finance turns down goes back to the general manager, whose word is the last. */
export function decideDeviceCost(call: MemberCall) {
  const { state, params } = call
  const request = deviceCost.seen(call, params.number('id'))
  const isAgreed = params.number('status') === 1
  const reason = params.text('remark', '')
  if (!isAgreed && isInTurn(call, request) && isForFinance(stepInTurn(request)!)) {
    request.facts.sentBack = { reason, at: state.now().format(TIME) }
    managerStep(request.steps).decision = undefined
    return moveOn(state, request)
  }
  decideRequests(call, [request], isAgreed, reason)
  request.facts.sentBack = undefined
}
