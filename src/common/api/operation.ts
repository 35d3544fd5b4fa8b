import type { Id } from '@/common/answers'
import { operationUrl, request, type Answer, type RequestOptions } from '@/common/request'

/** What an operation is, readable on the function that calls it. */
export interface Description {
  readonly method: 'GET' | 'POST' | 'upload'
  readonly path: string
  readonly options: RequestOptions
}

export type Operation = Description & (<T = unknown>(params?: object, options?: RequestOptions) => Promise<Answer<T>>)

/** Sends nothing: it gives the address of a direct upload or download. */
export type Address = Description & (() => string)

const described = <Call extends object>(call: Call, { method, path, options }: Description): Call & Description =>
  Object.assign(call, { method, path, options })

const sentBy = (method: 'GET' | 'POST') => (path: string, options: RequestOptions = {}): Operation =>
  described(
    <T>(params: object = {}, own?: RequestOptions) => request<T>(path, method, params, { ...options, ...own }),
    { method, path, options },
  )

export const get = sentBy('GET')
export const post = sentBy('POST')

export const url = (path: string): Address =>
  described(() => operationUrl(path), { method: 'upload', path, options: {} })

/** The id becomes the last segment of the path. */
export const postById = (path: string) => described(
  <T = unknown>(id: Id, params: object = {}) =>
    request<T>(`${path}/${encodeURIComponent(id)}`, 'POST', params),
  { method: 'POST', path, options: {} },
)

/** The same operation, called with other arguments. */
export const calledAs = <Call extends object>(operation: Description, call: Call) => described(call, operation)
