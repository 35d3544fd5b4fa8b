/** Builds the app for a phone and opens its project in the phone maker's tool: `npm run android`, `npm run ios`. */
import { execSync } from 'node:child_process'
import { copyFileSync, existsSync, readFileSync, writeFileSync } from 'node:fs'
import { loadEnv } from 'vite'
import packageInfo from '../package.json' with { type: 'json' }

const platform = process.argv[2] === 'ios' ? 'ios' : 'android'
const settings = loadEnv('production', '.')

const env = {
  ...process.env,
  ...settings,
  VERSION_NAME: packageInfo.version,
  VERSION_CODE: String(packageInfo.versionCode),
  CHAT_APP_HOST: settings.VITE_CHAT_APP_LINK && new URL(settings.VITE_CHAT_APP_LINK).host,
  // Unlike the app's own packages, those that are fetched for one command have to set themselves up.
  npm_config_ignore_scripts: 'false',
}

const run = (command: string) => execSync(command, { stdio: ['inherit', 'ignore', 'inherit'], env })

function rewrite(file: string, change: (text: string) => string) {
  writeFileSync(file, change(readFileSync(file, 'utf8')))
}

// Capacitor's command line runs on Node 24 and newer only.
const node = Number(process.versions.node.split('.')[0]) >= 24 ? 'node' : 'npx --yes node@24'
const capacitor = `${node} node_modules/@capacitor/cli/bin/capacitor`

if (!settings.VITE_BASE_URL) {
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
const apply = (file: string) => run(`trapeze run native/${file} -y --quiet --${platform}`)
apply('settings.yaml')
if (settings.VITE_CHAT_APP_ID) apply('chatApp.yaml')
if (platform === 'android' && existsSync('native/google-services.json')) {
  copyFileSync('native/google-services.json', 'android/app/google-services.json')
}
// The plugin names a package store that has closed, and today's Gradle stops at the name.
if (platform === 'android') rewrite('node_modules/@capgo/capacitor-wechat/android/build.gradle', text => text.replace('jcenter()', ''))
if (platform === 'ios') rewrite('ios/App/App.xcodeproj/project.pbxproj', listResources)
run(`${capacitor} sync ${platform}`)

console.log('Opening it …')
if (platform === 'android' || process.platform === 'darwin') run(`${capacitor} open ${platform}`)
else console.log('That needs a Mac with Xcode; the project itself is ready.')

/** The store reads the manifest, and a plugin its words, only from the app's resources. There they stand wherever their like does. */
function listResources(project: string) {
  const newId = (id: string) => `F${id.slice(1)}`
  const list = (project: string, name: string, like: string) => (project.includes(name) ? project : project.replace(
    new RegExp(`^.*\\b${like}\\b.*\\n`, 'gm'),
    line => line + line.replaceAll(like, name).replace(/\b[\dA-F]{24}\b/g, newId),
  ))
  return list(list(project, 'PrivacyInfo.xcprivacy', 'config.xml'), 'zh-Hans.lproj', 'public')
}
