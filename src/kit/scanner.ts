import { showFullScreen } from './fullScreen'
import { answer } from './testAnswers'

export interface ScanResult {
  /** 0 read, 499 cancelled, 401 no camera permission, 2 no access to the album. */
  code: number
  data?: { originalValue: string }
}

/** Reads a QR code with the camera, or from a picture of the user's choice. */
export async function scanCode(): Promise<ScanResult> {
  return answer('scan') ?? showFullScreen<ScanResult>((await import('./CodeScanner.vue')).default, { code: 499 })
}
