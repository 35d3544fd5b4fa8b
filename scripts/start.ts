/** Starts the app together with the stand-in server behind it. */
import { createServer as createSecureServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { getCertificate } from '@vitejs/plugin-basic-ssl'
import { createServer } from 'vite'
import { accounts } from '../server/accounts'

const vite = await createServer()
await vite.listen()
const { local = [], network = [] } = vite.resolvedUrls ?? {}

/** Browsers let a page at a network address use camera and location over HTTPS only. */
async function serveSecurely() {
  const certificate = await getCertificate('node_modules/.vite/certificate', 'Tandrel')
  const server = createSecureServer({ key: certificate, cert: certificate }, vite.middlewares)
  server.on('upgrade', (...connection) => vite.httpServer?.emit('upgrade', ...connection))
  server.once('error', () => server.listen(0))
  await new Promise(resolve => server.once('listening', resolve).listen(5443))
  return (server.address() as AddressInfo).port
}

const phone = network[0]
  ? `https://${new URL(network[0]).hostname}:${await serveSecurely()}/
                                      (it will warn of a certificate made here: continue all the same)`
  : 'not yet: this computer is in no network'

const lines = Object.values(accounts).map(({ phone, password, name, shows }) =>
  `    ${phone}   ${password}   ${name.padEnd(3, '\u3000')}   ${shows}`)

console.log(`
  Tandrel is running

    on this computer                  ${local[0]}
    on a phone in the same network    ${phone}
    codes to try its scanner with     ${local[0]}codes

  Log in with one of these phone numbers and passwords:

${lines.join('\n')}

  Ctrl+C stops it.
`)
