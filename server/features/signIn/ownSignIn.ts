import { get, post, Reply, type Feature, type MemberCall } from '../../feature'
import type { Params } from '../../params'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { companyOf, isManager, mainSeat, ownPersons, type User } from '../account/people'
import { chosenSteps } from '../approvalFlow/flowForms'
import { seenProject } from '../project/projectFiles'
import { position, signInsOfToday } from './attendance'

declare module '../../state' {
  interface State { workContents: WorkContent[] }
}

declare module './attendance' {
  interface SignIn {
    /** What was done, by its numbers, and where on the site. */
    workContentIds?: number[]
    workPlace?: string
    /** Of a sign-in from afar. */
    isAnomaly?: boolean
  }
}

/** What people say that they work on: what everybody can choose, and what somebody has added. */
interface WorkContent {
  id: number
  /** 0 for everybody's. */
  userId: number
  name: string
  /** Wants a description. */
  needsRemark: boolean
}

/** People sign in on their own, and say what they work on. */
export const ownSignIn: Feature = {
  tables: ['workContents'],

  seed(state) {
    const add = (id: number, name: string, needsRemark = false) => state.workContents.push({ id, userId: 0, name, needsRemark })
    add(41, '办公室工作')
    add(42, '现场施工')
    add(43, '质量检查', true)
    add(44, '外出', true)
  },

  operations: [
    get('signed/signedtype', ({ state, user }) => state.workContents.filter(({ userId }) => !userId || userId === user.id)
      .map(({ id, userId, name, needsRemark }) =>
        ({ ID: id, Name: name, is_default: userId ? 0 : 1, is_write_work_content: needsRemark ? 1 : 0 }))),
    post('v2/signed/addUserWorkType', ({ state, user, params }) => {
      state.add(state.workContents, { userId: user.id, name: params.text('name'), needsRemark: true })
    }),
    post('v2/signed/upUserWorkType', call => { ownContent(call).name = call.params.text('name') }),
    post('v2/signed/destroyUserWorkType', call => {
      call.state.workContents.splice(call.state.workContents.indexOf(ownContent(call)), 1)
    }),

    get('project/floornumber', call => {
      const { id } = seenProject(call, 'proid')
      const below = (parentId: number) => call.state.buildingNodes.filter(node => node.projectId === id && node.parentId === parentId)
      return below(0).map(building => ({
        BuildingNumber: Number(building.value) || building.value,
        LayerNumber: below(building.id).map(floor => ({
          LayerCode: floor.value,
          UnitNumber: below(floor.id).map(({ value }) => ({ UnitNumber: Number(value) || value })),
        })),
      }))
    }),
    get('project/getmajortype', call => {
      seenProject(call, 'proid')
      return works.map(({ id, name }) => ({ ID: id, MajorType: name }))
    }),
    get('project/getcategory', call => {
      seenProject(call, 'proid')
      return { data: one(works, call.params.number('typeid')).processes }
    }),

    post('v5/org-self-person/user-project-info', ({ state, user, params }) => {
      const person = placeNamed(state, user, params)
      return {
        staff_type: isManager(person) ? 2 : 1,
        category: person.projectId ? 2 : 1,
        org_project_node_id: mainSeat(state, person).nodeId,
        org_identities_id: person.identityId,
        project_id: person.projectId,
        person_id: person.id,
      }
    }),
    post('v2/signed/currentDayCheckSigned', ({ state, user }) => {
      const isAgain = signInsOfToday(state, user).length > 0
      return new Reply({ status: isAgain ? 1005 : 1000 }, { message: isAgain ? '您今天已签到过，是否再次签到？' : '' })
    }),
    post('v5/signed/addpost', call => {
      const { state, user, params } = call
      const person = placeNamed(state, user, params)
      if (signInsOfToday(state, user).some(({ end }) => !end)) throw new Refusal('您还没有签退，请先签退')
      const ids = params.numbers('typeid')
      const remark = params.text('workremark', '')
      // Kinds of work that want to be described stand in the description already.
      const named = ids.map(id => one(state.workContents, id).name).filter(name => !remark.includes(name))
      chosenSteps(call, person, 3)
      state.add(state.signIns, {
        personId: person.id,
        projectId: person.projectId,
        startedAt: state.now().format(TIME),
        startedFrom: position(params),
        workRemark: [...named, remark].filter(Boolean).join('，'),
        workContentIds: ids,
        workPlace: params.text('content', ''),
        isAnomaly: params.number('is_anomaly') === 1,
      })
      return new Reply(null, { message: '签到成功' })
    }),
  ],
}

/** The place of the caller that a request names by the company or by a project. */
const placeNamed = (state: State, user: User, params: Params) => params.has('company_id')
  ? personAt(state, user, params.number('company_id'))
  : personAt(state, user, 0, params.number(params.has('proid') ? 'proid' : 'project_id'))

/** The user as they work on a project, else for the company itself. */
export function personAt(state: State, user: User, companyId: number, projectId = 0) {
  const person = ownPersons(state, user).find(own =>
    own.projectId === projectId && (projectId || companyOf(state, own).id === companyId))
  if (!person) throw new Refusal('您不在该地点工作')
  return person
}

const works = [
  { id: 71, name: '主体结构', processes: [{ id: 711, name: '钢筋绑扎' }, { id: 712, name: '模板安装' }, { id: 713, name: '混凝土浇筑' }] },
  { id: 72, name: '装饰装修', processes: [{ id: 721, name: '墙面抹灰' }, { id: 722, name: '地面铺贴' }] },
]

function ownContent({ state, user, params }: MemberCall) {
  const content = one(state.workContents, params.number('id'))
  if (content.userId !== user.id) throw new Refusal('当前内容为系统设置，不可操作')
  return content
}

export const contentNames = (state: State, ids: readonly number[] = []) =>
  ids.flatMap(id => state.workContents.find(content => content.id === id)?.name ?? [])
