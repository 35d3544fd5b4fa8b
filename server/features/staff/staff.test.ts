// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

const { administrator, manager, worker, leaver } = accounts

const standIn = createStandIn()
beforeEach(() => standIn.reset())

const idOf = ({ phone }: { phone: string }) => standIn.state.users.find(user => user.phone === phone)!.id

test('staff lists are for managers, and by departments for those who may see the company', async () => {
  expect(await standIn.as(worker.phone).get('user/list', { status: 1 })).toMatchObject({ status: 1001 })
  expect(await standIn.as(manager.phone).get('user/list', { status: 5, search: '' }))
    .toMatchObject({ data: { is_office: 1, user_data: [{ Name: '工程部', user_data: [{ ID: idOf(leaver), Name: leaver.name }] }] } })
  standIn.state.grants = []
  const { data } = await standIn.as(manager.phone).get<{ is_office: number; user_data: object[] }>('user/list', { status: 1 })
  expect(data).toMatchObject({ is_office: 0 })
  expect(data.user_data).not.toContainEqual({ Name: administrator.name })
})

test('a leaver is taken back by who may manage them, and nobody else is', async () => {
  const takeBack = (caller: { phone: string }, person: { phone: string }) =>
    standIn.as(caller.phone).post('user/savestatus', { userid: idOf(person) })
  expect(await takeBack(manager, leaver)).toMatchObject({ message: '您没有编辑企业组织架构的权限' })
  expect(await takeBack(administrator, worker)).toMatchObject({ message: '该员工没有离职' })
  expect(await takeBack(administrator, leaver)).toMatchObject({ status: 1000 })
  expect(await standIn.as(leaver.phone).get('user/getinfo')).toMatchObject({ data: { has_company: 1, dname: '工程部' } })
})
