/** Builds the app for a phone and opens its project in the phone maker's tool: `npm run android`, `npm run ios`. */
import { execSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { loadEnv } from 'vite'
import packageInfo from '../package.json' with { type: 'json' }

const platform = process.argv[2] === 'ios' ? 'ios' : 'android'

const run = (command: string, env = {}) => execSync(command, { stdio: 'inherit', env: { ...process.env, ...env } })

// Capacitor's command line runs on Node 24 and newer only.
const node = Number(process.versions.node.split('.')[0]) >= 24 ? 'node' : 'npx --yes node@24'
const cap = (words: string) => run(`${node} node_modules/@capacitor/cli/bin/capacitor ${words}`)

if (!loadEnv('production', '.').VITE_BASE_URL) {
  console.log('No server is set, so the app will start but reach nobody: write VITE_BASE_URL=https://… into the file .env\n')
}

run('vite build --logLevel warn')
if (!existsSync(platform)) cap(`add ${platform}`)
run(`trapeze run native/settings.yaml -y --quiet --${platform}`, {
  VERSION_NAME: packageInfo.version,
  VERSION_CODE: packageInfo.version.replaceAll('.', ''),
})
cap(`sync ${platform}`)

console.log(`\nThe project stands in the folder ${platform}/. Opening it …`)
if (platform === 'ios' && process.platform !== 'darwin') console.log('Building for iPhones needs a Mac with Xcode.')
else cap(`open ${platform}`)
