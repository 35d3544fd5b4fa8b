import { createApp, watch } from 'vue'
import { topPage } from './pages'
import { answer } from './testAnswers'

export interface ScanResult {
  /** 0 read, 499 cancelled, 401 no camera permission, 2 no access to the album. */
  code: number
  data?: { originalValue: string }
}

/** Reads a QR code with the camera, or from a picture of the user's choice. */
export async function scanCode(): Promise<ScanResult> {
  return answer('scan') ?? showScanner()
}

async function showScanner() {
  const { default: CodeScanner } = await import('./CodeScanner.vue')
  const place = document.createElement('div')
  const backKeys = topPage.value?.hooks.backKey ?? []

  return new Promise<ScanResult>(resolve => {
    const end = (result: ScanResult) => {
      stopWatching()
      backKeys.splice(backKeys.indexOf(cancel), 1)
      scanner.unmount()
      place.remove()
      resolve(result)
    }
    const cancel = () => {
      end({ code: 499 })
      return true
    }
    // A page that a message opens must not lie hidden behind it.
    const stopWatching = watch(topPage, cancel)
    const scanner = createApp(CodeScanner, { onEnd: end })
    backKeys.push(cancel)
    document.getElementById('app')!.append(place)
    scanner.mount(place)
  })
}
