/** Draws the sources in `assets` as the pictures that the app, the phone builds and the stand-in server use. */
import { mkdirSync, readdirSync, readFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { chromium } from '@playwright/test'
import { needChromium } from './chromium'

const style = readFileSync('assets/pictures/style.css', 'utf8')
const browser = await chromium.launch({ executablePath: needChromium() })
const page = await browser.newPage()

interface Format {
  width: number
  height?: number
  /** Classes of the style sheet. */
  look?: string
}

async function draw(source: string, target: string, { width, height = width, look = '' }: Format) {
  await page.setViewportSize({ width, height })
  await page.setContent(`<style>${style}</style><body class="${look}">${readFileSync(`assets/${source}.svg`, 'utf8')}`)
  mkdirSync(dirname(target), { recursive: true })
  await page.screenshot({ path: target, ...(target.endsWith('.jpg') ? { type: 'jpeg', quality: 85 } : { omitBackground: true }) })
}

const namesIn = (folder: string) => readdirSync(`assets/pictures/${folder}`).map(file => file.replace('.svg', ''))

const tile = { width: 144, look: 'glyph tile' }
const sign = { width: 56, look: 'glyph sign' }
const slide = { width: 1125, height: 450 }

for (const code of namesIn('menu')) await draw(`pictures/menu/${code}`, `public/static/img/icon/${code}.png`, tile)
for (const name of namesIn('marquee')) await draw(`pictures/marquee/${name}`, `public/static/img/icon/${name}@2x.png`, sign)
for (const name of namesIn('approval')) await draw(`pictures/approval/${name}`, `public/static/img/OAimg/${name}.png`, tile)

/** What the menu offers too looks the same in the approval settings. */
const fromMenu = {
  fysqing: 'feiyongshenqing',
  ggspi: 'gonggaotongzhi',
  jban: 'jiaban',
  qjia: 'qingjia',
  rzhi: 'gongzuorizhi',
  ygdka: 'buka',
}
for (const [name, code] of Object.entries(fromMenu)) await draw(`pictures/menu/${code}`, `public/static/img/OAimg/${name}.png`, tile)

for (const name of namesIn('adverts')) await draw(`pictures/adverts/${name}`, `server/files/adverts/${name}.jpg`, slide)
await draw('pictures/super-manager', 'public/static/img/super-manager.jpg', slide)
await draw('pictures/poster', 'public/static/img/share/poster.jpg', { width: 1125, height: 1350 })
await draw('pictures/default-avtor', 'public/static/img/default-avtor.png', { width: 240 })

await draw('icon', 'assets/icon.png', { width: 1024 })
await draw('icon', 'assets/splash.png', { width: 2732, look: 'splash' })
await draw('icon', 'public/icon-512.png', { width: 512 })
await draw('icon', 'public/static/img/share/72x72.png', { width: 72 })

await browser.close()
