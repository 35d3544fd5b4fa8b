import { shallowRef } from 'vue'
import { fileUrl } from './files'

/** The file that is heard, one at a time; empty while there is silence. */
export const heard = shallowRef('')

let player: HTMLAudioElement | undefined

/** Plays a file from its beginning. Fails when it can't be played. */
export async function playSound(path: string) {
  stopSound()
  heard.value = path
  const sound = player = new Audio()
  const isCurrent = () => player === sound
  sound.onended = () => { if (isCurrent()) stopSound() }
  try {
    sound.src = await fileUrl(path)
    if (isCurrent()) await sound.play()
  } catch (error) {
    if (!isCurrent()) return
    stopSound()
    throw error
  }
}

export function stopSound() {
  player?.pause()
  player = undefined
  heard.value = ''
}
