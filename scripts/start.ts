/** Starts the app together with the stand-in server behind it. */
import { createServer } from 'vite'
import { seedAccounts } from '../server/seed'

const vite = await createServer()
await vite.listen()

const { local = [], network = [] } = vite.resolvedUrls ?? {}
const accounts = seedAccounts().map(({ phone, password, name, shows }) =>
  `    ${phone}   ${password}   ${name.padEnd(3, '\u3000')}   ${shows}`)

console.log(`
  Tandrel is running

    on this computer                   ${local[0]}
    on a phone in the same network     ${network[0] ?? 'not reachable: this computer is in no network'}

  Log in with one of these phone numbers and passwords:

${accounts.join('\n')}

  Ctrl+C stops it.
`)
