import { beforeEach, describe, expect, it, vi } from 'vitest'
import { request } from '@/common/request'
import { api, callByName, cellChoices, sheetReads } from '.'
import type { Description } from './operation'

vi.mock('../exports', () => ({ exportExcel: vi.fn() }))
vi.mock('@/common/request', () => ({
  request: vi.fn(async () => ({ status: 1000 })),
  operationUrl: (path: string) => `https://server/api/${path}`,
}))

beforeEach(() => vi.mocked(request).mockClear())

describe('the catalogue is complete', () => {
  const names = Object.keys(api).filter(name => name !== 'exportExcel')
  const operations: Description[] = Object.values(api).filter(member => 'path' in member)

  it.each([
    ['names', 697, new Set(names.map(name => name.toLowerCase())).size],
    ['paths', 687, new Set(operations.map(({ path }) => path)).size],
    ['POST', 446, operations.filter(({ method }) => method === 'POST').length],
    ['GET', 235, operations.filter(({ method }) => method === 'GET').length],
    ['addresses', 16, operations.filter(({ method }) => method === 'upload').length],
    ['without a token', 9, operations.filter(({ options }) => options.needToken === false).length],
    ['unjudged', 2, operations.filter(({ options }) => options.passthrough).length],
    ['rejecting with the whole answer', 2, operations.filter(({ options }) => options.errData).length],
  ])('%s: %i', (_, count, found) => expect(found).toBe(count))

  it.each([
    [39, /^(user|userproject|blacklist|company|groupoadate|agreement|message|version)\//],
    [21, /^(signed|signedmend|batch\/signedMend|dayoff|getdayofftypelist|workovertime)\b/],
    [42, /^(project|workmajortype)\//],
    [48, /^(projectsettlement|userworkmonth|device|deviceproject|devicerun)\//],
    [60, /^(apply|buyapply|repertory|material\w+)\//],
    [77, /^(worklog|workreport|awardpay|salary|batch\/(awardPay|salary)|expense|excel|workprocesslist|xfile)\b/],
    [44, /^v[12]\/(?!app\/)/],
    [58, /^v2\/app\/(project|acceptance|excel|symbol|workLog|operateHistoryRecord)/],
    [69, /^v2\/app\/(dayoff|workOverTime|approval|expense|device|support|city|serviceOrder|signed|user)\b/],
    [38, /^v[34]\//],
    [58, /^v5\/(org-|app-button-type|company-legal)/],
    [42, /^v5\/(labor-|idcard|bankcard|exam\/|qr-business|quick-entry)/],
    [39, /^v5\/(team-|signed|attendance)/],
    [62, /^v5\/(app\/user|user|group|project|dayoff|workovertime|expense|billing|approval|examine|service|message|notice|worklog)\b/],
  ])('%i paths like %s', (count, family) => {
    expect(operations.filter(({ path }) => family.test(path))).toHaveLength(count)
  })
})

it.each([
  ['a record', () => api.noticelist({ pagenum: 1 }), 'GET', 'v5/notice/list', { pagenum: 1 }],
  ['an id', () => api.v2covenantshow('7/../8?x'), 'POST', 'v2/covenant/show/7%2F..%2F8%3Fx', {}],
  ['an id after the record', () => api.v2projectupdateAgent({ agents: [] }, 7), 'POST', 'v2/project/updateAgent/7', { agents: [] }],
  ['an id within the record', () => api.dayoffShow({ id: 7, type: 1 }), 'POST', 'v2/app/dayoff/show/7', { id: 7, type: 1 }],
  ['a default', () => api.orgSelfNodeNodeAdd({ name: '' }), 'POST', 'v5/org-self-node/node-add', { node_type: 1, name: '' }],
  ['no default', () => api.orgSelfNodeNodeAdd({ node_type: 2 }), 'POST', 'v5/org-self-node/node-add', { node_type: 2 }],
])('sends %s', async (_, call, method, path, params) => {
  await call()
  expect(vi.mocked(request).mock.lastCall?.slice(0, 3)).toEqual([path, method, params])
})

it('hands its options to the envelope', async () => {
  await api.login()
  expect(request).toHaveBeenCalledWith('user/loginpost', 'POST', {}, { needToken: false, passthrough: true })
})

it('gives an address without sending anything', () => {
  expect(api.teamSignExport()).toBe('https://server/api/v5/team-signed/export')
  expect(request).not.toHaveBeenCalled()
})

it('calls by name only what is on offer', async () => {
  await callByName(cellChoices, 'acceptanceStandard', { method: 'acceptanceStandard' })
  expect(request).toHaveBeenCalledOnce()
  for (const name of ['userdeluser', 'acceptanceStandard', 'constructor']) {
    await expect(callByName(sheetReads, name, {})).rejects.toThrow(name)
  }
  expect(request).toHaveBeenCalledOnce()
})
