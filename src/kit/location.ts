import { onPhone, platform } from './device'
import { failAs, PhoneError } from './phoneError'
import { answer } from './testAnswers'

/** A reading in GPS coordinates (WGS-84). */
export interface Position {
  latitude: number
  longitude: number
  /** Metres. */
  accuracy: number
  altitude?: number | null
  altitudeAccuracy?: number | null
  heading?: number | null
  /** Metres a second. */
  speed?: number | null
}

export interface PositionOptions {
  isHighAccuracy?: boolean
  /** How long to wait for the most accurate reading, in milliseconds, before a rougher one will do. */
  highAccuracyExpireTime?: number
}

/** A browser that finds nothing would look for ever. */
const ROUGH_MS = 10000

/** The browser's code and the phone's for a reading that didn't come in time. */
const TOO_LATE: unknown[] = [3, 'OS-PLUG-GLOC-0010']

export async function getPosition({ isHighAccuracy = true, highAccuracyExpireTime = 4000 }: PositionOptions = {}): Promise<Position> {
  const prepared = answer('position')
  if (prepared && 'errMsg' in prepared) throw new PhoneError(prepared.errMsg)
  if (prepared) return prepared

  const rough = () => read({ enableHighAccuracy: false, timeout: ROUGH_MS })
  const reading = isHighAccuracy
    ? read({ enableHighAccuracy: true, timeout: highAccuracyExpireTime })
        .catch(error => (TOO_LATE.includes(error.code) ? rough() : Promise.reject(error)))
    : rough()
  return reading.catch(failAs('getLocation'))
}

async function read(options: { enableHighAccuracy: boolean; timeout: number }): Promise<Position> {
  // Without Google's services an Android phone hears nothing but satellites, and indoors none; its web view asks the network too.
  const ask = onPhone() && (options.enableHighAccuracy || platform() === 'ios') ? askPhone : askBrowser
  const { latitude, longitude, accuracy, altitude, altitudeAccuracy, heading, speed } = await ask(options)
  return { latitude, longitude, accuracy, altitude, altitudeAccuracy, heading, speed }
}

async function askPhone(options: object): Promise<Position> {
  const { Geolocation } = await import('@capacitor/geolocation')
  return (await Geolocation.getCurrentPosition(options)).coords
}

const askBrowser = (options: object) => new Promise<Position>((resolve, reject) => {
  navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), reject, options)
})
