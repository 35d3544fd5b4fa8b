/** Brings the installed packages in line with the lock file. Runs before anything is installed: plain Node only. */
import { execSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'

const packagesIn = file => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).packages : {})

const installed = packagesIn('node_modules/.package-lock.json')
const isComplete = Object.entries(packagesIn('package-lock.json'))
  .every(([path, { version, optional }]) => !path || optional || (installed[path]?.version === version && existsSync(path)))

if (!isComplete) {
  console.log('Installing packages, this takes up to a minute …')
  try {
    execSync('npm install --no-save --no-audit --no-fund --loglevel=error', { stdio: ['ignore', 'ignore', 'inherit'] })
  } catch {
    console.error('\nThe packages could not be installed; npm says why above.')
    process.exit(1)
  }
}
