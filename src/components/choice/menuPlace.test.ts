import { expect, it } from 'vitest'
import { menuPlace } from './menuPlace'

const area = { left: 100, top: 0, right: 475, bottom: 800 }

it.each([
  { at: 'the left', trigger: { left: 110, top: 20, right: 150, bottom: 60 }, place: { left: '10px', top: '60px' } },
  { at: 'the right edge', trigger: { left: 430, top: 20, right: 470, bottom: 60 }, place: { right: '5px', top: '60px' } },
  { at: 'the bottom', trigger: { left: 110, top: 750, right: 150, bottom: 790 }, place: { left: '10px', bottom: '50px' } },
])('a menu at $at unfolds to where there is room', ({ trigger, place }) => {
  expect(menuPlace(trigger, { width: 120, height: 140 }, area)).toEqual(place)
})
