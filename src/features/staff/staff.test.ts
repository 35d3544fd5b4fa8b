import { expect, it } from 'vitest'
import { ageOn, staffFacts } from './staff'

it.each([
  ['1990-06-15', 35],
  ['1990-6-16', 34],
  ['1990-07-01', 34],
  ['2025-12-31', 0],
  ['2026-01-01', -1],
])('takes somebody born on %s for %i on 15 June 2025', (birthDate, age) => {
  expect(ageOn('2025-06-15', birthDate)).toBe(age)
})

it('says what is missing in a record', () => {
  expect(staffFacts({ Sex: '1', dname: null, Regtime: '2021-03-04 08:09:10' })).toMatchObject({
    姓名: '-', 性别: '女', 年龄: '-', 入职时间: '2021-03-04 08:09', 所在部门: '--', 职位名称: '-',
  })
  expect(staffFacts({}).性别).toBe('保密')
})
