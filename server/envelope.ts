import { FileReply, Reply, type Operation } from './feature'
import { sessionOf } from './features/account/login'
import { currentPerson } from './features/account/people'
import { entryOf } from './features/siteEntry/siteEntry'
import { Params, type Fields } from './params'
import { Refusal, SUCCESS } from './refusal'
import { readings, signature } from './signing'
import { one, type State } from './state'

/** A request as it reached the server. */
export interface Received {
  method: string
  /** `user/getinfo`: without the leading `/api/`. */
  path: string
  params: Fields
  headers: Record<string, string>
  signed: 'rightly' | 'wrongly' | 'not'
}

export async function read(request: Request): Promise<Received> {
  const { pathname, searchParams } = new URL(request.url)
  const query: Fields = Object.fromEntries(searchParams)
  const isTyped = request.method !== 'GET' && isJson(request)
  const fields = request.method === 'GET' ? query : await readBody(request)
  const checked = (isTyped ? [fields] : readings(fields)).find(reading => signature(reading) === reading.sign)
  return {
    method: request.method,
    path: decodeURI(pathname).replace(/^\/(api\/)?/, ''),
    params: { ...query, ...fields, ...checked },
    headers: Object.fromEntries(request.headers),
    signed: checked ? 'rightly' : fields.sign ? 'wrongly' : 'not',
  }
}

const contentType = (request: Request) => request.headers.get('content-type') ?? ''
const isJson = (request: Request) => contentType(request).startsWith('application/json')

async function readBody(request: Request): Promise<Fields> {
  if (isJson(request)) return (await request.json().catch(() => null)) ?? {}
  return contentType(request).startsWith('multipart/form-data') ? Object.fromEntries(await request.formData()) : {}
}

/** Checks a request as the company's server does, runs its operation and wraps the outcome. */
export async function answer(operation: Operation, received: Received, state: State, origin: string) {
  try {
    const result = await run(operation, received, state, origin)
    if (result instanceof FileReply) return result
    const { data, more } = result instanceof Reply ? result : new Reply(result)
    return { status: SUCCESS, message: '操作成功', data: data ?? null, ...more }
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return { status: error.status, message: error.message, data: error.data }
  }
}

function run(operation: Operation, { params: fields, signed }: Received, state: State, origin: string) {
  if (signed === 'wrongly' || (signed === 'not' && operation.needsSignature)) throw new Refusal('签名错误')
  const params = new Params(fields)
  const call = { state, params, origin }
  if (!operation.forMembers) return operation.answer(call)

  const session = sessionOf(state, params.text('token', ''))
  const user = one(state.users, session.userId)
  const current = currentPerson(state, user, session.personId)
  if (current && !operation.admitsNewcomers && entryOf(state, current)?.pending) throw new Refusal('您的入职手续尚未办完，暂时不能使用')
  return operation.answer({
    ...call,
    user,
    session,
    current,
    get person() {
      if (!current) throw new Refusal('您当前还没有公司')
      return current
    },
  })
}
