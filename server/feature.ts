import type { Session } from './features/account/login'
import type { Person, User } from './features/account/people'
import type { Params } from './params'
import type { State, TableName } from './state'
import type { Story } from './story'

/** One subject of the server: what it keeps, what has happened so far, and what it answers. */
export interface Feature {
  /** The tables that it declares in `State`. */
  tables?: TableName[]
  /** Fills them, so that every page has something to show. */
  seed?: (state: State, story: Story) => void
  operations?: Operation[]
  /** Whoever waits to be taken on may use them: they are about the caller alone. */
  admitsNewcomers?: boolean
}

/** What an operation is given of a request. */
export interface Call {
  state: State
  params: Params
  /** The address under which the caller reached the server, for absolute addresses in answers. */
  origin: string
}

export interface MemberCall extends Call {
  user: User
  session: Session
  /** The place in which the user works now; nothing for people without a company. */
  current?: Person
  /** The place in which the user works now. Whoever asks for it refuses people without a company. */
  person: Person
}

export type Operation = {
  method: 'GET' | 'POST'
  path: string
  /** A signature that comes along is checked in any case. */
  needsSignature: boolean
  /** As its feature says. */
  admitsNewcomers?: boolean
} & (
  | { forMembers: true; answer: (call: MemberCall) => unknown }
  | { forMembers: false; answer: (call: Call) => unknown }
)

type Answer<C extends Call> = (call: C) => unknown

const forMembers = (method: Operation['method']) => (path: string, answer: Answer<MemberCall>): Operation =>
  ({ method, path, answer, forMembers: true, needsSignature: true })

const forEverybody = (method: Operation['method']) =>
  (path: string, answer: Answer<Call>, { needsSignature = true } = {}): Operation =>
    ({ method, path, answer, forMembers: false, needsSignature })

/** For people who are logged in. What `answer` returns becomes the `data`; to refuse, it throws a `Refusal`. */
export const get = forMembers('GET')
export const post = forMembers('POST')

/** Open to people without a login. */
export const publicGet = forEverybody('GET')
export const publicPost = forEverybody('POST')

/** An answer that says more than its `data`. */
export class Reply {
  constructor(readonly data: unknown, readonly more: { message?: string; count?: number } = {}) {}
}

/** An answer that is a file. */
export class FileReply {
  constructor(readonly bytes: Uint8Array<ArrayBuffer>, readonly name: string, readonly type: string) {}
}

/** For members too, but without a signature: the address alone must do for a download. */
export const download = (path: string, answer: Answer<MemberCall>): Operation =>
  ({ method: 'GET', path, answer, forMembers: true, needsSignature: false })

/** The page of a list that `pagenum` and `pagesize` ask for, with the `count` of all its rows. Some begin with page 0. */
export function paged<Row>(rows: Row[], params: Params, firstPage = 1) {
  const size = params.number('pagesize', 15)
  const start = (params.number('pagenum', firstPage) - firstPage) * size
  return new Reply(rows.slice(start, start + size), { count: rows.length })
}
