// @vitest-environment node
import { expect, test } from 'vitest'
import { createStandIn } from '../../app'
import { createCaller } from '../../caller'
import { signature } from '../../signing'
import { codes } from './businessCodes'

const standIn = createStandIn()
const resolve = async ({ text }: { text: string }) =>
  createCaller(standIn.fetch).post<{ target_path: string; param_value: string }>('v5/qr-business/resolve', { content: text })

test('tells a visitor where a code leads', async () => {
  const { data } = await resolve(codes.siteEntry)
  expect(data).toMatchObject({ abbreviation: 'rcdj', api_url: expect.stringMatching(/^\/pages\//), param_name: 'data' })
  expect(JSON.parse(data.param_value)).toMatchObject({ leader_name: '黄国平', wage: '380' })
  expect(await resolve(codes.outdated)).toEqual({ status: 1001, message: '二维码无效或已过期' })
})

test('takes the entry video only for the company that took the worker on', async () => {
  const { target_path, param_value } = (await resolve(codes.entryVideo)).data
  const send = async (company_id: number) => {
    const fields = { id: Number(param_value), company_id }
    const form = new FormData()
    for (const [name, value] of Object.entries({ ...fields, sign: signature(fields) })) form.set(name, String(value))
    form.set('video', new File(['…'], 'entry.mp4', { type: 'video/mp4' }))
    return (await standIn.fetch(new Request(`http://localhost${target_path}`, { method: 'POST', body: form }))).json()
  }
  const [contractor, labour] = standIn.state.companies
  expect(await send(labour!.id)).toMatchObject({ status: 1001 })
  expect(await send(contractor!.id)).toMatchObject({ status: 1000 })
  expect(standIn.state.siteEntries.find(({ id }) => id === Number(param_value))?.video).toMatch(/\.mp4$/)
})
