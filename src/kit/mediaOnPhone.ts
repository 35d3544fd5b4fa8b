import { Camera, MediaType, MediaTypeSelection, type MediaResult } from '@capacitor/camera'
import { chooseAction } from './feedback'
import { lastPart } from './fileNames'
import { fileSize, readFile, tempFile } from './files'
import type { Media, PickOptions } from './media'
import { failAs } from './phoneError'

type Way = [label: string, take: () => Promise<MediaResult[]>]

export async function pick({ withVideos, count, sources, compressed }: Required<PickOptions> & { withVideos: boolean }) {
  const size = compressed ? { quality: 80, targetWidth: 1920, targetHeight: 1920 } : {}
  const photograph: Way = ['拍照', async () => [await Camera.takePhoto({ ...size, correctOrientation: true, includeMetadata: true })]]
  const film: Way = ['录像', async () => [await Camera.recordVideo({ includeMetadata: true })]]
  const choose: Way = ['从相册选择', async () => (await Camera.chooseFromGallery({
    ...size,
    mediaType: withVideos ? MediaTypeSelection.All : MediaTypeSelection.Photo,
    allowMultipleSelection: count > 1,
    limit: count,
    includeMetadata: true,
  })).results]

  const ways = sources.flatMap(source => (source === 'album' ? [choose] : withVideos ? [photograph, film] : [photograph]))
  return take(async () => {
    const index = ways.length > 1 ? await chooseAction(ways.map(([label]) => label)) : 0
    return ways[index]![1]()
  })
}

export const recordVideo = () => take(async () => [await Camera.recordVideo({ includeMetadata: true })])

async function take(media: () => Promise<MediaResult[]>) {
  return Promise.all((await media().catch(failAs('chooseMedia'))).map(toMedia))
}

async function toMedia({ uri = '', type, thumbnail, metadata }: MediaResult): Promise<Media> {
  // Android gives the bare path, which may hold signs such as "#" that end an address.
  const path = uri.startsWith('file:') ? uri : `file://${uri.split('/').map(encodeURIComponent).join('/')}`
  return {
    path,
    size: metadata?.size ?? await fileSize(path),
    kind: type === MediaType.Video ? 'video' : 'image',
    name: lastPart(path),
    ...(type === MediaType.Video && {
      duration: metadata?.duration,
      thumbnail: thumbnail && tempFile(await readFile(`data:image/jpeg;base64,${thumbnail}`), 'cover.jpg'),
    }),
  }
}
