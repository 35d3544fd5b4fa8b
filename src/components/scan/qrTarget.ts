import { withQuery } from '@/kit/http'

/** The server's reading of a business code; the app never interprets the code itself. */
export interface QrResolveAnswer {
  abbreviation?: QrKind | string
  target_path?: string
  api_url?: string
  param_name?: string
  param_value?: string | number
}

/** Site-entry registration, entry video, and a team leader's sign-in code. */
export type QrKind = 'rcdj' | 'rcsp' | 'rgqd'

/** The page or upload address behind a code; the empty text when it names none. */
export function qrTarget({ target_path, api_url, param_name, param_value }: QrResolveAnswer) {
  if (target_path) return target_path
  if (!api_url || !param_name) return api_url ?? ''
  return withQuery(api_url, { [param_name]: param_value ?? '' })
}

/** The id of a team's sign-in code; 0 when the code carries none. */
export function teamQrId({ param_value }: QrResolveAnswer) {
  try {
    return Number((JSON.parse(String(param_value)) as { qr_id?: unknown } | null)?.qr_id) || 0
  } catch {
    return 0
  }
}
