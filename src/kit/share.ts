import { onPhone } from './device'
import { failAs, PhoneError } from './phoneError'
import { noted } from './testAnswers'

const load = () => import('@capgo/capacitor-wechat')

/** Whether the phone has the chat app, and this build an id to speak to it. */
async function hasChatApp() {
  if (!onPhone()) return false
  const { CapacitorWechat } = await load()
  return (await CapacitorWechat.isInstalled()).installed
}

interface SharedLink {
  scene: 'WXSceneSession' | 'WXSceneTimeline'
  url: string
  title: string
  summary: string
  image: string
}

/** Shares to a friend or to the timeline. Without the chat app the system's own sheet lets the user choose. */
export async function shareLink(link: SharedLink) {
  if (noted('shareLink', link)) return
  const { scene, url, title, summary, image } = link
  if (await hasChatApp()) {
    const { CapacitorWechat } = await load()
    const place = scene === 'WXSceneSession' ? 0 : 1
    return CapacitorWechat.share({ scene: place, type: 'link', title, description: summary, link: url, thumbUrl: image })
  }
  const { Share } = await import('@capacitor/share')
  await Share.share({ title, text: summary, url })
}

export async function openMiniProgram(program: { id: string; type?: number; path?: string }) {
  if (noted('openMiniProgram', program)) return
  if (!await hasChatApp()) throw new PhoneError('launchMiniProgram:fail no chat app')
  const { CapacitorWechat } = await load()
  await CapacitorWechat.openMiniProgram({ username: program.id, type: program.type, path: program.path })
    .catch(failAs('launchMiniProgram'))
}
