// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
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
