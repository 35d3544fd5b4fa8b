import type { Context, MiddlewareHandler } from 'hono'
import type { HttpBindings } from '@hono/node-server'
import type { ContentfulStatusCode } from 'hono/utils/http-status'
import { read, type Received } from './envelope'
import { REFUSED } from './refusal'

export interface Env {
  Bindings: Partial<HttpBindings>
  Variables: { received: Received }
}

/** What goes wrong with a request, in this order. */
interface Trouble {
  /** So many milliseconds, or until a promise settles, pass before anything else happens. */
  delay?: number | Promise<unknown>
  /**
   * The connection breaks off before the operation runs; or after it has, so that only the answer gets lost. With a `body`
   * a gateway that gave up waiting answers in its place.
   */
  isLost?: boolean | 'answer'
  /** Takes the place of the operation's answer: a text is sent as it is, anything else as JSON. */
  body?: unknown
  httpStatus?: ContentfulStatusCode
}

/** What tests see of the requests, and the troubles that they arrange. */
export function createControls() {
  let requests: Received[] = []
  let troubles: { path: string; trouble: Trouble; times: number }[] = []

  const watch: MiddlewareHandler<Env> = async (c, next) => {
    const received = await read(c.req.raw)
    requests = [...requests, received].slice(-1000)
    c.set('received', received)

    const planned = troubles.find(({ path, times }) => path === received.path && times > 0)
    if (!planned) return next()
    planned.times--
    return meet(planned.trouble, c, next)
  }

  return {
    watch,
    sent: (path?: string) => requests.filter(request => !path || request.path === path),
    /** Gives the next requests to a path a trouble; a text refuses them with that message. */
    fail(path: string, how: string | Trouble, times = 1) {
      const trouble = typeof how === 'string' ? { body: { status: REFUSED, message: how } } : how
      troubles = [{ path, trouble, times }, ...troubles.filter(other => other.path !== path)]
    },
    reset() {
      requests = []
      troubles = []
    },
  }
}

/** What the app asks at the same moment is answered before the connection breaks, even on a busy computer. */
const HEAD_START_MS = 100

async function meet(
  { isLost, delay = isLost === 'answer' ? HEAD_START_MS : 0, body, httpStatus }: Trouble, c: Context<Env>, next: () => Promise<void>,
) {
  await (typeof delay === 'number' ? new Promise(resolve => setTimeout(resolve, delay)) : delay)
  const socket = c.env?.incoming?.socket
  if (isLost === 'answer') await next()
  if (isLost === 'answer' && body === undefined) {
    // It begins at least: a browser sends again by itself what gets no answer at all.
    c.res = new Response(new ReadableStream({
      start: answer => answer.enqueue(new Uint8Array(1)),
      pull: answer => { setTimeout(() => (socket ? socket.destroy() : answer.error(new ConnectionLost())), 50) },
    }))
    return
  }
  if (isLost === true) {
    socket?.destroy()
    throw new ConnectionLost()
  }
  if (body === undefined) await next()
  else c.res = typeof body === 'string' ? c.body(body) : c.json(body)
  if (httpStatus) c.res = new Response(c.res.body, { status: httpStatus, headers: c.res.headers })
}

export class ConnectionLost extends Error {}
