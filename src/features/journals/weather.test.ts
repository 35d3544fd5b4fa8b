import { expect, test, vi } from 'vitest'
import { m } from '@/common/m'
import { coordinate, watermarkOf, weatherAt } from './weather'

vi.mock('@/config', () => ({ BASE_URL: 'https://server' }))

const weather = {
  day_weather: '晴', day_wind: '', day_min: 20, day_max: '10', night_weather: '', night_wind: '', night_min: '5', night_max: '11',
}

test.each([
  ['10:00:00', '晴 15℃'], ['14:00:00', '晴 20℃'], ['16:00:00', '晴 15℃'], ['17:59:59', '晴 10℃'],
  ['18:00:00', '11℃'], ['00:00:00', '8℃'], ['03:00:00', '7℃'], ['05:59:59', '5℃'],
])('at %s a photo says %s', (time, text) => {
  expect(weatherAt(weather, m(`2026-12-16 ${time}`))).toBe(text)
})

test('one temperature alone counts at any hour', () => {
  expect(weatherAt({ ...weather, day_min: '低', day_max: '12' }, m('2026-12-16 07:00'))).toBe('晴 12℃')
  expect(weatherAt({ ...weather, day_min: ' ', day_max: '' }, m('2026-12-16 07:00'))).toBe('晴')
})

test('a photo names place and units as far as they are known', () => {
  expect([coordinate('-0.5', 'EW'), coordinate(39.9, 'NS'), coordinate('', 'NS')]).toEqual(['0.500000°W', '39.900000°N', '未获取'])
  const units = {
    firm_a: { name: '云栖置业', type_name: '建设单位' }, firm_b: { name: '澄垣', type_name: '施工单位', logo: '/logo.png' },
    firm_build: { name: '筑衡', type_name: '总包单位' }, firm_supervision: null,
  }
  const nothing = { area: '', about: ' ', team: '', weather: '', time: '今天', address: '' }
  expect(watermarkOf({ project: { name: '云栖苑', units }, ...nothing })).toMatchObject({
    title: '云栖苑',
    logo: 'https://server/logo.png',
    lines: ['拍摄时间：今天', '地点：未获取', '经度：未获取', '纬度：未获取'],
    footer: ['建设单位：云栖置业'],
  })
})
