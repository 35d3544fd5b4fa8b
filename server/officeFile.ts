import JSZip from 'jszip'

/** Where their formats are named. */
export const OOXML = 'http://schemas.openxmlformats.org'

export const escaped = (text: string) => text.replace(/[<>&]/g, sign => `&#${sign.charCodeAt(0)};`)

/** An office document is an archive of XML files, and of the pictures in it. */
export async function officeFile(parts: Record<string, string | Uint8Array>) {
  const zip = new JSZip()
  for (const [path, part] of Object.entries(parts)) {
    zip.file(path, typeof part === 'string' ? `<?xml version="1.0" encoding="UTF-8"?>${part}` : part)
  }
  return new Uint8Array(await zip.generateAsync({ type: 'arraybuffer' }))
}
