import { expect, it } from 'vitest'
import { birthDate, profileProblem, readProfile, type ProfileRecord } from './profile'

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
