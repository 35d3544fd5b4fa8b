import { Directory, Filesystem } from '@capacitor/filesystem'
import { platform } from './device'
import { dataAddress } from './files'

const ALBUM = 'Tandrel'

/** Whole base64 groups, and little enough for the bridge of a cheap phone. */
const PIECE = 3 * 2 ** 18

/** Android finds no type of its own for a file with a Chinese name. */
const documentTypes: Record<string, string> = {
  csv: 'text/csv',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  jpg: 'image/jpeg',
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
  await Filesystem.copy({ from: uri, to: place.path, toDirectory: place.directory })
}

export const write = (path: string, file: Blob) => writePieces(placeOf(path), file)

async function writePieces(place: Place, file: Blob) {
  await Filesystem.writeFile({ ...place, data: '', recursive: true })
  for (let start = 0; start < file.size; start += PIECE) {
    const [, data = ''] = (await dataAddress(file.slice(start, start + PIECE))).split(',')
    await Filesystem.appendFile({ ...place, data })
  }
}

export async function uriOf(path: string) {
  const { path: place, directory } = placeOf(path)
  return directory ? (await Filesystem.getUri({ path: place, directory })).uri : path
}

/** Writes a file where the phone's other apps may read it and the phone may clear it. */
export async function putAside(name: string, file: Blob) {
  const place = { path: `shown/${name}`, directory: Directory.Cache }
  await writePieces(place, file)
  return (await Filesystem.getUri(place)).uri
}

export const size = async (path: string) => (await Filesystem.stat(placeOf(path))).size

export async function remove(path: string) {
  const place = placeOf(path)
  await Filesystem.deleteFile(place)
  if (place.directory) await Filesystem.rmdir(folderOf(place))
}

export async function open(uri: string, menu: boolean) {
  const { FileOpener } = await import('@capacitor-community/file-opener')
  const extension = uri.split('.').pop()!.toLowerCase()
  await FileOpener.open({ filePath: uri, contentType: documentTypes[extension], openWithDefault: !menu })
}

export async function saveToAlbum(uri: string) {
  const { Media } = await import('@capacitor-community/media')
  const findAlbum = async () => (await Media.getAlbums()).albums.find(({ name }) => name === ALBUM)?.identifier
  // Android saves into an album of the app only.
  if (platform() === 'android' && !await findAlbum()) await Media.createAlbum({ name: ALBUM })
  const options = { path: uri, albumIdentifier: platform() === 'android' ? await findAlbum() : undefined }
  await (/\.(mp4|mov|m4v|3gp|avi)$/i.test(uri) ? Media.saveVideo(options) : Media.savePhoto(options))
}
