import { get, post, type MemberCall } from '../operation'
import { attachedFiles, fileUrls } from '../records/files'
import { companyOf, isManager } from '../records/people'
import { Refusal } from '../refusal'
import { one } from '../state'

export const blacklist = [
  get('blacklist/list', call => ownList(call).map(({ id, name }) => ({ id, name }))),

  get('blacklist/one', call => {
    const entry = one(ownList(call), call.params.number('id'))
    const { id, name, phone, idNumber: userid, address, reason: content } = entry
    return { id, name, phone, userid, address, content, attach_img: fileUrls(call.state, entry.fileIds).map(url => call.origin + url) }
  }),

  post('blacklist/add', call => {
    const { state, params, person } = call
    const idNumber = params.text('userid')
    if (ownList(call).some(entry => entry.idNumber === idNumber)) throw new Refusal('该人员已在黑名单中')
    state.add(state.blacklist, {
      companyId: companyOf(state, person).id,
      name: params.text('name'),
      phone: params.text('phone'),
      idNumber,
      address: '',
      reason: params.text('content'),
      fileIds: attachedFiles(state, params),
    })
  }),

  post('blacklist/del', call => {
    const { id } = one(ownList(call), call.params.number('id'))
    call.state.blacklist = call.state.blacklist.filter(entry => entry.id !== id)
  }),
]

function ownList({ state, person }: MemberCall) {
  if (!isManager(person)) throw new Refusal('您没有管理黑名单的权限')
  return state.blacklist.filter(({ companyId }) => companyId === companyOf(state, person).id)
}
