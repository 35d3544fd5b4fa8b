import { download, get, paged, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { sheetFile } from '../../sheet'
import { one, type State } from '../../state'
import { fileUrls } from '../account/files'
import type { Project } from '../organisation/organisation'
import { fileOf, projectSeen, projectsInState, searchedProjects, seenProject } from '../project/projectFiles'
import { costsOf, sumOf } from './costs'

declare module '../../state' {
  interface State {
    capitals: Capital[]
    settlements: Settlement[]
  }
}

/** An amount with its day and what proves it. */
interface Amount {
  id: number
  money: number
  time: string
  fileIds: number[]
}

/** What a project is worth, under the project's id. */
interface Capital {
  id: number
  name: string
  firm_b: number
  firm_build: number
  /** The first one stands for all of them. */
  contracts: Amount[]
  /** For the bid and for the performance. */
  bonds: { money: string; isReturned: boolean }[]
}

export interface Settlement extends Amount {
  /** Of the first contract. */
  contractId: number
  remark: string
}

const editors = [1, 7, 9, 12, 22, 31, 110]
function mustEdit({ person }: MemberCall) {
  if (!editors.includes(person.role)) throw new Refusal('您没有修改资金的权限')
}

const capitalOf = (state: State, { id }: Pick<Project, 'id'>) => state.capitals.find(capital => capital.id === id)

function editedCapital(call: MemberCall) {
  mustEdit(call)
  const { state } = call
  const project = seenProject(call, 'proid')
  return capitalOf(state, project) ?? state.add(state.capitals, {
    id: project.id,
    name: '',
    firm_b: 0,
    firm_build: 0,
    contracts: [],
    bonds: [{ money: '', isReturned: false }, { money: '', isReturned: false }],
  })
}

/** The capital with this contract, for whoever may see its project. */
function seenCapital(call: MemberCall, contractId: number) {
  const capital = call.state.capitals.find(({ contracts }) => contracts[0]?.id === contractId)
  if (!capital) throw new Refusal('记录不存在')
  projectSeen(call, capital.id)
  return capital
}

const settlementsOf = (state: State, capital?: Capital) =>
  state.settlements.filter(({ contractId }) => contractId === capital?.contracts[0]?.id)

const total = (rows: { money: number }[]) => sumOf(rows.map(({ money }) => money))
const openBonds = (capital?: Capital) =>
  sumOf((capital?.bonds ?? []).filter(({ isReturned }) => !isReturned).map(({ money }) => Number(money) || 0))

function showSettlement(state: State, settlement: Settlement) {
  const of = <Row extends { settlementId: number }>(rows: Row[]) => rows.filter(({ settlementId }) => settlementId === settlement.id)
  const received = total(of(state.payments))
  return {
    id: settlement.id,
    time: `${settlement.time} 00:00:00`,
    total_money: settlement.money,
    total_invoice: total(of(state.invoices)),
    receivable_money: received,
    arrears: sumOf([settlement.money, -received]),
    proportion: settlement.money ? Math.round(received / settlement.money * 10000) / 100 : 0,
  }
}

const showFiles = (state: State, ids: number[]) => fileUrls(state, ids).map((url, index) => ({ id: ids[index], url }))
const showAmount = (state: State, { id, money, time, fileIds }: Amount) =>
  ({ id, money, time: `${time} 00:00:00`, file: showFiles(state, fileIds) })

interface SentAmount {
  id?: number
  cid?: number
  money: number | string
  time: string
  remark?: string
  /** Ids joined by commas. */
  files: string
}

function readAmount(state: State, { money, time, files }: SentAmount) {
  if (!(Number(money) >= 0) || !/^\d{4}-\d{2}-\d{2}$/.test(time)) throw new Refusal('请填写正确的金额和日期')
  return { money: Number(money), time, fileIds: files.split(',').filter(Boolean).map(id => one(state.files, Number(id)).id) }
}

/** What changes the known amounts and adds the others. One that is wrong is refused before any of them has changed. */
const sentAmounts = <Row extends Amount>({ state, params }: MemberCall, known: Row[]) =>
  params.list<SentAmount>('detail').map(row => {
    const id = Number(row.id ?? row.cid)
    return { earlier: id ? one(known, id) : undefined, amount: readAmount(state, row), remark: row.remark ?? '' }
  })

export const capitals: Feature = {
  tables: ['capitals', 'settlements'],

  seed(state, { housing, school, clinic, market }) {
    const [firmB, firmBuild] = [2, 4].map(kind => state.firms.find(({ kindId }) => kindId === kind)!.id) as [number, number]
    const worth = (project: Project, contract: number, settled: number[]) => {
      const contractId = state.newId()
      const day = (ago: number) => state.now().subtract(ago, 'day').format('YYYY-MM-DD')
      state.capitals.push({
        id: project.id,
        name: `${project.name}施工合同`,
        firm_b: firmB,
        firm_build: firmBuild,
        contracts: [{ id: contractId, money: contract, time: day(300), fileIds: [] }],
        bonds: [{ money: '50000', isReturned: true }, { money: '120000', isReturned: false }],
      })
      for (const [index, money] of settled.entries()) {
        state.add<Settlement>(state.settlements, { contractId, money, time: day(60 - index * 30), remark: '', fileIds: [] })
      }
    }
    worth(housing, 3680000.5, [1200000])
    worth(school, 860000, [])
    worth(clinic, 420000, [418500])
    worth(market, 250000, [250000])
  },

  operations: [
    get('projectsettlement/contractone', call => {
      const { state } = call
      const project = seenProject(call, 'proid')
      const capital = capitalOf(state, project)
      const [first, ...others] = capital?.contracts ?? []
      const firm = (id?: number) => state.firms.find(firm => firm.id === id)?.name ?? ''
      const [bid, pledge] = capital?.bonds ?? []
      const { subcontractLeaderIds, businessLeaderId, contacts } = fileOf(state, project)
      const reach = (id: number) => {
        const { name, phone } = one(state.users, id)
        return { username: name, Phone: phone }
      }
      return {
        proid: project.id,
        proname: project.name,
        contractname: capital?.name ?? '',
        project_total: costsOf(state, project).total,
        ...(capital && first && {
          ...showAmount(state, first),
          money: total(capital.contracts),
          this_money: first.money,
          child: others.map(contract => showAmount(state, contract)),
          firm_b: capital.firm_b,
          firm_b_name: firm(capital.firm_b),
          firm_build: capital.firm_build,
          firm_build_name: firm(capital.firm_build),
          SigedTime: state.ago(1).slice(0, 10),
        }),
        bid_money: bid?.money ?? '',
        bid_status: Number(bid?.isReturned ?? false),
        pledge_money: pledge?.money ?? '',
        pledge_status: Number(pledge?.isReturned ?? false),
        settlement: settlementsOf(state, capital).map((settlement, index) => {
          const { arrears, ...shown } = showSettlement(state, settlement)
          // The first one bears the bonds that are still out.
          return { ...shown, total_arrears: sumOf([arrears, index ? 0 : openBonds(capital)]) }
        }),
        groundassign: subcontractLeaderIds.map(reach),
        business: businessLeaderId ? { UserID: businessLeaderId, ...reach(businessLeaderId) } : null,
        agent: contacts.map(({ name, phone }) => ({ job: '项目负责人', name, phone })),
      }
    }),
    get('projectsettlement/cost', call => {
      const project = seenProject(call, 'proid')
      return { ...costsOf(call.state, project), contractname: capitalOf(call.state, project)?.name ?? '' }
    }),

    post('projectsettlement/savename', call => { editedCapital(call).name = call.params.text('name', '') }),
    post('projectsettlement/savemoney', call => { bondIn(call).money = call.params.text('money', '') }),
    post('projectsettlement/savestatus', call => { bondIn(call).isReturned = call.params.number('status') === 1 }),

    post('projectsettlement/addcontract', call => {
      const { state, params } = call
      const sent = sentAmounts(call, capitalOf(state, seenProject(call, 'proid'))?.contracts ?? [])
      if (!sent.length) throw new Refusal('请填写合同金额')
      const [firm_b, firm_build] = ['firm_b', 'firm_build'].map(name => one(state.firms, params.number(name)).id) as [number, number]
      const capital = Object.assign(editedCapital(call), { firm_b, firm_build })
      for (const { earlier, amount } of sent) {
        if (earlier) Object.assign(earlier, amount)
        else state.add<Amount>(capital.contracts, amount)
      }
    }),
    post('projectsettlement/delcontract', call => {
      mustEdit(call)
      const id = call.params.number('cid')
      const capital = call.state.capitals.find(({ contracts }) => contracts.slice(1).some(contract => contract.id === id))
      if (!capital) throw new Refusal('记录不存在')
      seenCapital(call, capital.contracts[0]!.id)
      capital.contracts = capital.contracts.filter(contract => contract.id !== id)
    }),

    get('projectsettlement/settlementlist', call => settlementsOf(call.state, seenCapital(call, call.params.number('cid')))
      .map(settlement => ({ ...showAmount(call.state, settlement), remark: settlement.remark }))),
    post('projectsettlement/add', call => {
      mustEdit(call)
      const { state, params } = call
      const contractId = params.number('cid')
      for (const { earlier, amount, remark } of sentAmounts(call, settlementsOf(state, seenCapital(call, contractId)))) {
        if (earlier) Object.assign(earlier, amount, { remark })
        else state.add<Settlement>(state.settlements, { contractId, ...amount, remark })
      }
    }),
    post('projectsettlement/delsettlement', call => {
      mustEdit(call)
      const settlement = seenSettlement(call, call.params.number('id'))
      call.state.settlements = call.state.settlements.filter(other => other !== settlement)
    }),

    get('projectsettlement/getproject', call => paged(projectsInState(call).map(project => {
      const { number, status } = fileOf(call.state, project)
      const { id, name } = project
      return {
        id, proid: id, Name: name, ContractName: capitalOf(call.state, project)?.name ?? '', InnCode: number,
        UpdateTime: call.state.ago(1).slice(0, 10), status: status === 3 ? 0 : status,
      }
    }), call.params)),
    get('projectsettlement/capital', call => overviewed(call).map(project => overviewOf(call.state, project))),

    download('excel/capitalAll', call => {
      const ids = call.params.text('project_id').split(',').map(Number)
      return sheetOf(call, projectsInState(call).filter(({ id }) => ids.includes(id)))
    }),
    download('excel/capital', call => sheetOf(call, overviewed(call))),
  ],
}

function bondIn(call: MemberCall) {
  const bond = editedCapital(call).bonds[call.params.number('type')]
  if (!bond) throw new Refusal('保证金类型不正确')
  return bond
}

export function seenSettlement(call: MemberCall, id: number) {
  const settlement = one(call.state.settlements, id)
  seenCapital(call, settlement.contractId)
  return settlement
}

const overviewed = (call: MemberCall) => (call.params.has('status') ? projectsInState(call) : searchedProjects(call))

function overviewOf(state: State, project: Project) {
  const capital = capitalOf(state, project)
  const settlements = settlementsOf(state, capital).map(settlement => showSettlement(state, settlement))
  return {
    proid: project.id,
    proname: project.name,
    money: sumOf(settlements.map(({ total_money }) => total_money)),
    c_money: total(capital?.contracts ?? []),
    receivable: sumOf(settlements.map(({ receivable_money }) => receivable_money)),
    arrears: sumOf(settlements.map(({ arrears }) => arrears)),
    bail: openBonds(capital),
  }
}

const sheetOf = ({ state }: MemberCall, projects: Project[]) => sheetFile('资金', [
  ['项目名称', '合同额', '结算额', '回款', '欠款', '保证金'],
  ...projects.map(project => {
    const { proname, c_money, money, receivable, arrears, bail } = overviewOf(state, project)
    return [proname, c_money, money, receivable, arrears, bail]
  }),
])
