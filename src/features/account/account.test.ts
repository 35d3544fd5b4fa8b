import { describe, expect, it } from 'vitest'
import { isIdNumber, isMobile } from './accountRules'
import { findNodeById, mapOptionList } from './FormRuleHelpers'
import { birthDate, profileProblem, readProfile, type ProfileRecord } from './profile'
import { getLeaf, mapPreviewTree } from './useCompanyRegistration'

it.each([
  ['11010119900307123X', true],
  ['11010119900307123x', true],
  ['1101011990030712', false],
  ['110101199013071234', false],
  ['010101199003071234', false],
  ['110101170003071234', false],
])('takes %s for an ID number: %s', (text, valid) => {
  expect(isIdNumber(text)).toBe(valid)
})

it('tells mobile numbers from others', () => {
  expect(['13800138000', '12000138000', '1380013800', '138001380001'].map(isMobile)).toEqual([true, false, false, false])
})

describe('profile', () => {
  const record = { UserID: '110101199003071234', Address: { address: '幸福路 1 号' } } as ProfileRecord

  it('reads the birth date from a complete ID number only', () => {
    expect(birthDate(record.UserID)).toBe('1990-03-07')
    expect(birthDate(record.UserID.slice(1))).toBe('')
  })

  it('names the first thing that is missing', () => {
    expect(profileProblem(readProfile({ ...record, UserID: '1' }))).toBe('请输入正确的身份证号')
    expect(profileProblem(readProfile(record))).toBe('请选择地区')
    expect(profileProblem({ ...readProfile(record), location: [], address: undefined })).toBe('请输入家庭住址')
    expect(profileProblem({ ...readProfile(record), location: [] })).toBe('')
  })
})

describe('registration', () => {
  it('finds a node before its next sibling', () => {
    const tree = [{ id: 1, name: 'a', children: [{ id: 2, name: 'b' }] }, { id: 2, name: 'c' }]
    expect(findNodeById(tree, 2)?.name).toBe('b')
    expect(findNodeById(tree, '2')).toBeNull()
  })

  it('names the nameless and keeps what it is asked to', () => {
    const rows = [{ id: 1, name: '', company_type: 1, phone: '1' }]
    expect(mapOptionList(rows, ['company_type'])).toEqual([{ id: 1, name: '无名字', company_type: 1 }])
  })

  it('collects the leaves of what is ticked, ids and names each once', () => {
    const leaf = { key: 3, label: '土建' }
    expect(getLeaf([{ key: 1, label: '房建', children: [leaf, { key: 4, label: '土建' }] }, leaf]))
      .toEqual({ ids: [3, 4], names: ['土建'] })
  })

  it('keeps departments and positions of the same number apart', () => {
    expect(mapPreviewTree([{ id: 1, name: '部门', children: [{ id: 1, name: '经理', is_position: 1 }] }]))
      .toMatchObject([{ id: 'n_1', children: [{ id: 'p_1' }] }])
  })
})
