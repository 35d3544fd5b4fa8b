// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

/**
 * Shared by all steps of the test, which change its state, so their order counts.
 */
const standIn = createStandIn()
const manager = () => standIn.as(accounts.manager.phone)
const worker = () => standIn.as(accounts.worker.phone)

test('the blacklist shows its pictures under whole addresses, to managers only', async () => {
  const { data: rows } = await manager().get<{ id: number; name: string }[]>('blacklist/list')
  expect(rows.map(({ name }) => name)).toEqual(['钱大勇', '冯二宝'])
  const { data } = await manager().get<{ attach_img: string[] }>('blacklist/one', { id: rows[0]!.id })
  // Request in Node needs an absolute address, so a bare path would already fail here.
  const picture = await standIn.fetch(new Request(data.attach_img[0]!))
  expect(picture.headers.get('content-type')).toBe('image/svg+xml')
  // Asks for an entry that a manager has just read, so the refusal is due to the person and not to
  // the id.
  expect(await worker().get('blacklist/one', { id: rows[0]!.id })).toMatchObject({ status: 1001 })

  // The file must exist, because attachedFiles looks up each id. Sending the entry twice repeats
  // userid, on which the refusal depends.
  const entry = { name: '赵四', phone: '13900000023', userid: '310114199001011234', content: '盗窃', xfileid: [standIn.state.files[0]!.id] }
  expect(await manager().post('blacklist/add', entry)).toMatchObject({ status: 1000 })
  expect(await manager().post('blacklist/add', entry)).toEqual({ status: 1001, message: '该人员已在黑名单中' })
  await manager().post('blacklist/del', { id: rows[0]!.id })
  expect((await manager().get<{ name: string }[]>('blacklist/list')).data.map(({ name }) => name)).toEqual(['冯二宝', '赵四'])
})
