import { expect, it } from 'vitest'
import { floored, rounded, workOfDevice, workOnSite } from './work'

it.each([
  [0.29, 0.29, 0.29], [2.3, 2.3, 2.3], [12.349, 12.34, 12.35], [1.005, 1, 1], [0.125, 0.12, 0.13], [-0.015, -0.02, -0.01],
  ['8.2', 8.2, 8.2], [null, 0, 0],
])('%o is shown as %f downwards, and rounded as %f', (figure, down, round) => {
  expect([floored(figure), rounded(figure)]).toEqual([down, round])
})

const silo = { ProID: 7, DeviceID: 'A01', Status: '1', is_yield: 2, enter_one: '1.006', enter_two: 2.006, closed_total: 12.345 }

it('adds up what came with a device before it rounds', () => {
  const query = { proId: 'P7', devId: 'A01', proName: '一期', type: 0 }
  const { received: [group], totals } = workOfDevice({ deviceproject: [silo], closed_total: 12.345 }, query, true)
  expect(group!.cards[0]!.figures![1]).toEqual(['进场材料', 1, 2, 3.01])
  expect(group!.cards[0]!.figures!.map(([label]) => label)).not.toContain('末次收料')
  expect(totals.received).toBe(12.345)
})

it('parts devices on site from those that have left', () => {
  const project = { id: 'P7', name: '一期' }
  const answer = { deviceproject: [{ ...silo, DeviceID: 'A02', Status: 0 }, silo], yield_arr: [{ deviceid: 'A01', is_yield: '2' }] }
  const show = (receivesOnly: boolean) => workOnSite(answer, { project, receivesOnly })
  const { received: [here, gone], made: [making] } = show(false)
  expect([here!.cards, gone!.cards].map(cards => cards.map(({ title, state }) => [title, state?.text])))
    .toEqual([[['A01', '在线']], [['A02', undefined]]])
  expect(show(true).received[0]!.cards[0]!.state!.text).toBe('离线')
  expect(making!.cards[0]).toMatchObject({ state: { text: '生产' }, records: { proid: 'P7', deviceid: 'A01', proname: '一期' } })
})
