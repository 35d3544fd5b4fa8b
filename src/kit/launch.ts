import { onPhone, platform } from './device'
import { dataAddress, readFile } from './files'
import { answer, noted, onTestEvent, takeAnswer } from './testAnswers'

interface Shortcut {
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
let hearing: Promise<void> | undefined
const onIntent: (() => void)[] = []

const heard = () => (hearing ??= listen())

async function listen() {
  const [{ App }, { AppShortcuts }] = await Promise.all([import('@capacitor/app'), import('@capawesome/capacitor-app-shortcuts')])
  await App.addListener('appUrlOpen', ({ url }) => {
    if (!shortcut && url.startsWith(PAGE_LINK)) link = url
  })
  await AppShortcuts.addListener('click', ({ shortcutId }) => {
    shortcut = shortcutId
    // A shortcut repeats the link that had opened the app when it was set.
    link = ''
    onIntent.forEach(act => act())
  })
  // What started the app has been told by the time that later calls are answered.
  await Promise.all([App.getState(), AppShortcuts.get()])
}

/** The text with which the system started or re-opened the app: JSON with a `query` on Android, a link on iOS. */
export async function launchArguments() {
  if (!onPhone()) return answer('launchArguments') ?? ''
  await heard()
  return link && platform() === 'android' ? JSON.stringify({ query: link.slice(PAGE_LINK.length) }) : link
}

export function clearLaunchArguments() {
  link = ''
  takeAnswer('launchArguments')
}

/** Sets the shortcuts that a long press on the app's icon offers. */
export async function addShortcuts(shortcuts: Shortcut[]) {
  if (noted('addShortcuts', shortcuts) || !onPhone()) return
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
  if (!onPhone()) return takeAnswer('shortcutPath') ?? ''
  await heard()
  const path = shortcut
  shortcut = ''
  return path
}

/** Android: the app is opened again, through a shortcut, while it runs. */
export function onNewIntent(act: () => void) {
  onTestEvent('newIntent', act)
  onIntent.push(act)
  if (onPhone()) void heard()
}
