/**
 * Runs everything that must hold. With words, it runs only the journeys whose file or title has one of them; what follows
 * goes to the test runner: `npm test -- leave 'a claim' --workers 2`.
 */
import { spawn } from 'node:child_process'
import { stripVTControlCharacters } from 'node:util'
import { APP_FAULTS } from '../tests/appFaults'
import { needChromium } from './chromium'
import './controls'

interface Step {
  name: string
  command: string
  env?: Record<string, string>
}

const given = process.argv.slice(2)
const firstOption = given.findIndex(word => word.startsWith('-'))
const words = firstOption < 0 ? given : given.slice(0, firstOption)
const quoted = (text: string) => `'${text.replaceAll('\'', '\'\\\'\'')}'`
const wanted = [...(words.length ? ['--grep', quoted(words.join('|'))] : []), ...given.slice(words.length)]
const build: Step = { name: 'build', command: 'vite build --logLevel warn', env: { VITE_TEST_ANSWERS: 'on' } }
const journeys: Step = { name: 'journeys', command: ['playwright test --reporter dot', ...wanted].join(' ') }
/** A busy computer may let a toast pass unseen. What fails alone, too, is a fault. */
const onceMore: Step = {
  name: 'once more',
  // In a folder of its own, or it would delete what the first run tells about the failure.
  command: 'playwright test --reporter dot --workers 1 --last-failed --last-failed-file test-results/.last-run.json'
    + ' --output test-results/again',
}
const checks: Step[] = [
  { name: 'types', command: 'vue-tsc --noEmit' },
  { name: 'lint', command: 'eslint . --max-warnings 0' },
  { name: 'unit tests', command: 'vitest run --reporter dot' },
]

const tests = { passed: 0, failed: 0 }

function run({ name, command, env }: Step) {
  const started = Date.now()
  const child = spawn(command, { shell: true, stdio: ['ignore', 'pipe', 'pipe'], env: { ...process.env, ...env } })
  let output = ''
  for (const stream of [child.stdout, child.stderr]) stream.setEncoding('utf8').on('data', text => { output += text })

  return new Promise<{ isOk: boolean; output: string }>(resolve => child.on('close', code => {
    const { passed, failed } = countTests(output)
    tests.passed += passed
    tests.failed += failed
    const seconds = `${((Date.now() - started) / 1000).toFixed(1)} s`
    console.log(`${code === 0 ? '✓' : '✗'} ${name.padEnd(12)}${seconds.padStart(8)}${passed ? `   ${passed} passed` : ''}`)
    if (code !== 0) console.log(`\n${output.trim()}\n`)
    resolve({ isOk: code === 0, output })
  }))
}

/** Both test runners close with lines such as "Tests  2 failed | 40 passed (42)" or "2 failed" and "40 passed (3.1s)". */
function countTests(output: string) {
  const plain = stripVTControlCharacters(output)
  const summary = plain.match(/^\s*Tests .*$/m)?.[0] ?? plain.slice(-2000)
  const count = (word: string) => Number(summary.match(new RegExp(`(\\d+) ${word}\\b`))?.[1] ?? 0)
  return { passed: count('passed'), failed: count('failed') }
}

async function runJourneys() {
  const before = tests.failed
  const { isOk, output } = await run(journeys)
  if (isOk) return true
  const failed = tests.failed - before
  // Many at once are no accident, none means that the runner itself gave up, and no computer makes faults in the app's code.
  if (!failed || failed > 5 || output.includes(APP_FAULTS)) return false
  tests.failed = before
  const again = await run(onceMore)
  if (again.isOk) console.log('  What failed above has passed alone. See there whether a slow computer is all that was wrong.')
  return again.isOk
}

process.env.CHROMIUM_PATH = needChromium()

const first = await Promise.all((given.length ? [build] : [...checks, build]).map(run))
const ok = first.at(-1)!.isOk && await runJourneys() && first.every(({ isOk }) => isOk)

console.log(`\n${tests.passed} passed, ${tests.failed} failed`)
process.exitCode = ok ? 0 : 1
