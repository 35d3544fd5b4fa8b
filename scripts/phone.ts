/** Builds the app for a phone and opens its project in the phone maker's tool: `npm run android`, `npm run ios`. */
import { execSync } from 'node:child_process'
import { copyFileSync, existsSync } from 'node:fs'
import { loadEnv } from 'vite'
import packageInfo from '../package.json' with { type: 'json' }

const platform = process.argv[2] === 'ios' ? 'ios' : 'android'

const run = (command: string, env = {}) =>
  execSync(command, { stdio: ['inherit', 'ignore', 'inherit'], env: { ...process.env, ...env } })

// Capacitor's command line runs on Node 24 and newer only.
const node = Number(process.versions.node.split('.')[0]) >= 24 ? 'node' : 'npx --yes node@24'
const capacitor = `${node} node_modules/@capacitor/cli/bin/capacitor`

if (!loadEnv('production', '.').VITE_BASE_URL) {
  console.log('! No server is set: the app will start but reach nobody. Write VITE_BASE_URL=https://… into the file .env')
}

console.log('Building the app …')
run('vite build --logLevel warn')

if (!existsSync(platform)) {
  console.log(`Generating the project in ${platform}/ …`)
  run(`${capacitor} add ${platform}`)
  // The launch screen stays the same when the phone is dark.
  run(`npx --yes @capacitor/assets@4 generate --${platform} --splashBackgroundColorDark "#55bac6"`)
}

console.log('Bringing the project up to date …')
run(`trapeze run native/settings.yaml -y --quiet --${platform}`, {
  VERSION_NAME: packageInfo.version,
  VERSION_CODE: String(packageInfo.versionCode),
})
if (platform === 'android' && existsSync('native/google-services.json')) {
  copyFileSync('native/google-services.json', 'android/app/google-services.json')
}
run(`${capacitor} sync ${platform}`)

console.log('Opening it …')
if (platform === 'android' || process.platform === 'darwin') execSync(`${capacitor} open ${platform}`, { stdio: 'inherit' })
else console.log('That needs a Mac with Xcode; the project itself is ready.')
