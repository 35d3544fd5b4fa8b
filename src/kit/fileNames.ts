import { decodeText } from './address'

/**
 * Android finds no type of its own for a file with a Chinese name, and no viewer without a type. Whatever a phone records
 * or its album holds goes up under the one that stands here.
 */
const types: Record<string, string> = {
  '3gp': 'video/3gpp',
  aac: 'audio/aac',
  avi: 'video/x-msvideo',
  csv: 'text/csv',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  gif: 'image/gif',
  heic: 'image/heic',
  heif: 'image/heif',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  m4a: 'audio/mp4',
  m4v: 'video/x-m4v',
  mov: 'video/quicktime',
  mp3: 'audio/mpeg',
  mp4: 'video/mp4',
  pdf: 'application/pdf',
  png: 'image/png',
  ppt: 'application/vnd.ms-powerpoint',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  txt: 'text/plain',
  wav: 'audio/wav',
  webp: 'image/webp',
  xls: 'application/vnd.ms-excel',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  zip: 'application/zip',
}

export const typeOf = (name: string) => types[name.split('.').pop()!.toLowerCase()]

/** A name for a file that came without one. */
export function nameFor(type: string) {
  const [plainType = ''] = type.toLowerCase().split(';')
  const extension = Object.keys(types).find(name => types[name] === plainType)
    ?? plainType.match(/^(?:image|audio|video)\/(\w+)/)?.[1]
  return `file.${extension ?? 'bin'}`
}

/** What the server calls a file, else what its address or its type tells. */
export function downloadName(url: string, disposition: string | null | undefined, type: string) {
  const given = disposition?.match(/filename\*=UTF-8''([^;]+)/i) ?? disposition?.match(/filename="?([^";]+)/i)
  if (given) return decodeText(given[1]!)
  const last = lastPart(url)
  return last.includes('.') ? last : nameFor(type)
}

/** What a path or address calls its file. One that holds the file itself has no name for it. */
export const nameIn = (path: string) => (path.startsWith('data:') ? nameFor(path.slice(5).split(',')[0]!) : lastPart(path))

export const lastPart = (path: string) => decodeText(path.split(/[?#]/)[0]!.split('/').pop()!)

/** Signs such as blanks, colons and "%" make some phones lose a file, and dots in front lead elsewhere or hide it. */
export const plainName = (name: string) => name.replace(/^\.+|[^\p{L}\p{N}._-]+/gu, '_')

export const uniqueName = () => Date.now().toString(36) + Math.random().toString(36).slice(2, 8)
