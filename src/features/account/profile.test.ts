import { expect, it } from 'vitest'
import { birthDate, profileProblem, readProfile, type ProfileRecord } from './profile'

const UserID = '110101199003071234'
const record = { UserID, Address: { address: '幸福路 1 号' } } as ProfileRecord

it('reads the birth date from a complete ID number only', () => {
  expect(birthDate(UserID)).toBe('1990-03-07')
  expect(birthDate(UserID.slice(1))).toBe('')
})

it('names the first thing that is missing', () => {
  expect(profileProblem(readProfile({ ...record, UserID: '1' }))).toBe('请输入正确的身份证号')
  expect(profileProblem(readProfile(record))).toBe('请选择地区')
  expect(profileProblem({ ...readProfile(record), location: [], address: undefined })).toBe('请输入家庭住址')
  expect(profileProblem({ ...readProfile(record), location: [] })).toBe('')
})

it.each([['1', 1], [0, 0], [undefined, 2], [null, 2]])('takes %s for the sex %i', (Sex, sex) => {
  expect(readProfile({ ...record, Sex }).Sex).toBe(sex)
})
