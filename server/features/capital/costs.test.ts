// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
import { userByPhone } from '../account/people'
import { expense } from '../expenses/expenses'

test('a claim costs the project that it names, and borrowed money costs nothing until it is accounted for', async () => {
  const standIn = createStandIn()
  const { state } = standIn
  const [housing, tunnel] = [state.projects[0]!, state.projects[1]!]
  const others = async ({ id: proid }: { id: number }) => {
    const { data } = await standIn.as(accounts.financier.phone).get<{ total: number }[]>('expense/other', { proid })
    return data!.map(({ total }) => total)
  }
  expect([await others(housing), await others(tunnel)]).toEqual([[460], []])

  const granted = expense.granted(state)
  granted.find(({ facts }) => facts.categoryId === 302)!.facts.project = tunnel
  granted.find(({ facts }) => facts.categoryId === 304)!.facts.categoryId = 306
  expect([await others(housing), await others(tunnel)]).toEqual([[800], [460]])
})

test('wages cost the project where they were earned as soon as they are paid', async () => {
  const standIn = createStandIn({ now: () => new Date('2026-12-16T10:00:00+08:00') })
  const { state } = standIn
  const office = standIn.as(accounts.financier.phone)
  const paid = async () => {
    const { data } = await office.get<{ id: number; total: number }[]>('userworkmonth/cost', { proid: state.projects[0]!.id })
    return data!.at(-1)!
  }
  const { id, total } = await paid()
  const { id: userid, personId } = userByPhone(state, accounts.worker.phone)!
  const paidBefore = state.signIns.find(shift => shift.personId === personId)!
  paidBefore.check = { isAgreed: false, remark: '没有到岗', checkerName: accounts.manager.name }
  await office.post('salary/addpay', { type: 1, userid: [userid], endtime: '2026-12-15' })
  expect((await paid()).total).toBe(total + (2 - 1) * 400)
  expect((await office.get('userworkmonth/detail', { id })).data).toContainEqual(
    expect.objectContaining({ username: accounts.worker.name, attendance_day: 9, money: 9 * 400 }),
  )
})
