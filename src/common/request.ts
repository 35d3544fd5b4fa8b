import { BASE_URL } from '@/config'
import { device } from '@/kit/device'
import { showToast } from '@/kit/feedback'
import { sendRequest, TransportError, type HttpAnswer } from '@/kit/http'
import { restartAt, topRoute } from '@/kit/pages'
import { settleNothing } from './nothing'
import { HandleInterfaceParameters } from './signing'
import { endSessionOf, sessionToken } from './session'
import { withTimeout } from './timing'

export interface Answer<T> {
  status: number
  message: string
  data: T
  count?: number
}

export interface RequestOptions {
  /** Adds the session token; on unless switched off. */
  needToken?: boolean
  /** Resolves with whatever body came back. */
  passthrough?: boolean
  /** Rejects with the whole body instead of the message. */
  errData?: boolean
  /** A refusal comes inside an answer that looks like a success. */
  hidesRefusals?: boolean
  /** The status with which the server asks back: an answer like a success, its question in `message`. */
  asks?: number
  timeout?: number
  /** Nobody asked for it: a failure is told to the caller only. */
  isSilent?: boolean
}

export const NO_NETWORK = '请检查您的网络状况'

const LOGIN_PAGE = '/pages/user/login/login'
const PAGES_WITHOUT_SESSION = ['pages/user/login/login', 'pages/share/share']

const SUCCESS: unknown[] = [1000, 1]
const LOGIN_EXPIRED: unknown[] = [1002, 1003]
const GATEWAY_FAILURES = [502, 503, 504]

/** Direct uploads and downloads go there, too. */
export const operationUrl = (path: string) => `${BASE_URL}/api/${path}`

let isQuiet = false

/** What is asked at once keeps its failures to itself, like what nobody has asked for. */
export function quietly<T>(ask: () => T) {
  isQuiet = true
  try {
    return ask()
  } finally {
    isQuiet = false
  }
}

/** For what is good to know before something is sent, but mustn't keep it: nothing where it fails or doesn't come soon. */
export const glance = <T>(ask: () => Promise<T>, ms = 4000) => withTimeout(quietly(ask), ms, 'late answer').catch(() => undefined)

export async function request<T>(path: string, method: 'GET' | 'POST', data: object = {}, given: RequestOptions = {}) {
  const options = isQuiet ? { ...given, isSilent: true } : given
  const token = sessionToken()
  const params = HandleInterfaceParameters(options.needToken === false ? { ...data } : { ...data, token })
  const headers = {
    appVersion: device.resourceVersion ?? device.versionName,
    appVersionCode: String(device.versionCode),
  }

  const answer = await sendRequest({ url: operationUrl(path), method, data: params, headers, timeout: options.timeout })
    .catch((error: TransportError) => fail(NO_NETWORK, options, error, 1500))
  // What somebody asked who has signed out since is none of the next one's business.
  if (token && token !== sessionToken()) throw '登录已结束'
  settleNothing(answer.body)
  return judge<T>(answer, token, options)
}

function judge<T>({ status, body }: HttpAnswer, token: string, options: RequestOptions): Answer<T> | Promise<never> {
  const answer = body as Answer<T>
  const data = answer?.data as { status?: unknown } | undefined
  if (options.hidesRefusals && data?.status) return judge({ status, body: data }, token, options)
  if (options.passthrough) return answer
  if (hasExpired(answer)) return endSession(token)
  const isGood = SUCCESS.includes(answer?.status) || (options.asks !== undefined && answer?.status === options.asks)
  if (isGood && status === 200) return answer
  const message = isGood ? '数据请求失败，请重试' : answer?.message || '请求失败，请重试'
  // A gateway that answers in the server's place doesn't know what has become of the request either.
  if (isGood || answer?.status === undefined || GATEWAY_FAILURES.includes(status)) {
    return fail(message, options, new TransportError(`request:fail status ${status}`))
  }
  return fail(message, options, options.errData ? answer : message)
}

function fail(message: string, { isSilent }: RequestOptions, reason: unknown = message, duration = 2500): never {
  if (!isSilent) showToast(message, { duration })
  throw reason
}

/** An answer may say that the login has expired, however it was asked for. */
export const hasExpired = (answer?: { status?: unknown }) => LOGIN_EXPIRED.includes(answer?.status)

/** The call fails also where a restart closes its page: others may be waiting for the same answer. */
export function endSession(token: string): Promise<never> {
  const message = '登录过期，请重新登录'
  showToast(message, { mask: true })
  return new Promise((_, reject) => {
    setTimeout(() => {
      if (endSessionOf(token) && !PAGES_WITHOUT_SESSION.includes(topRoute())) void restartAt(LOGIN_PAGE)
      reject(message)
    }, 1000)
  })
}
