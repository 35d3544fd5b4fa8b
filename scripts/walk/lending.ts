import { availableParallelism } from 'node:os'
import type { Browser } from '@playwright/test'
import type { App } from './app'
import { Phone, type User } from './phone'

export type Lend = Awaited<ReturnType<typeof phoneLending>>

/** Lends phones, as many at a time as the computer can serve. */
export async function phoneLending(browser: Browser, app: App) {
  const free = Array.from({ length: Math.max(2, Math.floor(availableParallelism() / 2)) }, () => new Phone(app))
  await Promise.all(free.map(phone => phone.switchOn(browser)))
  const waiting: ((phone: Phone) => void)[] = []

  return async function lend<T>(user: User, work: (phone: Phone) => Promise<T>) {
    const phone = free.pop() ?? await new Promise<Phone>(resolve => waiting.push(resolve))
    phone.user = user
    try {
      return await work(phone)
    } finally {
      const next = waiting.shift()
      if (next) next(phone)
      else free.push(phone)
    }
  }
}
