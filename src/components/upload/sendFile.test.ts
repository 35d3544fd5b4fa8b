import { beforeEach, expect, it, vi } from 'vitest'
import { uploadFile } from '@/kit/http'
import { nameForForm } from './attachmentName'
import { sendFile } from './sendFile'

vi.mock('@/config', () => ({ BASE_URL: '', SIGNING_TEXT: '' }))
vi.mock('@/common/session', () => ({ sessionToken: () => 'T+1' }))
vi.mock('@/kit/http', async original => ({ ...await original<object>(), uploadFile: vi.fn() }))

beforeEach(() => void vi.clearAllMocks())

const serverAnswers = (status: number, body: string) =>
  vi.mocked(uploadFile).mockReturnValue({ result: Promise.resolve({ status, body }), abort() {} })

it.each([
  [201, '{"status":1000}', undefined, true],
  [500, '{"status":1000}', undefined, false],
  [200, '{"status":1}', undefined, false],
  [200, '{"status":1}', [1000, 1], true],
  [200, '"1000"', undefined, false],
  [200, '<html>', undefined, false],
])('judges HTTP %i with %s, accepting %j', async (status, body, accepted, isAccepted) => {
  serverAnswers(status, body)
  expect(await sendFile('a', { url: '/up', accepted }).result).toMatchObject({ accepted: isAccepted, statusCode: status, data: body })
})

it('puts the token where the server wants it and signs the whole form', async () => {
  serverAnswers(200, '{}')
  sendFile('a', { url: '/up?x=1', token: 'query' })
  expect(uploadFile).toHaveBeenLastCalledWith(expect.objectContaining({ url: '/up?x=1&token=T%2B1', form: {} }))
  sendFile('a', { url: '/up', token: 'form', form: { name: '三级' }, signed: true })
  const { url, form } = vi.mocked(uploadFile).mock.lastCall![0]
  expect(url).toBe('/up')
  expect(form).toMatchObject({ token: 'T+1', name: '三级', sign: expect.any(String) })
})

it.each([
  [{ name: ' ' }, ' 安全.考试.docx', { name: '安全.考试' }],
  [{ name: '三级' }, 'a.docx', { name: '三级' }],
  [{ score: 60 }, 'a.docx', { score: 60 }],
  [{ name: '' }, '.docx', undefined],
])('names %j with the file %s', (form, fileName, named) => {
  expect(nameForForm<Record<string, unknown>>(form, fileName)).toEqual(named)
})
