/** Tells the types which of the app's own controls templates know by name; those of the control kit say so themselves. */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { basename } from 'node:path'

const FILE = 'src/components.d.ts'

const lines = readdirSync('src/components', { recursive: true, encoding: 'utf8' })
  .filter(path => path.endsWith('.vue'))
  .map(path => path.replaceAll('\\', '/'))
  .map(path => ({ path, name: basename(path, '.vue').replace(/^./, first => first.toUpperCase()) }))
  .sort((a, b) => (a.name < b.name ? -1 : 1))
  .map(({ path, name }) => `    ${name}: typeof import('./components/${path}')['default']\n`)

const text = `// Written by scripts/controls.ts.
export {}

declare module 'vue' {
  interface GlobalComponents {
${lines.join('')}  }
}
`
if (readFileSync(FILE, 'utf8') !== text) writeFileSync(FILE, text)
