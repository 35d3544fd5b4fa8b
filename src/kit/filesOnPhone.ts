import { Directory, Filesystem } from '@capacitor/filesystem'
import { platform } from './device'
import { typeOf, uniqueName } from './fileNames'
import { showToast } from './feedback'
import { dataAddress } from './files'

const ALBUM = 'Tandrel'

/** Whole base64 groups, and little enough for the bridge of a cheap phone. */
const PIECE = 3 * 2 ** 18

interface Place {
  path: string
  directory?: Directory
}

const placeOf = (path: string): Place =>
  path.startsWith('saved:/') ? { path: path.replace(':', ''), directory: Directory.Data } : { path }

const folderOf = ({ path, directory }: Place): Place => ({ path: path.slice(0, path.lastIndexOf('/')), directory })

export async function copy(uri: string, path: string) {
  const place = placeOf(path)
  await Filesystem.mkdir({ ...folderOf(place), recursive: true })
  await Filesystem.copy({ from: uri, to: place.path, toDirectory: place.directory }).catch(tellIfFull)
}

export const write = (path: string, file: Blob) => writePieces(placeOf(path), file)

/** For `catch`: a transfer or recording may have failed for other reasons, too. On a full phone one more piece doesn't fit either. */
export async function tellIfFull(failure: unknown): Promise<never> {
  const trial = inCache('trial')
  await writePieces(trial, new Blob([new Uint8Array(PIECE)])).catch(() => {})
  await Filesystem.deleteFile(trial).catch(() => {})
  throw failure
}

/** In the app's own folders only a full phone refuses to write, and nobody would guess that from what fails next. */
async function writePieces(place: Place, file: Blob) {
  try {
    await Filesystem.writeFile({ ...place, data: '', recursive: true })
    for (let start = 0; start < file.size; start += PIECE) {
      const [, data = ''] = (await dataAddress(file.slice(start, start + PIECE))).split(',')
      await Filesystem.appendFile({ ...place, data })
    }
  } catch (error) {
    showToast('手机存储空间不足，请清理后重试', { duration: 3000 })
    throw error
  }
}

export async function uriOf(path: string) {
  const { path: place, directory } = placeOf(path)
  return directory ? (await Filesystem.getUri({ path: place, directory })).uri : path
}

const inCache = (path: string): Place => ({ path, directory: Directory.Cache })

const uriInCache = async (path: string) => (await Filesystem.getUri({ path, directory: Directory.Cache })).uri

/** It may never have been made. */
const removeFolder = (place: Place) => Filesystem.rmdir({ ...place, recursive: true }).catch(() => {})

let cleared: Promise<void> | undefined
const clearTemporary = () => cleared = removeFolder(inCache('temporary'))

export const removeAll = () => Promise.all([
  clearTemporary(),
  // An iPhone copies the films of its album into the second one before it hands them over.
  ...['saved', 'ion_ios_camera_videos'].map(path => removeFolder({ path, directory: Directory.Data })),
  ...[Directory.Cache, Directory.Temporary].map(removeLoose),
])

/** The camera, the album and films leave their files loose there, the recorder in a folder; other folders are the web view's. */
async function removeLoose(directory: Directory) {
  const { files } = await Filesystem.readdir({ path: '', directory })
  await Promise.all(files.map(({ name: path, type }) =>
    type === 'file' ? Filesystem.deleteFile({ path, directory }).catch(() => {}) : /recorder$/i.test(path) && removeFolder({ path, directory })))
}

/** Temporary files lie where the phone may clear them; what earlier runs of the app left there goes first. */
async function newTemporaryFolder() {
  await (cleared ?? clearTemporary())
  return `temporary/${uniqueName()}`
}

export async function putAside(name: string, file: Blob) {
  const path = `${await newTemporaryFolder()}/${name}`
  await writePieces(inCache(path), file)
  return uriInCache(path)
}

/** A place for a file that is named once it has come. */
export async function receiveFile() {
  const folder = await newTemporaryFolder()
  await Filesystem.mkdir({ ...inCache(folder), recursive: true })
  const part = `${folder}/part`
  return {
    uri: await uriInCache(part),
    async giveName(name: string) {
      const path = `${folder}/${name}`
      await Filesystem.rename({ from: part, to: path, directory: Directory.Cache })
      return uriInCache(path)
    },
  }
}

export const size = async (path: string) => (await Filesystem.stat(placeOf(path))).size

export async function remove(path: string) {
  const place = placeOf(path)
  if (!place.directory && !await isOwn(path)) return
  await Filesystem.deleteFile(place)
  if (place.directory) await Filesystem.rmdir(folderOf(place))
}

/**
 * The camera and the album hand over files of the app and of the user alike. All of the app's lie in a folder of its name;
 * so does the album of what the user has saved from it.
 */
async function isOwn(uri: string) {
  if (uri.includes('/Android/media/')) return false
  const [, home] = (await Filesystem.getUri({ path: 'any', directory: Directory.Data })).uri.match(/([^/]+)\/[^/]+\/any\/?$/) ?? []
  return home !== undefined && uri.includes(`/${home}/`)
}

export async function open(uri: string, menu: boolean) {
  const { FileOpener } = await import('@capacitor-community/file-opener')
  try {
    await FileOpener.open({ filePath: uri, contentType: typeOf(uri), openWithDefault: !menu })
  } catch {
    const { Share } = await import('@capacitor/share')
    await Share.share({ files: [uri] })
  }
}

export async function saveToAlbum(uri: string) {
  const { Media } = await import('@capacitor-community/media')
  const findAlbum = async () => (await Media.getAlbums()).albums.find(({ name }) => name === ALBUM)?.identifier
  // Android saves into an album of the app only.
  if (platform() === 'android' && !await findAlbum()) await Media.createAlbum({ name: ALBUM })
  const options = { path: uri, albumIdentifier: platform() === 'android' ? await findAlbum() : undefined }
  await (/\.(mp4|mov|m4v|3gp|avi)$/i.test(uri) ? Media.saveVideo(options) : Media.savePhoto(options))
}
