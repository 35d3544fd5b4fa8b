import { expect, it, vi } from 'vitest'
import { storage } from '@/kit/storage'
import { endFor, formOf, newCorrection, placeFor, timesFor, worksOf } from './corrections'
import { toggleLeader } from './offices'
import { nearestPlace, placesIn, standing, type Row, type SignInPlace } from './places'
import { newRow, workText } from './specificWork'
import { followWorks, needsDescription } from './workContents'

const here = { latitude: '31.2', longitude: '121.2' }
/** 0.001 degrees of latitude are 111.3 m. */
const place = (latitude: number | '', range: number | string = 111.3): SignInPlace =>
  ({ id: 7, name: '', type: 'project', selectKey: `project_${latitude}`, range, latitude, longitude: latitude && 121.2 })

it('keeps a company and a project with the same number apart', () => {
  const company = { id: 7, name: '总部' }
  const project = { prid: 7, Name: '一期' }
  expect(placesIn<Row>({ company, projects: [project] }).map(({ selectKey, name }) => [selectKey, name]))
    .toEqual([['company_7', '总部'], ['project_7', '一期']])
  expect(placesIn([project])).toHaveLength(1)
  expect(placesIn(null)).toEqual([])
})

it('proposes the nearest place that has a point, the first of two', () => {
  const [near, same] = [place(31.201), place(31.199)]
  expect(nearestPlace([place(''), place(31.3), near, same], here)).toBe(near)
  expect(nearestPlace([place('')], here)).toBeUndefined()
})

it.each([
  ['on its edge', place(31.201), 'inside'],
  ['just beyond it', place(31.201, 111.2), 'outside'],
  ['that is but a point', place(31.201, 0), 'outside'],
  ['without a point', place(''), 'unknown'],
  ['without a range', place(31.201, ''), 'unknown'],
])('finds somebody at a place %s %s', (_, at, expected) => {
  expect(standing(at, here)).toBe(expected)
})

const work = (ID: number, Name: string, is_write_work_content: number) => ({ ID, Name, is_default: 0, is_write_work_content })
const [office, check, trip] = [work(1, '办公', 0), work(2, '质检', 1), work(3, '外出', 1)]

it('asks for a description where a chosen work wants one', () => {
  expect([[], [office], [office, check]].map(needsDescription)).toEqual([true, false, true])
})

it.each([
  ['', [], [trip, office], '外出'],
  ['外出', [trip], [check, trip], '质检，外出'],
  ['外出,三层', [trip], [check, trip], '外出,三层，质检'],
  ['质检,三层', [check], [office], '三层'],
  ['质检,三层，质检', [check], [{ ...check, Name: '验收' }], '验收，三层，质检'],
  ['质检员,三层', [check], [], '质检员,三层'],
])('keeps what has been typed in "%s" when the works change', (description, before, now, expected) => {
  expect(followWorks(description, before, now)).toBe(expected)
})

it('writes the work on site in one line', () => {
  const process = { id: 1, type: '主体', child: [{ id: 1, name: 'A' }, { id: 2, name: 'B' }] }
  const first = { ...newRow(), number: 0, layer: 'F3', unit: 1, process }
  expect(workText([first, newRow(), { ...newRow(), number: 5 }])).toBe('0号楼,F3,1施工段,A,B；5号楼')
})

it.each([
  [{ ID: 3, Type: 1, StartTime: '2025-03-12 08:00:00', EndTime: '2025-03-12 17:30:00', company_id: 7 },
    ['company_7', '', '2025-03-12 17:30']],
  [{ ID: 3, type: '0', StartTime: '2025-03-12 08:00:00', endtime: '2025-03-12 17:30:00', ProjectID: 7, company_id: 7 },
    ['project_7', '2025-03-12 08:00', '2025-03-12 17:30']],
])('fills the form from the request %j', (record, expected) => {
  const { proid, starttime, endtime } = formOf(record)
  expect([proid, starttime, endtime]).toEqual(expected)
})

it('never moves a request to the company that has the number of its project', () => {
  const [company, project] = placesIn<Row>({ company: { id: 7, name: '总部' }, projects: [{ prid: 7, name: '一期' }] }) as SignInPlace[]
  expect(placeFor([company!, project!], 'project_7', '一期')).toBe(project)
  expect(placeFor([company!], 'project_7', '一期')).toBeUndefined()
  expect(placeFor([company!], 'project_7', '总部')).toBe(company)
})

it.each([
  ['of an earlier day', '2025-02-28 08:30', '2025-03-01 17:30', '2025-02-28 17:30'],
  ['of an earlier night', '2025-02-28 20:00', '2025-03-05 05:00', '2025-03-01 05:00'],
  ['of a night shift', '2025-02-28 20:00', '2025-03-01 05:00', '2025-03-01 05:00'],
  ['after the end', '2025-03-02 08:30', '2025-03-01 17:30', '2025-03-01 17:30'],
  ['before an end', '2025-03-02 08:30', '', ''],
])('keeps a correction within a day when the start %s is chosen', (_, start, end, expected) => {
  expect(endFor(start, end)).toBe(expected)
})

it.each([
  [{ starttime: '07:00:00', endtime: '17:30:00' }, '2025-02-28 07:00', '2025-02-28 17:30'],
  [{ starttime: '20:00:00', endtime: '05:00:00' }, '2025-02-28 20:00', '2025-03-01 05:00'],
])('asks for the same day, as it usually is, whatever is missing of it: %o', (attendance, starttime, endtime) => {
  storage.set('info', { attendance })
  const forgotten = newCorrection('2025-02-28')
  expect(forgotten).toMatchObject({ type: 1, starttime: '', endtime })
  const whole = timesFor(0, forgotten)
  expect(whole).toEqual({ starttime, endtime })
  expect(timesFor(1, { ...forgotten, ...whole })).toEqual({ starttime: '', endtime })
})

it.each([
  ['07:00', '17:30', '06:50', '2025-02-28 07:00', '2025-02-28 17:30'],
  ['07:00', '17:30', '10:00', '2025-03-01 07:00', '2025-02-28 17:30'],
  ['07:00', '17:30', '17:31', '2025-03-01 07:00', '2025-03-01 17:30'],
  ['20:00', '05:00', '10:00', '2025-02-28 20:00', '2025-03-01 05:00'],
  ['20:00', '05:00', '21:00', '2025-03-01 20:00', '2025-03-01 05:00'],
])('of shifts from %s to %s asks at %s for the last that has begun, or whose end was due', (start, end, now, starttime, endtime) => {
  storage.set('info', { attendance: { starttime: start, endtime: end } })
  vi.useFakeTimers({ now: new Date(`2025-03-01T${now}`) })
  const form = newCorrection()
  expect([form.starttime, timesFor(1, form).endtime]).toEqual([starttime, endtime])
  vi.useRealTimers()
})

it('reads the works of a request from a list or a text', () => {
  expect([worksOf({ ID: 1, mainids: '3,5' }), worksOf({ ID: 1, mainid: [4] }), worksOf({ ID: 1, mainids: '' })]).toEqual([[3, 5], [4], []])
})

it('drops leaders who can no longer be chosen at the first tap', () => {
  const [gone, zhou, luo] = ['1', '2', '3'].map(id => ({ id, username: id }))
  expect(toggleLeader([gone!, zhou!], { id: 2, username: '2' }, [zhou!, luo!])).toEqual([])
  expect(toggleLeader([gone!], luo!)).toEqual([gone, luo])
})
