import { storage } from '@/kit/storage'

/** The whole answer of the login operation, kept as it came. */
export interface LoginAnswer {
  status: number
  message?: string
  data: SessionData
}

export interface SessionData {
  token?: string
  app_version?: number
  [field: string]: unknown
}

const KEY = 'userInfo'

export const storedLogin = () => storage.get<LoginAnswer>(KEY)
export const keepLogin = (answer: LoginAnswer) => storage.set(KEY, answer)
export const forgetLogin = () => storage.remove(KEY)

/** The session token, read at the moment of use, so that a new login applies everywhere at once. */
export const sessionToken = () => storedLogin()?.data?.token ?? ''

/** Ends the session of `token`; false when somebody has logged in again since. */
export function endSessionOf(token: string) {
  if (sessionToken() !== token) return false
  storage.remove('_token')
  forgetLogin()
  return true
}
