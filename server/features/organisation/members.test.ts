// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

const standIn = createStandIn()
beforeEach(() => standIn.reset())

const { administrator, stranger } = accounts

/** Works as the app does, in the engineering department. */
async function open({ phone }: { phone: string }) {
  const { get, post } = standIn.as(phone)
  const { data: user } = await get<Record<string, number>>('user/getinfo')
  const { id: node_id } = standIn.state.nodes.find(({ name }) => name === '工程部')!
  const place = { identities_id: user.identities_id, template_id: user.template_id, node_id, org_type: 1 }
  return {
    user,
    node_id,
    send: <Data>(path: string, params: object = {}) => post<Data>(`v5/${path}`, { ...place, ...params }),
    ask: <Data>(path: string, params: object) => get<Data>(`v5/${path}`, { identities_id: user.identities_id, org_type: 1, ...params }),
  }
}

const member = {
  name: stranger.name, mobile: stranger.phone, org_self_pos_id: 2, is_dept_leader: 0, is_admin: 0, is_set_org: 0, is_major_dept: 0,
}

/** An administrator who has just taken the stranger on. */
async function takeOn() {
  const office = await open(administrator)
  expect(await office.send('org-self-person/add', member)).toMatchObject({ status: 1000 })
  return { ...office, id: (await open(stranger)).user.org_self_person_id }
}

test('takes somebody into a department, who finds it at the next login', async () => {
  const { send } = await open(administrator)
  expect(await send('org-self-person/add', { ...member, is_dept_leader: 1 }))
    .toMatchObject({ status: 1001, message: '该部门已有任职者', data: { is_dept_leader: 0 } })
  expect(await send('org-self-person/add', { ...member, mobile: '138 0000-0009' })).toMatchObject({ status: 1001 })
  expect(await send('org-self-person/add', member)).toMatchObject({ status: 1000 })
  expect(await send('org-self-person/add', member)).toMatchObject({ message: '该成员已在此部门' })
  expect((await open(stranger)).user).toMatchObject({ dname: '工程部', is_edit_enterprise_org: 0 })
})

test('lets only those shape the company who were allowed to, and only administrators appoint others', async () => {
  const { send, id } = await takeOn()
  const newcomer = { ...member, name: '王小虎', mobile: '13900000099' }
  const { send: sendAsMember } = await open(stranger)
  expect(await sendAsMember('org-self-person/add', newcomer)).toMatchObject({ message: '您没有编辑企业组织架构的权限' })

  const { data } = await send<object>('org-self-person/info', { id })
  expect(data).toMatchObject({ ...member, is_major_dept: 1 })
  await send('org-self-person/add', { ...data, id, is_set_org: 1 })
  expect(await sendAsMember('org-self-person/add', { ...newcomer, is_admin: 1 })).toMatchObject({ message: '只有超级管理员可以设置管理员' })
  expect(await sendAsMember('org-self-person/add', newcomer)).toMatchObject({ status: 1000 })
})

test('what is granted to a person or their department stands in their menu', async () => {
  const { ask, send, id, node_id } = await takeOn()
  const person = { org_self_person_id: id }
  const menu = async () => JSON.stringify((await open(stranger)).user.app_menu)
  const flat = (nodes: Right[]): Right[] => nodes.flatMap(node => [node, ...flat(node.children)])
  const rights = flat((await ask<Right[]>('app-button-type/menu', person)).data)
  const ids = (...names: string[]) => JSON.stringify(rights.filter(({ Name }) => names.includes(Name)).map(({ ID }) => ID))
  expect(rights.find(({ Name }) => Name === '请假')).toMatchObject({ is_checked: 1 })

  await send('org-self-permission/add', { ...person, data: ids('快速入职') })
  expect(await menu()).toContain('快速入职')
  expect(await menu()).not.toContain('请假')
  await send('org-self-permission/add', { node_id, data: ids('料卡') })
  expect(await menu()).toContain('料卡')
})

interface Right {
  ID: number
  Name: string
  is_checked: 0 | 1
  children: Right[]
}

test('a department follows the scheme above it until it has its own', async () => {
  const { send, node_id } = await takeOn()
  const place = { node_id, project_id: 0 }
  const read = async () => (await send<Record<string, unknown>>('attendance/node-info', { ...place, resolve_inherit: 1 })).data
  const inherited = await read()
  expect(inherited).toMatchObject({ starttime: '08:30:00', inherit_source: expect.any(Number) })

  await send('attendance/node-save', { ...inherited, ...place, starttime: '09:00', endtime: '18:00' })
  expect(await read()).toMatchObject({ starttime: '09:00:00', inherit_source: null })
  expect((await open(stranger)).user.attendance).toMatchObject({ starttime: '09:00:00', days: '1,2,3,4,5' })
  await send('attendance/node-delete', place)
  expect(await read()).toEqual(inherited)
})
