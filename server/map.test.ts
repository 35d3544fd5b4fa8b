// @vitest-environment node
import { expect, test } from 'vitest'
import { createStandIn } from './app'
import { toGps } from './map'

const standIn = createStandIn()

async function ask(path: string, params: Record<string, string>) {
  const query = new URLSearchParams({ key: '0123456789abcdef0123456789abcdef', ...params })
  return (await standIn.fetch(new Request(`http://localhost/map-service/v3/${path}?${query}`))).json()
}

test('brings a phone on the site to its point of the map, with the address there', async () => {
  const { position } = standIn.state.projects[0]!
  const gps = toGps(position)
  const asked = { locations: `${gps.longitude},${gps.latitude}`, coordsys: 'gps' }
  const { status, locations } = await ask('assistant/coordinate/convert', asked)
  expect([status, locations]).toEqual(['1', `${position.longitude.toFixed(6)},${position.latitude.toFixed(6)}`])

  const { regeocode } = await ask('geocode/regeo', { location: locations, extensions: 'all' })
  expect(regeocode).toMatchObject({
    addressComponent: { province: '上海市', city: [], streetNumber: { street: '环城路', number: '2390号' } },
    pois: [{ name: '云栖苑A&B地块住宅' }],
  })
  expect(await ask('assistant/coordinate/convert', { ...asked, key: 'wrong' })).toMatchObject({ status: '0', info: 'INVALID_USER_KEY' })
})
