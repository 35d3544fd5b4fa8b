import { Capacitor } from '@capacitor/core'
import { onPhone } from './device'
import { lastPart, nameFor, nameIn, plainName, uniqueName } from './fileNames'
import { PhoneError } from './phoneError'
import { noted } from './testAnswers'

/*
 * A file is named by its path, a text:
 *   blob:    a temporary file, gone when the app closes
 *   file:    a temporary file on the phone: a download, or what its camera or album left
 *   saved:/  a lasting file, wherever an update of the app moves the app's folder
 *   data:, http: or a path of the app's own pictures: the address itself
 */

const isSaved = (path: string) => path.startsWith('saved:/')
const isOnPhone = (path: string) => path.startsWith('file:') || (isSaved(path) && onPhone())

const temporary = new Map<string, File>()
const savedUrls = new Map<string, string>()

/** A temporary file that lasts until the app closes or `removeFile` ends it. */
export function tempFile(content: Blob, name = nameOf(content)) {
  const file = new File([content], name, { type: content.type })
  const path = URL.createObjectURL(file)
  temporary.set(path, file)
  return path
}

/** Keeps a file lastingly and gives its new path. A lasting file stays what it is. */
export async function saveFile(path: string) {
  if (isSaved(path)) return path
  // What lies on the phone already is copied there: a film is too large to pass through the app.
  if (path.startsWith('file:')) {
    const saved = newSavedPath(lastPart(path))
    await (await import('./filesOnPhone')).copy(path, saved)
    return saved
  }
  const file = await readFile(path)
  const saved = newSavedPath(file.name)
  const { write } = onPhone() ? await import('./filesOnPhone') : await import('./filesInBrowser')
  await write(saved, file)
  return saved
}

export async function readFile(path: string): Promise<File> {
  const known = temporary.get(path)
  if (known) return known
  if (isSaved(path) && !onPhone()) return (await import('./filesInBrowser')).read(path)

  const response = await fetch(await fileUrl(path))
  if (!response.ok) throw new PhoneError(`readFile:fail ${response.status} ${path}`)
  const content = await response.blob()
  const name = nameIn(path)
  return new File([content], name.includes('.') ? name : nameOf(content), { type: content.type })
}

/** An address that an `<img>` or `<video>` can show. */
export async function fileUrl(path: string) {
  if (isOnPhone(path)) return Capacitor.convertFileSrc(await phoneUri(path))
  if (!isSaved(path)) return path
  const url = savedUrls.get(path) ?? URL.createObjectURL(await readFile(path))
  savedUrls.set(path, url)
  return url
}

export async function fileSize(path: string) {
  return isOnPhone(path) ? (await import('./filesOnPhone')).size(path) : (await readFile(path)).size
}

/** Removes one of the app's own files, temporary or lasting; those of the server and of the album stay. */
export async function removeFile(path: string) {
  if (isOnPhone(path)) return (await import('./filesOnPhone')).remove(path)
  URL.revokeObjectURL(savedUrls.get(path) ?? path)
  savedUrls.delete(path)
  temporary.delete(path)
  if (isSaved(path)) await (await import('./filesInBrowser')).remove(path)
}

/** Removes all of the app's own files. */
export async function removeFiles() {
  for (const url of [...temporary.keys(), ...savedUrls.values()]) URL.revokeObjectURL(url)
  temporary.clear()
  savedUrls.clear()
  await (onPhone() ? await import('./filesOnPhone') : await import('./filesInBrowser')).removeAll()
}

/**
 * Opens a file in the phone's viewer, or with `menu` in an app that the user chooses. Where no app can open it, the user
 * may pass it on.
 */
export async function openFile(path: string, { menu = false } = {}) {
  if (noted('openFile', { path, menu })) return
  if (onPhone()) return (await import('./filesOnPhone')).open(await phoneUri(path), menu)
  const file = await readFile(path)
  // Pages and drawings could run scripts in the app's name; they are downloaded like any document.
  const isHarmless = /^(image\/(?!svg)|video\/|audio\/|application\/pdf)/.test(file.type)
  if (!isHarmless || !window.open(URL.createObjectURL(file), '_blank')) download(file)
}

export async function saveToAlbum(path: string) {
  if (noted('saveToAlbum', path)) return
  if (!onPhone()) return download(await readFile(path))
  await (await import('./filesOnPhone')).saveToAlbum(await phoneUri(path))
}

export const nameAt = (path: string) => temporary.get(path)?.name ?? nameIn(path)

/** The file's place on the phone, for whatever can't read the web view's own files. */
export async function phoneUri(path: string) {
  const { putAside, uriOf } = await import('./filesOnPhone')
  if (isOnPhone(path)) return uriOf(path)
  const file = await readFile(path)
  return putAside(plainName(file.name), file)
}

export function dataAddress(content: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })
}

function download(file: File) {
  const href = URL.createObjectURL(file)
  Object.assign(document.createElement('a'), { href, download: file.name }).click()
  setTimeout(() => URL.revokeObjectURL(href), 60000)
}

const nameOf = (content: Blob) => (content instanceof File ? content.name : nameFor(content.type))

/** Each lasting file has a folder of its own, so that it can keep its name. */
const newSavedPath = (name: string) => `saved:/${uniqueName()}/${plainName(name)}`
