import { expect, it, vi } from 'vitest'
import { endPush, pushClientId } from './push'

const service = vi.hoisted(() => ({
  /** What the service gives out next; nothing while it can't be reached. */
  address: '' as string,
  listeners: {} as Record<string, (event: { value: string }) => void>,
}))
vi.mock('./device', () => ({ onPhone: () => true, platform: () => 'android' }))
vi.mock('@capacitor/push-notifications', () => ({
  PushNotifications: {
    requestPermissions: async () => ({ receive: 'granted' }),
    addListener: async (name: string, heard: () => void) => { service.listeners[name] = heard },
    register: async () => service.listeners[service.address ? 'registration' : 'registrationError']!({ value: service.address }),
    unregister: async () => { setTimeout(() => { service.address = 'second' }, 1000) },
  },
}))

it('asks again for an address that did not come, and after signing out for another one', async () => {
  vi.stubEnv('VITE_PUSH', 'on')
  vi.useFakeTimers()
  expect(await pushClientId()).toBe('')
  service.address = 'first'
  expect(await pushClientId()).toBe('first')

  await endPush()
  const next = pushClientId()
  await vi.runAllTimersAsync()
  expect(await next).toBe('second')
  vi.useRealTimers()
})
