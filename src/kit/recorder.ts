import { onPhone } from './device'
import { tempFile } from './files'
import { failAs, PhoneError } from './phoneError'

export interface Recording {
  /** A temporary file. */
  path: string
  seconds: number
}

const load = () => import('@capgo/capacitor-audio-recorder')

/** Clear speech, at 4 MB for ten minutes; the recorder's own choice for music takes four times as long to upload. */
const QUALITY = { bitRate: 48_000 }

/** Records the microphone until `stopRecording`. */
export async function startRecording() {
  const { CapacitorAudioRecorder } = await load()
  await CapacitorAudioRecorder.startRecording(QUALITY).catch(failAs('startRecord'))
}

export async function stopRecording(): Promise<Recording> {
  const { CapacitorAudioRecorder } = await load()
  const { blob, uri, duration = 0 } = await CapacitorAudioRecorder.stopRecording().catch(async error => {
    if (onPhone()) await (await import('./filesOnPhone')).tellIfFull(error)
    throw error
  }).catch(failAs('stopRecord'))
  const path = uri ?? (blob && tempFile(blob))
  if (!path) throw new PhoneError('stopRecord:fail no file')
  return { path, seconds: Math.round(duration / 1000) }
}
