import { expect, it, vi } from 'vitest'
import { getPosition } from './location'

const coords = { latitude: 30.1, longitude: 114.2, accuracy: 800 }

function phoneAnswers(code: number) {
  const getCurrentPosition = vi.fn((found: PositionCallback, failed: PositionErrorCallback, { enableHighAccuracy }: PositionOptions) =>
    enableHighAccuracy ? failed({ code, message: '无法定位' } as GeolocationPositionError) : found({ coords } as GeolocationPosition))
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition } })
  return getCurrentPosition
}

it('takes a rough position when the accurate one is late', async () => {
  const asked = phoneAnswers(3)
  expect(await getPosition()).toMatchObject(coords)
  // Without a limit a browser may look for ever.
  expect(asked.mock.lastCall![2].timeout).toBeGreaterThan(0)
})

it('asks no second time for what the user refused', async () => {
  const asked = phoneAnswers(1)
  await expect(getPosition()).rejects.toMatchObject({ errMsg: 'getLocation:fail 无法定位' })
  expect(asked).toHaveBeenCalledOnce()
})
