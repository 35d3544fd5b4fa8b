import { once } from 'node:events'
import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { cors } from 'hono/cors'
import { createCaller } from './caller'
import { codesPage } from './codesPage'
import { ConnectionLost, createControls, type Env } from './controls'
import { answer } from './envelope'
import { FileReply } from './feature'
import { createState, features } from './features'
import { endSessions, openSession } from './features/account/login'
import { userByPhone } from './features/account/people'
import { decideEntry } from './features/siteEntry/siteEntry'
import { inManners, usualManners, type Manner } from './manners'
import { mapService } from './map'
import { REFUSED } from './refusal'

const filesFolder = fileURLToPath(new URL('files', import.meta.url))

interface Options {
  /** The folder of a built app, served beside the operations. */
  dist?: string
  now?: () => Date
}

/** What has a hash in its name never changes, and pictures seldom do. */
const cachingOf = (path: string) => /[\\/]assets[\\/]/.test(path) ? 'public, max-age=31536000, immutable'
  : /[\\/]static[\\/]/.test(path) ? 'public, max-age=604800' : 'no-cache'

/** A stand-in for the company's server. Tests run it in their own process and steer it through what this returns. */
export function createStandIn({ dist, now = () => new Date() }: Options = {}) {
  let state = createState(now)
  let manners = usualManners
  const { watch, reset: resetControls, ...controls } = createControls()

  const app = new Hono<Env>()
  // The app of a phone build calls from an origin of its own.
  app.use(cors())
  app.use('/api/*', watch)
  app.use('/map-service/*', watch)

  for (const operation of features.flatMap(({ operations = [], admitsNewcomers }) =>
    operations.map(operation => ({ ...operation, admitsNewcomers })))) {
    app.on(operation.method, `/api/${operation.path}`, async c => {
      const received = c.get('received')
      const params = { ...received.params, ...c.req.param() }
      const reply = await answer(operation, { ...received, params }, state, new URL(c.req.url).origin)
      // Who calls from this process, such as a journey that acts as somebody else, isn't the app.
      if (!(reply instanceof FileReply)) return c.json(c.env?.incoming ? inManners(reply, manners) : reply)
      const disposition = `attachment; filename*=UTF-8''${encodeURIComponent(reply.name)}`
      return c.body(reply.bytes, 200, { 'content-type': reply.type, 'content-disposition': disposition })
    })
  }
  app.all('/api/*', c => {
    const { method, path } = c.get('received')
    console.error(`\n  !! No operation answers ${method} ${path}\n`)
    return c.json({ status: REFUSED, message: `接口不存在：${method} ${path}` }, 404)
  })

  app.route('/map-service', mapService(() => state.projects))
  app.get('/files/uploads/*', c => {
    const file = state.files.find(({ url }) => url === c.req.path)
    if (!file) return c.notFound()
    // An uploaded web page must not run as a part of the app.
    return c.body(file.bytes, 200, { 'content-type': file.type, 'content-security-policy': "script-src 'none'" })
  })
  app.use('/files/*', serveStatic({ root: filesFolder, rewriteRequestPath: path => path.replace('/files', '') }))
  app.get('/codes', c => c.html(codesPage()))
  app.get('/yindaoshouce.docx', serveStatic({ path: join(filesFolder, 'yindaoshouce.docx') }))
  if (dist) {
    app.use(serveStatic({ root: dist, onFound: (path, c) => c.header('cache-control', cachingOf(path)) }))
    app.get('*', serveStatic({ path: join(dist, 'index.html') }))
  }

  app.onError((error, c) => {
    if (error instanceof ConnectionLost) throw error
    console.error(error)
    return c.json({ status: REFUSED, message: '服务器错误' }, 500)
  })

  const userOf = (phone: string) => {
    const user = userByPhone(state, phone)
    if (!user) throw new Error(`Nobody has the phone number ${phone}`)
    return user
  }

  return {
    fetch: app.fetch,
    get state() {
      return state
    },
    ...controls,
    reset() {
      state = createState(now)
      manners = usualManners
      resetControls()
    },
    /** From now on the app is answered in these manners. */
    speak(...others: Manner[]) {
      manners = others
    },
    /** Calls operations in the name of an account, as if its owner used the app at the same time. */
    as: (phone: string) => createCaller(app.fetch, openSession(state, userOf(phone))),
    expireSession: (phone: string) => endSessions(state, userOf(phone)),
    /** The last code that a phone was sent and hasn't used. */
    smsCode: (phone: string) => state.smsCodes.filter(sms => sms.phone === phone).at(-1)?.code,
    /** Decides, as an administrator, about somebody who waits to be taken on. */
    decideEntry(phone: string, isApproved: boolean, reason = '') {
      const { personId } = userOf(phone)
      const entry = state.siteEntries.find(entry => entry.personId === personId && entry.pending)
      if (!entry) throw new Error(`${phone} waits for no decision`)
      decideEntry(state, entry, isApproved, reason)
    },
    async listen(port = 0) {
      const server = serve({ fetch: app.fetch, port }) as Server
      await once(server, 'listening')
      return {
        address: `http://localhost:${(server.address() as AddressInfo).port}`,
        async close() {
          server.close()
          server.closeAllConnections()
          await once(server, 'close')
        },
      }
    },
  }
}
