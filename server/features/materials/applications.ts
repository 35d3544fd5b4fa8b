import { get, post, type Feature, type MemberCall } from '../../feature'
import type { Params } from '../../params'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, isEmployed, mainSeat, userOf, type Person } from '../account/people'
import { statusOf, stepInTurn, type Step } from '../approvalFlow/requests'
import { mustUse } from '../organisation/menu'
import { projectsInView } from '../staff/memberProjects'
import { typeNamed } from './stock'

declare module '../../state' {
  interface State { materialRequests: MaterialRequest[] }
}

/** What somebody asks for a project. Each material of it is decided and delivered by itself. */
export interface MaterialRequest {
  id: number
  applicantId: number
  projectId: number
  remark: string
  askedAt: string
  lines: MaterialLine[]
  /** On the site itself, rather than delivered. */
  isBoughtThere?: boolean
}

export interface MaterialLine {
  id: number
  typeId: number
  num: number
  steps: Step[]
  /** All of it was bought on the site that has asked for it. */
  isBought?: boolean
}

export const applications: Feature = {
  tables: ['materialRequests'],

  seed(state, { housing, foremanOnSite, managerOnSite }) {
    type Decided = [name: string, num: number, ...decisions: [isAgreed: boolean, reason: string][]]
    const ask = (days: number, applicant: Person, remark: string, ...lines: Decided[]) => state.add(state.materialRequests, {
      applicantId: applicant.id,
      projectId: housing.id,
      remark,
      askedAt: state.ago(days),
      lines: lines.map(([name, num, ...decisions]) => ({
        id: state.newId(),
        typeId: typeNamed(state, name).id,
        num,
        steps: stepsFor(state, applicant, housing.id).map((step, index) => {
          const [isAgreed, reason = ''] = decisions[index] ?? []
          return isAgreed === undefined ? step : { ...step, decision: { isAgreed, reason, at: state.ago(days - 1) } }
        }),
      })),
    })
    ask(12, managerOnSite, '二层砌筑用', ['普通硅酸盐水泥', 8, [true, '库里有六吨，其余厂家直送']])
    ask(4, foremanOnSite, '二层梁板绑扎', ['扎丝', 20, [true, ''], [true, '']], ['木方', 60, [false, '现场还有一车没用完']])
    ask(1, foremanOnSite, '三层找平，周五前到场', ['普通硅酸盐水泥', 6, [true, '同意']], ['中砂', 15],
      ['碎石', 15, [true, ''], [true, '厂家直送']])
  },

  operations: [
    post('apply/add', call => {
      mustUse(call, 'cailiaoshenqing')
      askFor(call)
    }),

    get('apply/mylist', ({ state, person, params }) => {
      const own = state.materialRequests.filter(({ applicantId, isBoughtThere }) => applicantId === person.id && !isBoughtThere)
      return showRequests(state, own, hasStatusIn(params))
    }),
  ],
}

export const stepOf = ({ id: approverId }: Pick<Person, 'id'>): Step => ({ name: '', approverId, copyIds: [] })

export function askFor(call: MemberCall, more: Partial<MaterialRequest> = {}) {
  const { state, person, params } = call
  const { id: projectId } = one(projectsInView(state, person), params.number('proid'))
  state.add<MaterialRequest>(state.materialRequests, {
    applicantId: person.id,
    projectId,
    remark: params.text('remark', ''),
    askedAt: state.now().format(TIME),
    lines: linesIn(call, () => stepsFor(state, person, projectId)),
    ...more,
  })
}

/** The materials that a form names, each with a flow of its own. */
export function linesIn({ state, params }: MemberCall, begin: () => Step[]): MaterialLine[] {
  const nums = params.numbers('num')
  const types = params.numbers('typeid').map(id => one(state.materialTypes, id))
  if (!types.length || types.length !== nums.length || nums.some(num => num < 0)) throw new Refusal('请将明细信息填写完整')
  return types.map(({ id: typeId }, index) => ({ id: state.newId(), typeId, num: nums[index]!, steps: begin() }))
}

/** Whether somebody looks for it in their history: by the statuses that they have ticked, or all. */
export function hasStatusIn(params: Params) {
  const statuses = params.text('status', '').split(',').filter(Boolean).map(Number)
  return (line: MaterialLine) => !statuses.length || statuses.includes(stateOf(line))
}

/** Whoever works for the same company, the person included. */
export const colleaguesOf = (state: State, person: Person) =>
  state.persons.filter(other => isEmployed(state, other) && companyOf(state, other) === companyOf(state, person))

/** The head of the site decides, then whoever looks after its materials. */
export function stepsFor(state: State, applicant: Person, projectId: number): Step[] {
  const colleagues = colleaguesOf(state, applicant).filter(person => userOf(state, person) !== userOf(state, applicant))
  return [9, 14].flatMap(role => {
    const able = colleagues.filter(person => person.role === role)
    const approver = able.find(person => person.projectId === projectId) ?? able.find(person => !person.projectId)
    return approver ? [stepOf(approver)] : []
  })
}

const BOUGHT = 3
const stateOf = (line: MaterialLine) => (line.isBought ? BOUGHT : statusOf(line))
const stateNames = ['待审批', '审批通过', '审批拒绝', '采购完成']

export function describeLine(state: State, line: MaterialLine) {
  const status = stateOf(line)
  return {
    id: line.id,
    typename: one(state.materialTypes, line.typeId).name,
    materialtype: line.typeId,
    num: line.num,
    status,
    statusname: stateNames[status],
  }
}

export const describeRequest = (state: State, { askedAt, projectId, remark, isBoughtThere }: MaterialRequest) =>
  ({ addtime: askedAt, proname: one(state.projects, projectId).name, remark, type: isBoughtThere ? 1 : 0 })

export const showRequest = (state: State, request: MaterialRequest, isShown: (line: MaterialLine) => boolean) =>
  ({ ...describeRequest(state, request), detail: request.lines.filter(isShown).map(line => describeLine(state, line)) })

/** The requests of which something is shown, the newest first. */
export const showRequests = (state: State, requests: MaterialRequest[], isShown: (line: MaterialLine) => boolean) =>
  requests.map(request => showRequest(state, request, isShown)).filter(({ detail }) => detail.length).reverse()

export function lineIn<Request extends { lines: MaterialLine[] }>(requests: Request[], id: number) {
  const request = requests.find(({ lines }) => lines.some(line => line.id === id))
  if (!request) throw new Refusal('记录不存在')
  return { request, line: one(request.lines, id) }
}

export const lineWith = (state: State, id: number) => lineIn(state.materialRequests, id)

/** Even if they work in another place of the company by now. */
export const isSelf = (state: State, { identityId }: Person, personId: number) => one(state.persons, personId).identityId === identityId

export const looksAfter = (state: State, person: Person, applicantId: number) =>
  [1, 14].includes(person.role) && companyOf(state, person) === companyOf(state, one(state.persons, applicantId))

/** Who has asked and who has decided, up to the one in whose hands it is. */
export function trailOf(state: State, { applicantId, askedAt }: Pick<MaterialRequest, 'applicantId' | 'askedAt'>, steps: Step[]) {
  const node = (personId: number) => {
    const person = one(state.persons, personId)
    const { id: userid, name: username } = userOf(state, person)
    return { userid, username, position: mainSeat(state, person).position }
  }
  const now = stepInTurn({ steps })
  return [
    { ...node(applicantId), status: 1, addtime: askedAt, remark: '' },
    ...steps.filter(step => step.decision ?? step === now).map(({ approverId, decision }) => ({
      ...node(approverId),
      status: decision ? (decision.isAgreed ? 1 : 2) : 0,
      addtime: decision?.at ?? '',
      remark: decision?.reason ?? '',
    })),
  ]
}
