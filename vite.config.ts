import { existsSync, readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import packageInfo from './package.json' with { type: 'json' }
import { agreementPages } from './scripts/agreementPages.ts'
import './scripts/controls.ts'
import { iconFont } from './scripts/iconFont.ts'
import { standIn } from './scripts/standIn.ts'
import { wordPreview } from './scripts/wordPreview.ts'

const controls = 'node_modules/vant/es'
const controlStyles = readdirSync(controls)
  .filter(name => existsSync(`${controls}/${name}/style/index.mjs`))
  .map(name => `vant/es/${name}/style/index`)

/** What the start asks of a phone. Each plugin is a few lines, and its part for browsers stays apart. */
const pluginsAtStart =
  /(capacitor-(app-shortcuts|badge)|@capacitor[\\/](app|device|preferences|\w+-notifications))[\\/]dist[\\/]esm[\\/]index\.js/

const pageCount = readdirSync('src/pages', { recursive: true, encoding: 'utf8' }).filter(name => name.endsWith('.vue')).length

export default defineConfig(({ command }) => ({
  // Settings of a `.env` file are for real builds; development and journeys talk to the stand-in server alone.
  envDir: command === 'serve' || process.env.VITE_TEST_ANSWERS === 'on' ? false : '.',
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  plugins: [
    vue(),
    components({ dirs: ['src/components'], dts: false, resolvers: [VantResolver()] }),
    standIn(),
    iconFont(),
    wordPreview(),
    agreementPages(),
  ],
  // Everything is written with `setup`, the control kit too.
  define: { __VUE_OPTIONS_API__: false },
  server: { host: true },
  // Prepared at start, or the page would reload whenever a control is used for the first time. No import leads to the
  // app's own controls, so they are looked through by themselves.
  optimizeDeps: { entries: ['index.html', 'src/**/*.vue'], include: ['vant/es', ...controlStyles] },
  build: {
    // "chrome >= 80" is written "chrome80" here.
    target: packageInfo.browserslist.map(browser => browser.replace(' >= ', '')),
    // A build that takes answers from tests must never lie where the phone builds look.
    outDir: process.env.VITE_TEST_ANSWERS === 'on' ? 'dist-test' : 'dist',
    rolldownOptions: {
      checks: { bundlerTimings: false },
      // On a slow phone each further file costs more than the code in it: one brings the login page, another what every
      // tenth page needs, a third the rest of home, a fourth what the start asks of a phone.
      output: {
        codeSplitting: {
          groups: [
            { name: 'app', test: /src[\\/]((polyfills|main)\.ts|pages[\\/]user[\\/]login[\\/]login\.vue)/, priority: 2 },
            { name: 'common', minShareCount: Math.ceil(pageCount / 10), priority: 1 },
            { name: 'home', test: /src[\\/]pages[\\/]user[\\/]index[\\/]index\.vue/ },
            { name: 'phone', test: pluginsAtStart },
          ],
        },
      },
    },
  },
  test: {
    environment: 'happy-dom',
    include: ['src/**/*.test.ts', 'server/**/*.test.ts'],
    // Only a fault ever needs so long, or a machine that has much else to do.
    testTimeout: 30_000,
    // Its modules import their style sheets.
    server: { deps: { inline: ['vant'] } },
  },
}))
