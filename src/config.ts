import { answer } from '@/kit/testAnswers'

/** Everything that a build can set. Values come from the environment of the build (`VITE_…`) or a `.env` file. */
const env = import.meta.env

/** Root address of the server without a trailing slash. In development the stand-in answers at the app's own address. */
export const BASE_URL: string = answer('server') ?? env.VITE_BASE_URL ?? ''

/** The login page marks itself as a test build. */
export const IS_TEST_ENV = env.VITE_TEST_ENV === 'on'

/** The text that the server shares with the app to check a request's signature. */
export const SIGNING_TEXT: string = env.VITE_SIGNING_TEXT ?? 'LOCALSTANDINXX'

export const MAP_SERVICE_URL: string = env.VITE_MAP_SERVICE_URL ?? `${BASE_URL}/map-service`
export const MAP_SERVICE_KEY: string = env.VITE_MAP_SERVICE_KEY ?? '0123456789abcdef0123456789abcdef'
/** Where maps get their pictures, as `https://…/{z}/{x}/{y}.png` in the map service's coordinates. Without it they show plain ground. */
export const MAP_TILES_URL: string = env.VITE_MAP_TILES_URL ?? ''

export const DOWNLOAD_PAGE_URL: string = env.VITE_DOWNLOAD_PAGE_URL ?? `${BASE_URL}/download`
export const SHARE_IMAGE_URL: string = env.VITE_SHARE_IMAGE_URL ?? `${BASE_URL}/static/img/share/72x72.png`

/** The edition: `app_ver` 2 is Tandrel, 0 and 1 are its sibling products. */
export const app_type = 'oa' as 'oa' | 'kwel'
export const app_ver = 2 as 0 | 1 | 2

export const theme = {
  $theme: '#55bac6',
  $theme_dark: '#3aacb6',
  $theme_light: '#e1faff',
  $theme_disabled: '#a0c8ce',
  $summaryBg: '#e7f4f6',
}
