// @vitest-environment node
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { accounts } from './accounts'
import { createStandIn } from './app'
import { features } from './features'
import { signature } from './signing'

const standIn = createStandIn()
beforeEach(() => standIn.reset())
afterEach(() => vi.restoreAllMocks())

const token = () => standIn.as(accounts.worker.phone).token!

async function send(path: string, init?: RequestInit) {
  const response = await standIn.fetch(new Request(`http://localhost/api/${path}`, init))
  return response.json()
}

const json = (fields: object): RequestInit =>
  ({ method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(fields) })

test('signs every text, number and truth value but empty texts, lists and records', () => {
  // Worked out by hand with md5sum.
  const fields = { name: '李大山', Zeta: 1.5, count: 0, flag: false, 项目: '1#楼 & 50%', empty: '', list: [1], record: {}, none: null }
  expect(signature(fields)).toBe('a94c660439d0f8d64d3300cbe56b3ab6')
})

test('refuses a request whose signature is missing or covers other values', async () => {
  const fields = { token: token(), sex: 1 }
  expect(await send('v5/user/identities', json(fields))).toMatchObject({ status: 1001, message: '签名错误' })
  expect(await send('v5/user/identities', json({ ...fields, sex: 2, sign: signature(fields) }))).toMatchObject({ message: '签名错误' })
  expect(await send('v5/user/identities', json({ ...fields, sign: signature(fields) }))).toMatchObject({ status: 1000 })
})

test('tells a list in a query from the same text typed by a person', async () => {
  const typed = { token: token(), search: '[1]' }
  const fields = { ...typed, ids: [1, 2], nothing: null }
  const texts = { ...typed, ids: '[1,2]', nothing: 'null', sign: signature(typed) }
  expect(await send(`user/getinfo?${new URLSearchParams(texts)}`)).toMatchObject({ status: 1000 })
  expect(standIn.sent('user/getinfo')[0]?.params).toMatchObject(fields)
})

test('asks members for a valid token and serves others without one', async () => {
  const visitor = await send('user/getinfo?' + new URLSearchParams({ token: '', sign: signature({}) }))
  expect(visitor).toEqual({ status: 1002, message: '登录过期' })

  const worker = standIn.as(accounts.worker.phone)
  standIn.expireSession(accounts.worker.phone)
  expect(await worker.get('user/getinfo')).toMatchObject({ status: 1002 })
  expect(await worker.get('message/appInfo')).toMatchObject({ status: 1000 })
})

test('names an operation that nobody declared, also under the wrong method', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  expect(await standIn.as(accounts.worker.phone).post('user/getinfo')).toEqual({ status: 1001, message: '接口不存在：POST user/getinfo' })
  expect(log).toHaveBeenCalledWith(expect.stringContaining('POST user/getinfo'))
})

test('declares each operation once', () => {
  const names = features.flatMap(({ operations = [] }) => operations).map(({ method, path }) => `${method} ${path}`)
  expect(names.filter((name, index) => names.indexOf(name) !== index)).toEqual([])
})

test('takes files without a login, refuses an outdated token, and serves what it took', async () => {
  const form = new FormData()
  form.set('file', new File(['照片'], '现场.jpg', { type: 'image/jpeg' }))
  const { status, data } = await send('xfile/upload', { method: 'POST', body: form })
  expect(status).toBe(1000)
  expect(data).toEqual({ xfileid: expect.any(Number), url: expect.stringMatching(/^\/files\/.+\.jpg$/), domain_url: `http://localhost${data.url}` })
  const served = await standIn.fetch(new Request(data.domain_url))
  expect(await served.text()).toBe('照片')
  expect(served.headers.get('content-security-policy')).toBe("script-src 'none'")

  expect(await send('xfile/upload?token=outdated', { method: 'POST', body: form })).toMatchObject({ status: 1002 })
})

test('whoever waits to be taken on reads their own record, and nothing of the company', async () => {
  for (const { phone } of [accounts.examinee, accounts.applicant, accounts.newcomer]) {
    const waiting = standIn.as(phone)
    expect(await waiting.get('user/getinfo')).toMatchObject({ status: 1000 })
    expect(await waiting.post('v5/exam/entry-exam-gate', { project_id: 0 })).toMatchObject({ status: 1000 })
    expect(await waiting.get('v5/message/horse')).toMatchObject({ status: 1001 })
  }
})
