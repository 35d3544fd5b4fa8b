import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { goBack, openAddress, pageStack, startPageStack } from './pages'
import { closePictures, showPictures } from './pictures'

const setStyle = vi.hoisted(() => vi.fn())
vi.mock('@capacitor/core', () => ({
  Capacitor: { isNativePlatform: () => true, getPlatform: () => 'ios' },
  SystemBars: { setStyle },
  SystemBarsStyle: { Light: 'dark text', Dark: 'light text' },
  SystemBarType: { StatusBar: 'clock' },
}))

it('writes the clock in the colour of the page on top, and over its pictures in white', async () => {
  await startPageStack({
    defaults: { title: '', barColor: '#55BAC6', textColor: '#ffffff' },
    load: async route => ({ settings: route === 'pages/list' ? { darkText: true } : {} }),
    entry: 'pages/home',
    leaveApp() {},
  })
  const steps = [
    () => openAddress('/pages/list'),
    () => showPictures(['a.jpg']),
    () => closePictures(),
    () => goBack(),
    () => { pageStack.value[0]!.bar.textColor = '#000000' },
  ]
  const styles = [setStyle.mock.lastCall![0].style]
  for (const step of steps) {
    await step()
    await nextTick()
    styles.push(setStyle.mock.lastCall![0].style)
  }
  expect(styles).toEqual(['light text', 'dark text', 'light text', 'dark text', 'light text', 'dark text'])
})
