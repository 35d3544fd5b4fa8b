import { beforeEach, expect, test, vi } from 'vitest'
import { feedback } from '@/kit/feedback'
import { TransportError } from '@/kit/http'
import { networkType } from '@/kit/network'
import { thisPage } from '@/kit/pages'
import { storage } from '@/kit/storage'
import { settled, showInPage } from '@/kit/testPage'
import { addOnce, followDraft } from './addOnce'
import type { PageQuery } from './answers'

vi.mock('@/kit/network', async original => {
  const network = await original<{ networkType: () => Promise<string> }>()
  return { ...network, networkType: vi.fn(network.networkType) }
})

interface Ride { id: number; by: string; fare: string; note: string | null }
interface Form { fare: number; note: string }

/** What the server has, and what becomes of the next request. */
let rides: Ride[]
let nextId: number
let fate: 'answered' | 'answer lost' | 'lost on the way' | 'refused'
const post = async ({ id = nextId++, fare, note }: Form & { id?: number }) => {
  if (fate === 'refused') throw '余额不足'
  const ride = { id, by: 'me', fare: fare.toFixed(2), note: note || null }
  if (fate !== 'lost on the way') rides = [ride, ...rides.filter(other => other.id !== id)]
  if (fate !== 'answered') throw new TransportError(fate)
  return { message: 'sent' }
}
const listAll = vi.fn(async () => rides)
const kind = {
  toSend: ({ fare, note }: Form) => ({ fare, note }),
  send: post,
  list: listAll,
  counts: ({ by }: Ride) => by === 'me',
}
const claim = addOnce('费用', { ...kind, change: ({ id }, sent) => post({ ...sent, id }) })
const bonus = addOnce('奖金', kind)
const report = addOnce('举报', { toSend: kind.toSend, send: post })

const taxi = { fare: 46.5, note: '打车' }
const mended = { ...taxi, note: '打车去工地' }

/** Opens the form, and gives it the time to see what is there already. */
async function open(making: { lookAhead?: () => unknown } = claim) {
  await showInPage({
    setup() {
      making.lookAhead?.()
      return () => null
    },
  })
  await settled()
}

beforeEach(() => {
  storage.remove('attempts')
  fate = 'answered'
  nextId = 3
  // An equal one of last week, and a colleague's.
  rides = [{ id: 2, by: 'somebody else', fare: '46.50', note: '打车' }, { id: 1, by: 'me', fare: '46.50', note: '打车' }]
  listAll.mockReset().mockImplementation(async () => rides)
})

/** Says of what the form holds now whether it corrects the first one or is another. */
async function choose(name: string) {
  await settled()
  const { entries, answer } = feedback.sheet.value!
  answer(entries.findIndex(entry => typeof entry === 'object' && entry.name === name))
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
  rides = [{ id: nextId++, by: 'somebody else', fare: '46.50', note: '打车' }, ...rides]
  fate = 'answered'
  const isAsked = first === 'answer lost' && second === mended
  await Promise.all([claim(second), isAsked && choose('修改上次提交的')])
  expect(notes()).toEqual(expected)
  // The next one may be equal, and is one of its own.
  await claim(second)
  expect(notes()).toEqual([...expected, ...expected])
})

test('a first sending goes out whatever becomes of the list, and nobody hears of that', async () => {
  for (const trouble of [() => new Promise<never>(() => {}), () => Promise.reject(new TransportError('lost'))]) {
    listAll.mockImplementation(trouble)
    await open()
    await claim(taxi)
  }
  expect(notes()).toEqual(['打车', '打车'])
})

test('where nobody knows what was there before, an equal record may be an older one: the user is asked', async () => {
  listAll.mockRejectedValueOnce(new TransportError('lost'))
  await open()
  fate = 'lost on the way'
  await expect(claim(taxi)).rejects.toThrow()
  fate = 'answered'
  await Promise.all([claim(taxi), choose('另外提交一份')])
  expect(notes()).toEqual(['打车'])

  // Nothing there is like it.
  await open({})
  fate = 'lost on the way'
  await expect(claim({ fare: 9, note: '打车' })).rejects.toThrow()
  fate = 'answered'
  await claim({ fare: 9, note: '打车' })
  expect(notes()).toEqual(['打车', '打车'])
})

test('a list that comes only while the record is sent still tells what was there before', async () => {
  let answer!: () => void
  listAll.mockReturnValueOnce(new Promise(resolve => { answer = () => resolve(rides.filter(({ by }) => by !== 'me')) }))
  await open()
  fate = 'answer lost'
  const first = expect(claim(taxi)).rejects.toThrow()
  answer()
  await first
  await settled()
  fate = 'answered'
  await claim(taxi)
  expect(notes()).toEqual(['打车'])
})

test('a list that shows too little to be sure leaves the answer to the user', async () => {
  const unsure = addOnce('费用', { ...kind, list: async () => rides.map(({ id, by, fare }) => ({ id, by, fare })) as Ride[] })
  await open(unsure)
  fate = 'lost on the way'
  await expect(unsure(taxi)).rejects.toThrow()
  rides = [{ id: nextId++, by: 'me', fare: '46.50', note: '给别人' }, ...rides]
  fate = 'answered'
  const answer = unsure(taxi)
  await choose('就是上次提交的')
  expect(await answer).toMatchObject({ id: 4, message: '提交成功' })
})

test('records without numbers are counted, and others of the same kind make no difference', async () => {
  const unnumbered = addOnce('费用', { ...kind, list: async () => rides.map(({ by, fare, note }) => ({ by, fare, note }) as Ride) })
  for (const [way, expected] of [['lost on the way', 1], ['answer lost', 2]] as const) {
    await open(unnumbered)
    fate = way
    await expect(unnumbered(taxi)).rejects.toThrow()
    rides = [{ id: nextId++, by: 'me', fare: '99.00', note: '别的' }, ...rides]
    fate = 'answered'
    await unnumbered(taxi)
    expect(notes().filter(note => note === taxi.note)).toHaveLength(expected)
  }
})

test('in a list of many pages a record is found behind those of others, and an equal one from before is none', async () => {
  const paged = addOnce('费用', {
    ...kind,
    list: async (_: object, { pagenum, pagesize }: PageQuery) =>
      ({ rows: rides.slice((pagenum - 1) * pagesize, pagenum * pagesize), count: rides.length }),
  })
  const addOthers = () => {
    for (let count = 0; count < 60; count++) rides = [{ id: nextId++, by: 'somebody else', fare: '1.00', note: '' }, ...rides]
  }
  for (const [way, expected] of [['lost on the way', 1], ['answer lost', 2]] as const) {
    addOthers()
    await open(paged)
    fate = way
    await expect(paged(taxi)).rejects.toThrow()
    addOthers()
    fate = 'answered'
    await paged(taxi)
    expect(notes()).toHaveLength(expected)
  }
})

test('what is corrected deep within a form counts as well', async () => {
  const items = [{ ...taxi }]
  const claimAll = addOnce('明细', {
    ...kind, toSend: (items: Form[]) => ({ ...taxi, items }), change: ({ id }, sent) => post({ ...sent.items[0]!, id }),
  })
  await open(claimAll)
  fate = 'answer lost'
  await expect(claimAll(items)).rejects.toThrow()
  items[0]!.note = mended.note
  fate = 'answered'
  await Promise.all([claimAll(items), choose('修改上次提交的')])
  expect(notes()).toEqual([mended.note])
})

test('a correction whose answer is lost as well is sent again, and makes no second record', async () => {
  await open()
  fate = 'answer lost'
  await expect(claim(taxi)).rejects.toThrow()
  await Promise.all([expect(claim(mended)).rejects.toThrow(), choose('修改上次提交的')])
  // Nobody is asked twice about the same correction.
  await expect(claim(mended)).rejects.toThrow()
  await Promise.all([expect(claim(taxi)).rejects.toThrow(), choose('修改上次提交的')])
  fate = 'answered'
  await Promise.all([claim(mended), choose('修改上次提交的')])
  expect(notes()).toEqual(['打车去工地'])
})

test('what a form fills in by itself corrects what was sent on the same day, and nothing the next morning', async () => {
  const diary = addOnce('日志', { ...kind, filledIn: ['note'], change: ({ id }, sent) => post({ ...sent, id }) })
  vi.useFakeTimers({ now: new Date('2024-05-06T17:00'), toFake: ['Date'] })
  await open(diary)
  for (const [time, expected] of [['2024-05-06T17:05', '小雪'], ['2024-05-07T08:00', '多云']] as const) {
    vi.setSystemTime(new Date('2024-05-06T17:00'))
    fate = 'answer lost'
    await expect(diary({ fare: 5, note: '多云' })).rejects.toThrow()
    vi.setSystemTime(new Date(time))
    fate = 'answered'
    await diary({ fare: 5, note: '小雪' })
    expect(notes()[0]).toBe(expected)
  }
  expect(notes()).toHaveLength(2)
  vi.useRealTimers()
})

test('whoever writes the next one into a form whose record has arrived overwrites nothing', async () => {
  for (const making of [claim, bonus]) {
    await open(making)
    fate = 'answer lost'
    await expect(making(taxi)).rejects.toThrow()
    fate = 'answered'
    await Promise.all([making(mended), choose('另外提交一份')])
  }
  expect(notes()).toEqual(['打车去工地', '打车', '打车去工地', '打车'])
})

test('where the server takes no correction, the first one may stand, and the form goes', async () => {
  await open(bonus)
  const end = vi.fn()
  followDraft(thisPage().key!, { kind: '奖金', end })
  fate = 'answer lost'
  await expect(bonus(taxi)).rejects.toThrow()
  const second = expect(bonus(mended)).rejects.toThrow()
  await choose('保留上次提交的')
  await second
  expect(notes()).toEqual(['打车'])
  expect(end).toHaveBeenCalledOnce()
})

test('without a draft or a page that shows it, whoever lets the first one stand is done with it', async () => {
  await open(bonus)
  fate = 'answer lost'
  await expect(bonus(taxi)).rejects.toThrow()
  const second = bonus(mended)
  await choose('保留上次提交的')
  expect(await second).toMatchObject({ note: '打车', message: '提交成功' })
  expect(notes()).toEqual(['打车'])
})

test('whoever corrects what has been decided since hears so once, and can send the next one as a new one', async () => {
  await open()
  fate = 'answer lost'
  await expect(claim(taxi)).rejects.toThrow()
  fate = 'refused'
  const refused = expect(claim(mended)).rejects.toThrow()
  await choose('修改上次提交的')
  await settled()
  expect(feedback.sheet.value).toMatchObject({ title: '上次的费用已经不能修改了' })
  feedback.sheet.value!.answer(null)
  await refused
  fate = 'answered'
  await Promise.all([claim(mended), choose('另外提交一份')])
  expect(notes()).toEqual(['打车去工地', '打车'])
})

test('where nothing can tell, the user is asked about what was sent, and about nothing else', async () => {
  await open()
  fate = 'answer lost'
  await expect(report(taxi)).rejects.toThrow()
  const second = expect(report(taxi)).rejects.toThrow()
  await settled()
  expect(feedback.modals.value[0]).toMatchObject({ title: '举报', confirmText: '再次提交' })
  feedback.modals.value[0]!.answer(false)
  await second

  fate = 'answered'
  await claim(taxi)
  expect(feedback.modals.value).toEqual([])
  expect(notes()).toHaveLength(2)
})

test('nobody is asked anything without a network', async () => {
  await open()
  for (const making of [claim, report]) {
    fate = 'answer lost'
    await expect(making(taxi)).rejects.toThrow()
    const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
    await expect(making(mended)).rejects.toThrow()
    expect(feedback.toasts.value.at(-1)).toMatchObject({ text: '请检查您的网络状况' })
    online.mockRestore()
  }
  // Where the phone can't tell, it may have one.
  vi.mocked(networkType).mockRejectedValueOnce(new Error('unavailable'))
  await claim(taxi)
  expect(notes()).toHaveLength(2)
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
