import { decodeText } from './address'

/** Android finds no type of its own for a file with a Chinese name, and no viewer without a type. */
const types: Record<string, string> = {
  csv: 'text/csv',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  gif: 'image/gif',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  mov: 'video/quicktime',
  mp4: 'video/mp4',
  pdf: 'application/pdf',
  png: 'image/png',
  ppt: 'application/vnd.ms-powerpoint',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  txt: 'text/plain',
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

export const lastPart = (path: string) => decodeText(path.split(/[?#]/)[0]!.split('/').pop()!)

/** Signs such as blanks, colons and "%" make some phones lose a file, and dots in front lead elsewhere or hide it. */
export const plainName = (name: string) => name.replace(/^\.+|[^\p{L}\p{N}._-]+/gu, '_')

export const uniqueName = () => Date.now().toString(36) + Math.random().toString(36).slice(2, 8)
