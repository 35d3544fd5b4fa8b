import type { Feature } from '../../feature'
import { upload } from '../account/files'

export const contacts: Feature = {
  operations: [
    upload('xfile/vcfContactParser', async file => readContacts(await file.text())),
  ],
}

/** The people of a contacts file (vCard), as phones old and new write it. */
function readContacts(text: string) {
  return unfold(text).join('\n').split(/BEGIN:VCARD/i).slice(1).map(card => {
    const entries = card.split('\n').map(readLine)
    const valuesOf = (key: string) => entries.filter(entry => entry.key === key).map(entry => entry.value)
    return {
      name: valuesOf('FN')[0] ?? valuesOf('N')[0]?.replaceAll(';', '') ?? '',
      phones: valuesOf('TEL').map(number => ({ number: number.replace(/^tel:|[\s-]/g, '') })),
    }
  })
}

const isQuotedPrintable = (line: string) => /^[^:]*QUOTED-PRINTABLE/i.test(line)

/** Joins what belongs to one line: it goes on after a leading blank or, in quoted-printable text, after a closing "=". */
function unfold(text: string) {
  const lines = ['']
  for (const line of text.split(/\r?\n/)) {
    const last = lines.at(-1)!
    if (/^[ \t]/.test(line)) lines.push(lines.pop() + line.slice(1))
    else if (isQuotedPrintable(last) && last.endsWith('=')) lines.push(lines.pop()!.slice(0, -1) + line)
    else lines.push(line)
  }
  return lines
}

/** `item1.TEL;TYPE=CELL:138 0000 0001` */
function readLine(line: string) {
  const [, key = '', value = ''] = line.match(/^(?:\w+\.)?(\w+)[^:]*:(.*)$/) ?? []
  return { key: key.toUpperCase(), value: isQuotedPrintable(line) ? decodeQuotedPrintable(value) : value }
}

const decodeQuotedPrintable = (text: string) =>
  Buffer.from(text.replace(/=([0-9A-F]{2})/gi, (_, hex) => String.fromCharCode(parseInt(hex, 16))), 'latin1').toString()
