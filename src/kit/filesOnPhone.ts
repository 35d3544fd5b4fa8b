import { Directory, Filesystem } from '@capacitor/filesystem'
import { platform } from './device'
import { dataAddress } from './files'

const ALBUM = 'Tandrel'

/** Whole base64 groups, and little enough for the bridge of a cheap phone. */
const PIECE = 3 * 2 ** 18

const placeOf = (key: string) => ({ path: `saved/${key}`, directory: Directory.Data })

export async function copy(uri: string, key: string) {
  const { path, directory } = placeOf(key)
  await Filesystem.mkdir({ path: folderOf(path), directory, recursive: true })
  await Filesystem.copy({ from: uri, to: path, toDirectory: directory })
}

export const write = (key: string, file: Blob) => writePieces(placeOf(key), file)

async function writePieces(place: { path: string; directory: Directory }, file: Blob) {
  await Filesystem.writeFile({ ...place, data: '', recursive: true })
  for (let start = 0; start < file.size; start += PIECE) {
    const [, data = ''] = (await dataAddress(file.slice(start, start + PIECE))).split(',')
    await Filesystem.appendFile({ ...place, data })
  }
}

export const savedUri = async (key: string) => (await Filesystem.getUri(placeOf(key))).uri

/** Writes a file where the phone's other apps may read it and the phone may clear it. */
export async function putAside(name: string, file: Blob) {
  const place = { path: `shown/${name}`, directory: Directory.Cache }
  await writePieces(place, file)
  return (await Filesystem.getUri(place)).uri
}

export const size = async (uri: string) => (await Filesystem.stat({ path: uri })).size

export async function remove(key: string) {
  const { path, directory } = placeOf(key)
  await Filesystem.rmdir({ path: folderOf(path), directory, recursive: true })
}

export const removeTemporary = (uri: string) => Filesystem.deleteFile({ path: uri })

export async function saveToAlbum(uri: string) {
  const { Media } = await import('@capacitor-community/media')
  const findAlbum = async () => (await Media.getAlbums()).albums.find(({ name }) => name === ALBUM)?.identifier
  // Android saves into an album of the app only.
  if (platform() === 'android' && !await findAlbum()) await Media.createAlbum({ name: ALBUM })
  const options = { path: uri, albumIdentifier: platform() === 'android' ? await findAlbum() : undefined }
  await (/\.(mp4|mov|m4v|3gp|avi)$/i.test(uri) ? Media.saveVideo(options) : Media.savePhoto(options))
}

const folderOf = (path: string) => path.slice(0, path.lastIndexOf('/'))
