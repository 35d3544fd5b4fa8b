import { isDeepStrictEqual } from 'node:util'
import encodeQR from 'qr'
import { publicPost, type Call, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { WORD_TYPE, wordFile } from '../../word'
import { keepFile, storeFile } from '../account/files'
import { takePlace, userByPhone, type User } from '../account/people'
import { addNode, topNode } from '../organisation/organisation'
import { codeFor, issueCode, newCodeText } from './businessCodes'
import { readFacts, type EntryFacts, type EntryTarget } from './entryFacts'
import { mustTakeExam } from './safetyExams'
import { addEntry, isTakenOn, isUndecided, tellDeciders, type SiteEntry } from './siteEntry'

/** Newcomers register at the gate, without an account. */
export const entryRegistration: Feature = {
  operations: [
    recognise('v5/idcard/recognize', {
      name: '韩立冬', gender: '男', id_number: '320681199002143517', nationality: '汉', address: '江苏省启东市汇龙镇人民中路88号',
    }),
    recognise('v5/bankcard/recognize', { bank_card_no: '6217001210067318842', bank_name: '中国建设银行' }),

    publicPost('v5/labor-entry/preview-contract', async ({ state, params }) => {
      const facts = readFacts(params)
      return { preview_file_url: await writeContract(state, facts) }
    }),

    publicPost('v5/labor-entry/create', async call => {
      const { state } = call
      const facts = readFacts(call.params)
      // Whoever sends again, because the answer was lost, has still registered once.
      const earlier = state.siteEntries.find(entry => entry.pending && entry.facts.mobile === facts.mobile
        && entry.facts.project_id === facts.project_id)
      if (earlier && !isDeepStrictEqual(earlier.facts, facts)) throw new Refusal('该手机号已在本项目登记，请等待审批，或请班长协助修改')
      return register(call, facts, earlier)
    }),

    publicPost('v5/labor-entry/edit', call => {
      const entry = one(call.state.siteEntries, call.params.number('id'))
      if (statusOf(entry) === Status.approved) throw new Refusal('该登记已审批通过，不能修改')
      return register(call, readFacts(call.params), entry)
    }),

    publicPost('v5/labor-entry/detail', ({ state, params }) => {
      const entry = one(state.siteEntries, params.number('id'))
      if (params.number('company_id', entry.companyId) !== entry.companyId) throw new Refusal('记录不存在')
      const code = codeFor(state, 'rcsp', entry.id)
      return {
        ...entry.facts,
        id: entry.id,
        entry_id: entry.id,
        company_id: entry.companyId,
        approval_status: statusOf(entry),
        approval_started: entry.pending === 1 ? 0 : 1,
        approve_reason: entry.refusal,
        contract_file_url: entry.contract,
        ...code && {
          rcsp_qr_base64: encodeQR(code.text, 'data-url', { scale: 8 }),
          rcsp_business_name: `${entry.facts.name}的入场视频码`,
          rcsp_random_code: code.text.slice(-6),
        },
      }
    }),
  ],
}

const Status = { pending: 1, refused: 2, approved: 3 } as const

const statusOf = (entry: SiteEntry) => (entry.pending ? Status.pending : isTakenOn(entry) ? Status.approved : Status.refused)

/** Reads the same from every card. */
function recognise(path: string, card: object) {
  return publicPost(path, async ({ state, params }) => {
    one(state.companies, params.number('company_id'))
    const { url } = await storeFile(state, params.file('file'))
    return { cropped_url: url, original_url: url, ...card }
  })
}

async function register({ state, params }: Call, facts: EntryFacts, earlier?: SiteEntry) {
  const [, picture] = params.text('signature').match(/^data:image\/png;base64,(.+)$/) ?? []
  if (!picture) throw new Refusal('请先签署合同')
  const contract = await writeContract(state, facts, new Uint8Array(Buffer.from(picture, 'base64')))

  const person = personFor(state, facts, earlier)
  const entry = earlier ?? addEntry(state, person, 2, facts)
  if (!earlier) issueCode(state, newCodeText('SP'), 'rcsp', entry.id)
  const pending = mustTakeExam(state, person) ? 1 : 2
  const isNews = pending === 2 && !(earlier && isUndecided(earlier))
  Object.assign(entry, { personId: person.id, facts, contract, pending, refusal: undefined, decision: undefined })
  if (isNews) tellDeciders(state, entry)
  return { id: entry.id, entry_id: entry.id, company_id: entry.companyId, next_step: pending === 1 ? 'exam' : 'approve' }
}

/** Newcomers have their place from the start, and wait in it. Whoever was turned down gets another, and keeps a passed exam. */
function personFor(state: State, { mobile, name, gender, id_number, ...job }: EntryFacts, earlier?: SiteEntry) {
  const present = state.persons.find(({ id }) => id === earlier?.personId)
  if (present) return present
  const user = userByPhone(state, mobile) ?? state.add<User>(state.users, {
    phone: mobile, name, password: '', sex: gender === '女' ? 1 : 0, idNumber: id_number, birthDate: '',
  })
  const nodeId = teamFor(state, job) || job.target_org_node_id || job.target_team_node_id
    || (job.project_id ? 0 : topNode(state, job.company_id)!.id)
  const person = takePlace(state, user, one(state.companies, job.company_id).id, {
    projectId: job.project_id, nodeId, position: job.position_name || job.work_type, role: 36, rank: 0,
  })
  for (const attempt of state.examAttempts) if (attempt.personId === earlier?.personId) attempt.personId = person.id
  return person
}

/** The team for the worker's trade; one that only has a name yet is set up now. */
function teamFor(state: State, { targets, work_type }: Pick<EntryFacts, 'targets' | 'work_type'>) {
  const isFor = ({ org_node_id, group_name }: EntryTarget) =>
    group_name.includes(work_type) || state.nodes.some(({ id, workTypes }) => id === org_node_id && workTypes.includes(work_type))
  const target = targets.find(isFor) ?? targets[0]
  if (!target?.group_new) return target?.org_node_id || target?.team_node_id
  const above = one(state.nodes, target.class_id || target.team_node_id)
  const earlier = state.nodes.find(({ parentId, name }) => parentId === above.id && name === target.group_name)
  const teamKind = target.class_id ? 'group' : 'class'
  return (earlier ?? addNode(state, above, target.group_name, { teamKind, workTypes: [work_type] })).id
}

async function writeContract(state: State, facts: EntryFacts, signature?: Uint8Array) {
  const template = one(state.labourTemplates, facts.specialty_id)
  if (template.projectId !== facts.project_id) throw new Refusal('用工模版不属于该项目')
  const lines = [
    `甲方：${one(state.companies, facts.company_id).name}`,
    `乙方：${facts.name}，身份证号${facts.id_number}，现住${facts.residence}`,
    `一、乙方到${facts.project_id ? one(state.projects, facts.project_id).name : '公司'}从事${facts.work_type}工作，用工类别为${template.name}。`,
    `二、日薪${facts.wage}元，按月发放至${facts.bank_name}账户${facts.bank_card_no}（${facts.bank_account_name}）。`,
    '三、乙方须通过入场安全考试，遵守工地安全规定，正确佩戴劳动防护用品。',
    '四、甲方为乙方办理工伤保险，并提供符合国家规定的劳动条件。',
    `乙方签字：${signature ? '' : '（待签署）'}`,
  ]
  return keepFile(state, await wordFile('劳动合同', lines, signature), WORD_TYPE, 'contract.docx').url
}
