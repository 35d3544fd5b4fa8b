import { paged, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { newestFirst, one } from '../../state'
import { attachedFiles, fileUrls, keepSample } from '../account/files'
import { companyOf, isEmployed, isManager, mainSeat, nameOf } from '../account/people'
import { mustUse } from '../organisation/menu'

declare module '../../state' {
  interface State { archivedContracts: ArchivedContract[] }
}

/** A contract on paper, as it was photographed. */
interface ArchivedContract {
  id: number
  companyId: number
  code: string
  kindId: number
  /** Whoever has signed it. */
  owner: string
  /** Who answers for them. */
  headId: number
  jobId: number
  enteredOn: string
  signedOn: string
  expiresOn: string
  fileIds: number[]
}

const kinds = [{ id: 401, name: '固定期限劳动合同' }, { id: 402, name: '无固定期限劳动合同' }, { id: 403, name: '以完成任务为期限' }]
const jobs = ['施工员', '安全员', '资料员', '钢筋工', '木工'].map((name, index) => ({ id: 411 + index, name }))

export const archive: Feature = {
  tables: ['archivedContracts'],

  seed(state, { contractor, managerInOffice }) {
    const photo = keepSample(state, 'violation-record.svg').id
    const people = ['许文静', '李大山', '黄国平', '吴强', '顾海燕', '沈卫东', '马晓峰', '潘建国', '宋雨', '唐志刚', '蒋丽', '丁伟', '韩冬', '陆鸣', '邵勇',
      '范磊', '方圆', '石磊', '姚远', '谭松', '廖凡', '邹平', '熊辉', '金波', '戴斌', '夏雪', '钟山', '汪洋', '田野', '任重', '姜文海', '范小雨']
    for (const [index, owner] of people.entries()) {
      const signedOn = state.ago(40 + index * 9).slice(0, 10)
      state.add(state.archivedContracts, {
        companyId: contractor.id,
        code: `CY-${signedOn.slice(0, 4)}-${String(people.length - index).padStart(3, '0')}`,
        kindId: kinds[index % 5 ? 0 : index % 3]!.id,
        owner,
        headId: managerInOffice.id,
        jobId: jobs[index % jobs.length]!.id,
        enteredOn: index % 4 ? signedOn : '',
        signedOn,
        expiresOn: state.now().add(700 - index * 9, 'day').format('YYYY-MM-DD'),
        fileIds: [photo],
      })
    }
  },

  operations: [
    post('v2/covenant', call => paged(rowsFor(call).map(row => ({ ...rowOf(row), expire_time: row.expiresOn })), call.params)),
    post('v2/covenant/list', call => {
      const rows = rowsFor(call)
      const inGroup = (row: ArchivedContract) => ({ ...rowOf(row), covenant_time: row.expiresOn })
      const groups = kinds.map(({ id, name }) => ({ name, covenants: rows.filter(({ kindId }) => kindId === id).map(inGroup) }))
      return paged(groups.filter(({ covenants }) => covenants.length), call.params)
    }),
    post('v2/covenant/show/:id', call => {
      const { owner, kindId, headId, jobId, expiresOn, fileIds } = named(call)
      const { state, origin } = call
      const { nodeId } = mainSeat(state, one(state.persons, headId))
      return {
        owner_name: owner,
        type: one(kinds, kindId).name,
        department_name: state.nodes.find(({ id }) => id === nodeId)?.name ?? '',
        job_name: one(jobs, jobId).name,
        expire_time: expiresOn,
        covenant_img: fileUrls(state, fileIds).map(url => origin + url),
      }
    }),
    post('v2/covenant/parameter', options),
    post('v2/covenant/edit/:id', call => {
      const { id, code, kindId, owner, headId, jobId, enteredOn, signedOn, expiresOn, fileIds } = named(call)
      return {
        ...options(call),
        info: {
          id,
          code,
          cate_id: kindId,
          owner_name: owner,
          leader_user_id: headId,
          usertype_id: jobId,
          entry_time: enteredOn,
          start_time: signedOn,
          expire_time: expiresOn,
          xfileid: fileIds,
          covenant_img: fileUrls(call.state, fileIds).map(url => call.origin + url),
        },
      }
    }),
    post('v2/covenant/store', call => {
      const { state, person, params } = call
      mustUse(call, 'renyuanliebiao')
      const contract = {
        companyId: companyOf(state, person).id,
        code: params.text('code'),
        kindId: one(kinds, params.number('cate_id')).id,
        owner: params.text('owner_name'),
        headId: one(heads(call), params.number('leader_user_id')).id,
        jobId: one(jobs, params.number('usertype_id')).id,
        enteredOn: params.text('entry_time', ''),
        signedOn: params.text('start_time'),
        expiresOn: params.text('expire_time'),
        fileIds: attachedFiles(state, params),
      }
      if (contract.signedOn > contract.expiresOn) throw new Refusal('到期日期不能早于签约日期')
      if (params.has('id')) Object.assign(named(call), contract)
      else state.add(state.archivedContracts, contract)
    }),
    post('v2/covenant/destroy/:id', call => {
      const contract = named(call)
      call.state.archivedContracts = call.state.archivedContracts.filter(other => other !== contract)
    }),
  ],
}

function rowsFor(call: MemberCall) {
  mustUse(call, 'renyuanliebiao')
  const { id } = companyOf(call.state, call.person)
  return newestFirst(call.state.archivedContracts.filter(({ companyId }) => companyId === id), ({ signedOn }) => signedOn)
}

const named = (call: MemberCall) => one(rowsFor(call), call.params.number('id'))

const rowOf = ({ id, owner, enteredOn, kindId }: ArchivedContract) =>
  ({ id, owner_name: owner, entry_time: enteredOn, type: one(kinds, kindId).name })

const heads = ({ state, person }: MemberCall) => state.persons.filter(other =>
  isManager(other) && !other.projectId && isEmployed(state, other) && companyOf(state, other) === companyOf(state, person))

function options(call: MemberCall) {
  return { covenants: kinds, heads: heads(call).map(({ id }) => ({ id, name: nameOf(call.state, id) })), jobs }
}
