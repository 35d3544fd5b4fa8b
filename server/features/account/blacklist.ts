/*
 * Keeps for each company a list of people whom it doesn't want back. Every operation starts from
 * ownList, which refuses anybody but managers and narrows the table to the person's own company.
 * Ids are then looked up in that narrowed list, so entries of other companies can be neither read
 * nor deleted.
 */
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one } from '../../state'
import { attachedFiles, fileUrls, keepSample } from './files'
import { companyOf, isManager } from './people'

declare module '../../state' {
  interface State { blacklist: BlacklistEntry[] }
}

/** Somebody whom a company doesn't want back. */
interface BlacklistEntry {
  id: number
  companyId: number
  name: string
  phone: string
  /**
   * Tells people apart within a company's list: blacklist/add refuses a second entry with the same
   * text here.
   */
  idNumber: string
  address: string
  reason: string
  fileIds: number[]
}

export const blacklist: Feature = {
  tables: ['blacklist'],

  seed(state, { contractor }) {
    state.add(state.blacklist, {
      companyId: contractor.id,
      name: '钱大勇',
      phone: '13900000021',
      idNumber: '320586197911204417',
      address: '江苏省苏州市吴江区松陵街道',
      reason: '高处作业三次不系安全带，劝阻后仍不改正',
      fileIds: [keepSample(state, 'violation-record.svg').id],
    })
    state.add(state.blacklist, {
      companyId: contractor.id,
      name: '冯二宝',
      phone: '13900000022',
      idNumber: '34082119850617303X',
      address: '',
      reason: '私自变卖现场钢筋',
      fileIds: [],
    })
  },

  operations: [
    get('blacklist/list', call => ownList(call).map(({ id, name }) => ({ id, name }))),

    get('blacklist/one', call => {
      const entry = one(ownList(call), call.params.number('id'))
      const { id, name, phone, idNumber: userid, address, reason: content } = entry
      // fileUrls gives paths that begin with a slash; the origin in front makes them whole
      // addresses.
      return { id, name, phone, userid, address, content, attach_img: fileUrls(call.state, entry.fileIds).map(url => call.origin + url) }
    }),

    post('blacklist/add', call => {
      const { state, params, person } = call
      const idNumber = params.text('userid')
      // This call is also the check for managers, so it has to stay ahead of the add. The same
      // person may still be on another company's list.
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
      // The lookup in the own list has to come before the filter, which goes over the entries of
      // all companies.
      const { id } = one(ownList(call), call.params.number('id'))
      call.state.blacklist = call.state.blacklist.filter(entry => entry.id !== id)
    }),
  ],
}

/**
 * Throws for those who aren't managers, so callers need no check of their own.
 */
function ownList({ state, person }: MemberCall) {
  if (!isManager(person)) throw new Refusal('您没有管理黑名单的权限')
  return state.blacklist.filter(({ companyId }) => companyId === companyOf(state, person).id)
}
