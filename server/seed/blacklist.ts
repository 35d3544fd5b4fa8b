import { readFileSync } from 'node:fs'
import { keepFile } from '../records/files'
import type { State } from '../state'
import type { Places } from './organisation'

export function seedBlacklist(state: State, { contractor }: Places) {
  const picture = new Uint8Array(readFileSync(new URL('../files/violation-record.svg', import.meta.url)))
  state.add(state.blacklist, {
    companyId: contractor.id,
    name: '钱大勇',
    phone: '13900000021',
    idNumber: '320586197911204417',
    address: '江苏省苏州市吴江区松陵街道',
    reason: '高处作业三次不系安全带，劝阻后仍不改正',
    fileIds: [keepFile(state, picture, 'image/svg+xml').id],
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
}
