import { expect, it } from 'vitest'
import { feedback } from './feedback'
import { keepPagesDuring, openAddress, pageStack, startPageStack } from './pages'

const start = () => startPageStack({
  defaults: { title: '', barColor: '', textColor: '' },
  load: async () => ({ settings: {} }),
  entry: 'pages/home',
  leaveApp() {},
})
const open = () => pageStack.value.map(({ route, params }) => [route, params])

it('opens the same pages again when the camera has cost the app its life', async () => {
  await start()
  await openAddress('/pages/form', { floor: '3#' })
  await keepPagesDuring(Promise.resolve())
  await start()
  expect(feedback.modals.value).toEqual([])

  await openAddress('/pages/form', { floor: '3#' })
  void keepPagesDuring(new Promise(() => {}))
  const left = open()
  window.location.hash = ''
  await start()
  expect(open()).toEqual(left)
  expect(feedback.modals.value).toHaveLength(1)
})
