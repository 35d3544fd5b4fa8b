/*
 * Keeps the firms that a company can name in its projects, listed by unit kind, with testing
 * bodies in the same table under a kind of their own. Reading gives the caller the rows of their
 * own company. Each requested change passes `mustKeepFirms`, directly in `addFirm` or by way of
 * `ownFirm`, which also refuses the rows of other companies. `newName` checks a name before it is
 * written, so that it stays unique within one company and kind.
 */
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf } from '../account/people'
import { mayUse } from '../organisation/menu'
import { may } from '../organisation/rights'
import { unitKinds } from './projectCodes'

declare module '../../state' {
  interface State { firms: Firm[] }
}

/** Another company that takes part in projects, as the user's own company has noted it. */
export interface Firm {
  id: number
  companyId: number
  /** A unit kind, or 0 for a testing body. */
  kindId: number
  name: string
  /** Path of the picture. */
  logo: string
}

/**
 * Lies outside the ids of `unitKinds`, which run from 1 to 4, so testing bodies never mix with
 * units.
 */
const TESTING = 0

export const firms: Feature = {
  tables: ['firms'],

  seed(state, { contractor }) {
    const add = (kindId: number, name: string) => state.add(state.firms, { companyId: contractor.id, kindId, name, logo: '' })
    add(1, '上海云栖置业有限公司')
    add(2, contractor.name)
    add(2, '上海筑衡建设集团有限公司')
    add(3, '上海正观工程监理有限公司')
    add(4, '上海砺行建筑劳务有限公司')
    add(TESTING, '上海恒测检测技术有限公司')
  },

  operations: [
    post('v2/projectsettlement/getfirm', ({ state, person }) => {
      const listed = (kindId: number) =>
        firmsOf(state, companyOf(state, person).id, kindId).map(({ id, name, logo }) => ({ id, name, logo }))
      return {
        construction_units: listed(1),
        contract_units: listed(2),
        surveyor_units: listed(3),
        subcontractor_units: listed(4),
        is_show_subcontractor_unit: 1,
        unit_name: Object.fromEntries(unitKinds.map(({ id, name }) => [name, id])),
        units: [1, 3, 4, 2].map(id => ({ value: id, name: one(unitKinds, id).name })),
      }
    }),
    get('projectsettlement/getfirm', ({ state, person }) => state.firms
      .filter(({ companyId, kindId }) => companyId === companyOf(state, person).id && kindId !== TESTING)
      .map(({ id, name }) => ({ id, name }))),
    post('projectsettlement/addfirm', call => { addFirm(call, kindIn(call)) }),
    post('projectsettlement/savefirm', call => {
      const firm = ownFirm(call)
      const { params } = call
      // Without a `type` the firm keeps the kind it has.
      const kindId = kindIn(call, firm.kindId)
      // The name is compared within the new kind, before anything is assigned. A logo that isn't
      // sent leaves the picture as it was.
      Object.assign(firm, { name: newName(call, kindId, firm), kindId, logo: params.isSent('logo') ? params.text('logo', '') : firm.logo })
    }),
    post('projectsettlement/delfirm', call => { removeFirm(call) }),

    post('v2/app/projectMeasurementMechanism', ({ state, person }) =>
      firmsOf(state, companyOf(state, person).id, TESTING).map(({ id, name }) => ({ id, name }))),
    post('v2/app/projectMeasurementMechanism/store', call => {
      // One operation serves both cases: without an `id` it adds, with one it renames.
      if (!call.params.has('id')) return void addFirm(call, TESTING)
      const firm = ownFirm(call)
      firm.name = newName(call, TESTING, firm)
    }),
    post('v2/app/projectMeasurementMechanism/destroy', call => { removeFirm(call) }),
  ],
}

const firmsOf = (state: State, companyId: number, kindId: number) =>
  state.firms.filter(firm => firm.companyId === companyId && firm.kindId === kindId)

/** Contracts know one list of firms; what is added there builds. */
const BUILDS = 2
/**
 * The number must belong to a row of `unitKinds`, as the id is read from there.
 */
const kindIn = ({ params }: MemberCall, otherwise = BUILDS) => one(unitKinds, params.number('type', otherwise)).id

/** The list is kept by those who set up projects or their contracts. */
function mustKeepFirms({ state, person }: MemberCall) {
  // Either right is enough; only a caller with neither is refused.
  if (!may(state, person, 'editProjects') && !mayUse(state, person, 'zijinguanli')) throw new Refusal('您没有修改单位的权限')
}

function ownFirm(call: MemberCall) {
  mustKeepFirms(call)
  const { state, person, params } = call
  const firm = one(state.firms, params.number('id'))
  // Answers as if the firm didn't exist when it belongs to another company.
  if (firm.companyId !== companyOf(state, person).id) throw new Refusal('单位不存在')
  return firm
}

function newName({ state, person, params }: MemberCall, kindId: number, firm?: Firm) {
  const name = params.text('name', '').trim()
  if (!name) throw new Refusal('请输入单位名称')
  // A firm being changed is not compared with itself; for a new one `firm` is undefined and all
  // names count.
  if (firmsOf(state, companyOf(state, person).id, kindId).some(other => other !== firm && other.name === name)) {
    throw new Refusal('该单位已存在')
  }
  return name
}

function addFirm(call: MemberCall, kindId: number) {
  mustKeepFirms(call)
  // `newName` runs while the row is still being put together, so a refusal leaves the list
  // unchanged.
  call.state.add(call.state.firms, { companyId: companyOf(call.state, call.person).id, kindId, name: newName(call, kindId), logo: '' })
}

function removeFirm(call: MemberCall) {
  const firm = ownFirm(call)
  // Needs the very object that stands in the list: at -1, `splice` would take out the last firm.
  call.state.firms.splice(call.state.firms.indexOf(firm), 1)
}
