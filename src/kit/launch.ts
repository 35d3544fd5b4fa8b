import { onPhone, platform } from './device'
import { dataAddress, readFile } from './files'
import { answer, onTestEvent, testAnswers } from './testAnswers'

export interface Shortcut {
  id: string
  title: string
  /** A picture of the app. */
  icon: string
  path: string
}

/** A link that opens a page of the app is this text followed by the page's address. */
const PAGE_LINK = 'tandrel://launch-page'

let link = ''
let shortcut = ''
const intentHeard: (() => void)[] = []

let linksHeard: Promise<unknown> | undefined
let shortcutsHeard: Promise<unknown> | undefined

async function hearLinks() {
  const { App } = await import('@capacitor/app')
  await App.addListener('appUrlOpen', ({ url }) => {
    if (url.startsWith(PAGE_LINK)) link = url
  })
  // What started the app has been told by the time that a later call is answered.
  await App.getState()
}

async function hearShortcuts() {
  const { AppShortcuts } = await import('@capawesome/capacitor-app-shortcuts')
  await AppShortcuts.addListener('click', ({ shortcutId }) => {
    shortcut = shortcutId
    intentHeard.forEach(act => act())
  })
  await AppShortcuts.get()
}

/** The text with which the system started or re-opened the app: JSON with a `query` on Android, a link on iOS. */
export async function launchArguments() {
  if (!onPhone()) return answer('launchArguments') ?? ''
  await (linksHeard ??= hearLinks())
  return link && platform() === 'android' ? JSON.stringify({ query: link.slice(PAGE_LINK.length) }) : link
}

export function clearLaunchArguments() {
  link = ''
  delete testAnswers.launchArguments
}

/** Sets the shortcuts that a long press on the app's icon offers. */
export async function addShortcuts(shortcuts: Shortcut[]) {
  if (!onPhone()) return
  const { AppShortcuts } = await import('@capawesome/capacitor-app-shortcuts')
  await AppShortcuts.set({
    shortcuts: await Promise.all(shortcuts.map(async ({ title, icon, path }) => ({
      // The launcher gives back nothing but the id, maybe to a later version of the app.
      id: path,
      title,
      androidIcon: await dataAddress(await readFile(icon)),
    }))),
  })
}

/** The path of the shortcut that last opened the app, once. */
export async function takeShortcutPath() {
  if (onPhone()) await (shortcutsHeard ??= hearShortcuts())
  const path = answer('shortcutPath') ?? shortcut
  shortcut = ''
  delete testAnswers.shortcutPath
  return path
}

/** Android: the app is opened again, through a shortcut, while it runs. */
export function onNewIntent(act: () => void) {
  intentHeard.push(act)
  onTestEvent('newIntent', act)
  if (onPhone()) void (shortcutsHeard ??= hearShortcuts())
}
