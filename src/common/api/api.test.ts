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

describe('the catalogue', () => {
  const operations = Object.entries(api).filter((entry): entry is [string, typeof entry[1] & Description] => 'path' in entry[1])

  it('has no two names that differ in case alone, and no path that would leave the server\'s own', () => {
    expect(new Set(operations.map(([name]) => name.toLowerCase())).size).toBe(operations.length)
    expect(operations.filter(([, { path }]) => !/^[\w-]+(\/[\w-]+)*$/.test(path))).toEqual([])
  })

  it.each([
    ['without a token', ({ options }: Description) => options.needToken === false, [
      'login', 'forgetCode', 'forgetpasspost', 'laborEntryCreate', 'laborEntryPublicDetail', 'laborEntryEdit', 'laborEntryExamPaper',
      'laborEntryExamSubmit', 'laborEntryPreviewContract',
    ]],
    ['unjudged', ({ options }: Description) => options.passthrough, ['login', 'workloggetweather']],
    ['rejecting with the whole answer', ({ options }: Description) => options.errData, ['orgSelfPersonAdd', 'worklogspeechtotext']],
  ])('calls these %s, and no others', (_, isMeant, names) => {
    expect(operations.flatMap(([name, operation]) => (isMeant(operation) ? name : [])).sort()).toEqual([...names].sort())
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
