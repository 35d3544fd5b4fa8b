type Usual = () => Promise<Response>

const change = (edit: (body: Record<string, unknown>) => unknown) => async (usual: Usual) => {
  const answer = await usual()
  const body = await answer.clone().json().catch(() => undefined)
  return body ? Response.json(edit(body)) : answer
}

/** A text that a person wrote is known by its letters. */
const write = (text: string) => change(body => JSON.parse(JSON.stringify(body), (_, value) =>
  (typeof value === 'string' && /[^\x20-\x7e]/.test(value) ? text : value)))

/** What the app gets in place of the server's usual answer, if anything. */
export const faults = {
  'http 500': () => new Response('<h1>Internal Server Error</h1>', { status: 500 }),
  'offline': () => undefined,
  'silent': () => undefined,
  /** The server has done its work, and nobody hears of it. */
  'lost': async usual => { await usual() },
  'empty': () => new Response(''),
  'html': () => new Response('<!doctype html><title>Welcome</title>'),
  'oops': () => Response.json('oops'),
  /** A gateway's own words, as good as a success for whoever looks at the HTTP status alone. */
  'no status': () => Response.json({ code: 429, msg: '请求过于频繁' }),
  'no data': () => Response.json({ status: 1000 }),
  'null': () => Response.json({ status: 1000, data: null }),
  'no rows': change(body => (Array.isArray(body.data) ? { ...body, data: [], count: 0 } : body)),
  'list': change(body => ({ ...body, data: Array.isArray(body.data) ? {} : [] })),
  'markup': write('<img src=x onerror="hacked=1">a&b=c%😀'),
  'long': write('W'.repeat(500)),
} satisfies Record<string, (usual: Usual) => Response | Promise<Response | void> | undefined>

export type Fault = keyof typeof faults

/** These leave a page without anything to show. */
export const unusable: string[] = [
  'http 500', 'offline', 'silent', 'empty', 'html', 'oops', 'no status', 'no data', 'null',
] satisfies Fault[]

/** The server writes an empty list like this too. */
export const emptyLists: string[] = ['no data', 'null'] satisfies Fault[]
