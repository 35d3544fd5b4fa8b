/*
 * Checks the way of a registration from scanned payload to form and on to the order that is sent,
 * including forms resumed or rebuilt from a record. The tests share one `code` read from one
 * payload, so they spread it or its parts rather than change it. `applyCard` writes into the form
 * it is given, which is why each card test starts from a form of its own.
 */
import { expect, it } from 'vitest'
import { applyCard, buildSubmitPayload, codeOfRecord, formOfRecord, newEntryForm, placeOfRecord, resumeForm } from './entryForm'
import { isCardNumber } from './entryRules'
import { isSalaryOverMax, readCode, wageText, type RcdjPayload } from './siteCode'

/**
 * Both trades have the id 0, so only their names can tell them apart. Ids come as numbers and as
 * text, and the blanks around the position must be gone when it is sent.
 */
const payload: RcdjPayload = {
  company_id: 1, project_id: 2, specialty_id: '3', leader_mobile: '13800000010', leader_name: '黄国平', position_name: ' 工人 ',
  wage: '300/天', wage_editable: 0, wage_config: [{ name: '钢筋工', id: 0 }, { name: '普工', id: 0 }], target_org_node_id: 7,
}
const code = readCode(payload)

it.each([
  ['as a list', [{ name: '木工', id: 1 }, { name: '瓦工', id: 2 }]],
  ['as JSON text', '[{"name":"木工","id":1},{"name":"瓦工","id":2}]'],
  ['as templates name them', [{ work_type_name: '木工', work_type_id: 1 }, { work_type_name: '瓦工', work_type_id: 2 }]],
  ['by label', [{ label: '木工', value: 1 }, { label: '瓦工', value: 2 }]],
])('reads the trades %s', (_, wage_config) => {
  expect(readCode({ wage_config }).workTypes).toEqual(['木工', '瓦工'])
})

it.each(['{broken', 'null', undefined])('offers no trade for %s', wage_config => {
  expect(newEntryForm(readCode({ wage_config }))).toMatchObject({ jobType: '' })
})

// With a maximum of 300, entering 300 passes and 301 doesn't. An empty wage isn't over the
// maximum, and a code that names no wage sets no limit.
it('fixes the wage, or lets the worker enter one up to it', () => {
  expect(newEntryForm(code).salary).toBe('300')
  const editable = readCode({ ...payload, wage_editable: '1' })
  expect(newEntryForm(editable).salary).toBe('')
  expect(['', '300', '301'].map(salary => isSalaryOverMax(editable, salary))).toEqual([false, false, true])
  expect(isSalaryOverMax(readCode({ wage_editable: 1 }), '301')).toBe(false)
})

// The comma in `300,5` has to stay, since dropping it would turn the wage into 3005.
it.each([
  ['12.3.4a', '12.34'], ['1,000元', '1000'], ['300,5', '300,5'], ['', ''], ['.5', '.5'],
])('reads the wage %o as %o', (typed, wage) => {
  expect(wageText(typed)).toBe(wage)
})

it('sends the trade that was chosen, also among those that share an id', () => {
  const form = { ...newEntryForm(code), jobType: '普工' }
  expect(buildSubmitPayload(form, code.scanParams, 0)).toMatchObject({
    work_type: '普工', wage: '300', company_id: 1, specialty_id: 3, superior_mobile: '13800000010', position_name: '工人',
  })
})

// A `team_node_id` alone doesn't keep a target: the first one has 0 for node, new group and class,
// so it is dropped like the null. With none left the order has no `targets` key at all, hence
// undefined.
it.each([
  ['none that is empty', [{ team_node_id: 4, org_node_id: 0, group_new: 0, class_id: 0 }, null], undefined],
  ['JSON text', '[{"team_node_id":"4","org_node_id":"5","work_type":"木工"}]',
    [{ team_node_id: 4, org_node_id: 5, group_new: 0, class_id: 0, group_name: '' }]],
  ['groups still to be made', [{ group_new: 1, group_name: ' 木工班 ' }],
    [{ team_node_id: 0, org_node_id: 0, group_new: 1, class_id: 0, group_name: '木工班' }]],
])('sends target teams: %s', (_, targets, sent) => {
  const place = { ...code.scanParams, targets: targets as RcdjPayload['targets'] }
  expect(buildSubmitPayload(newEntryForm(code), place, 0).targets).toEqual(sent)
})

it('takes from a card what it settles, and leaves what was typed', () => {
  const form = { ...newEntryForm(code), name: '张三', address: '工地宿舍', bankAccountName: '李四' }
  // 李四 stays because it is neither empty nor the form's earlier name 张三; the typed address stays
  // for the same reason.
  applyCard(form, 'front', { cropped_url: '/a.jpg', original_url: '/b.jpg', name: '王五', gender: '女', nation: '汉', address: '启东市' })
  expect(form).toMatchObject({
    name: '王五', gender: 2, nationality: '汉', registeredAddress: '启东市', address: '工地宿舍', bankAccountName: '李四',
    photos: { front: { path: '/a.jpg' }, back: { path: '' } },
  })
})

it('takes from a second photo also what only the first one had filled in', () => {
  const form = newEntryForm(code)
  applyCard(form, 'front', { cropped_url: '/a.jpg', name: '韩立东', address: '启东市' })
  // The account name still equals the first card's name, so it counts as filled in and follows the
  // second card. This works only while `applyCard` compares before it overwrites `name` and
  // `registeredAddress`.
  applyCard(form, 'front', { cropped_url: '/b.jpg', name: '王五', address: '南通市' })
  expect(form).toMatchObject({ name: '王五', bankAccountName: '王五', address: '南通市', registeredAddress: '南通市' })
})

// An id that the record lacks counts as equal to the scanned one, so an empty record is for the
// same job. Project 5 against 2 makes it another job, and the scanned team 7 must not be used.
it.each([
  ['the scanned team when it is for the same job', { company_id: 1, project_id: 2, specialty_id: 3 }, 7],
  ['the scanned team when the record names no job', {}, 7],
  ['its own team when the last code was another one', { company_id: 1, project_id: 5, target_org_node_id: 9 }, 9],
  ['no team when it is for another job and names none', { company_id: 1, project_id: 5 }, 0],
])('sends a changed registration into %s', (_, record, team) => {
  const place = placeOfRecord(code.scanParams, record)
  expect(buildSubmitPayload(formOfRecord(record, code), place, 12)).toMatchObject({ id: 12, target_org_node_id: team })
})

it('keeps trade and wage of a registration for another job than that of the code', () => {
  const record = { company_id: 1, project_id: 5, work_type: '木工', wage: '350/天' }
  // The form takes a trade only from the code's list, so `codeOfRecord` has to put 木工 there first.
  expect(formOfRecord(record, codeOfRecord(code, record))).toMatchObject({ jobType: '木工', salary: '350' })
  expect(codeOfRecord(code, { ...record, project_id: 2 })).toBe(code)
})

it('goes on with what was typed for the job of another code', () => {
  const kept = { ...newEntryForm(code), name: '张三', jobType: '普工' }
  const other = readCode({ ...payload, leader_name: '周敏', wage: 280, wage_config: [{ name: '木工' }] })
  // The wage can't be edited, so the new code's 280 replaces the kept one. 普工 isn't among its
  // trades, so the first of them is chosen.
  expect(resumeForm(kept, other)).toMatchObject({ name: '张三', leaderName: '周敏', salary: '280', jobType: '木工' })
})

it('knows card numbers of both generations', () => {
  expect(['320681900214351', '32068119900214351x', '320681199002143517'].every(isCardNumber)).toBe(true)
  expect(['3206811990021435', '32068119900214351a'].some(isCardNumber)).toBe(false)
})
