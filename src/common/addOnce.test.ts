import { beforeEach, expect, test, vi } from 'vitest'
import { feedback } from '@/kit/feedback'
import { TransportError } from '@/kit/http'
import { thisPage } from '@/kit/pages'
import { settled, showInPage } from '@/kit/testPage'
import { addOnce, haveArrived, keepTries, openTries } from './addOnce'

interface Ride { id: number; by: string; fare: number; note: string }
interface Form { fare: number; note: string }

/** What the server has, and what becomes of the next request. */
let rides: Ride[]
let nextId: number
let fate: 'answered' | 'answer lost' | 'lost on the way' | 'refused'
const post = async ({ id = nextId++, fare, note }: Form & { id?: number }) => {
  if (fate === 'refused') throw '余额不足'
  if (fate !== 'lost on the way') rides = [{ id, by: 'me', fare, note }, ...rides.filter(ride => ride.id !== id)]
  if (fate !== 'answered') throw new TransportError(fate)
  return 'sent'
}
const listOwn = async () => rides.filter(({ by }) => by === 'me')
const kind = {
  toSend: ({ fare, note }: Form) => ({ fare, note }),
  send: post,
  list: listOwn,
  isSame: (ride: Ride, sent: Form) => ride.fare === sent.fare && ride.note === sent.note,
}
const claim = addOnce('费用', { ...kind, change: ({ id }, sent) => post({ ...sent, id }) })
const bonus = addOnce('奖金', kind)
const report = addOnce('举报', { toSend: kind.toSend, send: post })

const taxi = { fare: 46.5, note: '打车' }
const mended = { ...taxi, note: '打车去工地' }

const open = () => showInPage({ render: () => null })

beforeEach(() => {
  fate = 'answered'
  nextId = 3
  // An equal one of last week, and a colleague's.
  rides = [{ id: 2, by: 'somebody else', ...taxi }, { id: 1, by: 'me', ...taxi }]
})

/** Says of what the form holds now whether it corrects the first one or is another. */
async function choose(entry: number) {
  await settled()
  feedback.sheet.value?.answer(entry)
}

const notes = () => rides.filter(({ id, by }) => id > 2 && by === 'me').map(({ note }) => note)

test.each([
  ['unchanged, it had arrived', 'answer lost', taxi, ['打车']],
  ['unchanged, it hadn\'t', 'lost on the way', taxi, ['打车']],
  ['corrected, it had arrived: the correction goes out as a change', 'answer lost', mended, ['打车去工地']],
  ['corrected, it hadn\'t', 'lost on the way', mended, ['打车去工地']],
] as const)('a second tap after a lost answer: %s', async (_, first, second, expected) => {
  await open()
  fate = first
  await expect(claim(taxi)).rejects.toThrow()
  // Nor does a colleague's equal one mean that it has arrived.
  rides = [{ id: nextId++, by: 'somebody else', ...taxi }, ...rides]
  fate = 'answered'
  await Promise.all([claim(second), choose(0)])
  expect(notes()).toEqual(expected)
  // The next one may be equal, and is one of its own.
  await claim(second)
  expect(notes()).toEqual([...expected, ...expected])
})

test('what is corrected deep within a form counts as well', async () => {
  await open()
  const items = [{ ...taxi }]
  const claimAll = addOnce('明细', {
    ...kind, toSend: (items: Form[]) => ({ ...taxi, items }), change: ({ id }, sent) => post({ ...sent.items[0]!, id }),
  })
  fate = 'answer lost'
  await expect(claimAll(items)).rejects.toThrow()
  items[0]!.note = mended.note
  fate = 'answered'
  await Promise.all([claimAll(items), choose(0)])
  expect(notes()).toEqual([mended.note])
})

test('a correction whose answer is lost as well is sent again, and makes no second record', async () => {
  await open()
  fate = 'answer lost'
  await expect(claim(taxi)).rejects.toThrow()
  await Promise.all([expect(claim(mended)).rejects.toThrow(), choose(0)])
  // Nobody is asked twice about the same correction.
  await expect(claim(mended)).rejects.toThrow()
  await Promise.all([expect(claim(taxi)).rejects.toThrow(), choose(0)])
  fate = 'answered'
  await Promise.all([claim(mended), choose(0)])
  expect(notes()).toEqual(['打车去工地'])
})

test('whoever writes the next one into a form whose record has arrived overwrites nothing', async () => {
  await open()
  fate = 'answer lost'
  await expect(claim(taxi)).rejects.toThrow()
  fate = 'answered'
  await Promise.all([claim(mended), choose(1)])
  expect(notes()).toEqual(['打车去工地', '打车'])
})

test('where the server takes no correction, the user reads that the first one stands, and the form goes', async () => {
  await open()
  const drop = vi.fn()
  keepTries(thisPage().id!, { drop })
  fate = 'answer lost'
  await expect(bonus(taxi)).rejects.toThrow()
  const second = bonus(mended)
  await settled()
  expect(feedback.modals.value[0]).toMatchObject({ title: '奖金已提交' })
  feedback.modals.value[0]!.answer(true)
  await expect(second).rejects.toThrow()
  expect(notes()).toEqual(['打车'])
  expect(drop).toHaveBeenCalledOnce()
})

test('whoever corrects what has been decided since can give that up, and sends the next one as a new one', async () => {
  await open()
  fate = 'answer lost'
  await expect(claim(taxi)).rejects.toThrow()
  fate = 'refused'
  for (const [givesUp, stands] of [[false, true], [true, false]] as const) {
    const correction = claim(mended)
    await choose(0)
    await settled()
    expect(feedback.modals.value[0]).toMatchObject({ confirmText: '放弃修改', cancelText: '继续修改' })
    feedback.modals.value[0]!.answer(givesUp)
    await expect(correction).rejects.toBe('余额不足')
    expect(Boolean(openTries(thisPage().id!))).toBe(stands)
  }
  fate = 'answered'
  await claim(mended)
  expect(notes()).toEqual(['打车去工地', '打车'])
})

test('what else belongs to a record is done when only its form, opened anew, finds that it has arrived', async () => {
  const complete = vi.fn()
  const found = addOnce('项目', { ...kind, complete })
  for (const [way, times] of [['lost on the way', 0], ['answer lost', 1]] as const) {
    await open()
    fate = way
    await expect(found(taxi)).rejects.toThrow()
    expect(await haveArrived(openTries(thisPage().id!)!)).toBe(times === 1)
    expect(complete).toHaveBeenCalledTimes(times)
  }
})

test('where nothing can tell, the user is asked about what was sent, and about nothing else', async () => {
  await open()
  fate = 'answer lost'
  await expect(report(taxi)).rejects.toThrow()
  const second = report(taxi)
  await settled()
  expect(feedback.modals.value[0]).toMatchObject({ title: '举报', confirmText: '再次提交' })
  feedback.modals.value[0]!.answer(false)
  await expect(second).rejects.toThrow()

  fate = 'answered'
  await claim(taxi)
  await open()
  await report(taxi)
  expect(feedback.modals.value).toEqual([])
  expect(notes()).toHaveLength(3)
})

test('nobody waits for what was looked up without reception', async () => {
  await open()
  const list = vi.fn(listOwn).mockReturnValueOnce(new Promise(() => {}))
  const hurried = addOnce('费用', { ...kind, list })
  hurried.lookAhead()
  await hurried(taxi)
  expect(notes()).toEqual(['打车'])
})

test('where there can be only one, nobody waits to see that there is none yet', async () => {
  const list = vi.fn(listOwn)
  const first = addOnce('定薪', { ...kind, list, isOnly: true })
  rides = []
  await open()
  fate = 'answer lost'
  await expect(first(taxi)).rejects.toThrow()
  expect(list).not.toHaveBeenCalled()
  fate = 'answered'
  await first(taxi)
  expect(notes()).toEqual(['打车'])
})

test('what was refused is sent once more as it stands, corrected or not', async () => {
  for (const second of [taxi, mended]) {
    await open()
    fate = 'refused'
    await expect(report(taxi)).rejects.toBe('余额不足')
    fate = 'answered'
    await report(second)
  }
  expect(notes()).toEqual(['打车去工地', '打车'])
})
