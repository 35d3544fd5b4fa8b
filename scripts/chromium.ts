import { execSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from '@playwright/test'

/** The first is made for tests: without windows it needs half the time. */
const NAMES = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

/** The browser for tests and figures: the one set in CHROMIUM_PATH, one on the PATH, or Playwright's own. */
export function findChromium() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const places = [
    process.env.CHROMIUM_PATH ?? '',
    ...NAMES.flatMap(name => folders.map(folder => join(folder, name))),
    chromium.executablePath(),
  ]
  return places.find(place => place && existsSync(place))
}

export function needChromium() {
  const found = findChromium()
  if (found) return found

  console.log('Installing Chromium for the tests …')
  const isRoot = process.getuid?.() === 0
  const ways = [
    // Without a Chinese font the screenshots would show boxes.
    ...(isRoot && existsSync('/usr/bin/apt-get')
      ? ['apt-get -qq update && apt-get -qq install -y --no-install-recommends chromium-headless-shell fonts-noto-cjk'] : []),
    `playwright install ${isRoot ? '--with-deps ' : ''}chromium`,
  ]
  let reason = ''
  for (const way of ways) {
    try {
      execSync(way, { stdio: 'pipe', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } })
    } catch (error) {
      reason += `${(error as Error).message}\n`
    }
    const installed = findChromium()
    if (installed) return installed
  }
  console.error(`${reason}
No Chromium was found and none could be installed.
Install Chromium or Chrome, or name its program in the setting CHROMIUM_PATH, and run this again.`)
  process.exit(1)
}
