import { Capacitor, registerPlugin } from '@capacitor/core'
import { onPhone } from './device'
import { PhoneError } from './phoneError'
import { answer, noted } from './testAnswers'

/** What the kit needs of a plugin for the chat app; a build without it shares through the system. */
interface ChatApp {
  share(link: { scene: number; type: 'link'; title: string; description: string; link: string; thumbUrl: string }): Promise<void>
  openMiniProgram(program: { username: string; type?: number; path?: string }): Promise<unknown>
}

const PLUGIN = 'CapacitorWechat'
const chatApp = registerPlugin<ChatApp>(PLUGIN)

export const hasChatService = () => answer('chatService') ?? (onPhone() && Capacitor.isPluginAvailable(PLUGIN))

export interface SharedLink {
  scene: 'WXSceneSession' | 'WXSceneTimeline'
  url: string
  title: string
  summary: string
  image: string
}

/** Shares to a friend or to the timeline. Without the chat app's plugin the system's own sheet lets the user choose. */
export async function shareLink(link: SharedLink) {
  if (noted('shareLink', link)) return
  const { scene, url, title, summary, image } = link
  if (hasChatService()) {
    const place = scene === 'WXSceneSession' ? 0 : 1
    return chatApp.share({ scene: place, type: 'link', title, description: summary, link: url, thumbUrl: image })
  }
  const { Share } = await import('@capacitor/share')
  await Share.share({ title, text: summary, url })
}

export async function openMiniProgram(program: { id: string; type?: number; path?: string }) {
  if (noted('openMiniProgram', program)) return
  if (!hasChatService()) throw new PhoneError('launchMiniProgram:fail no chat service')
  await chatApp.openMiniProgram({ username: program.id, type: program.type, path: program.path })
}
