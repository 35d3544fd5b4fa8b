import { Camera, MediaType, MediaTypeSelection, type MediaResult } from '@capacitor/camera'
import { registerPlugin } from '@capacitor/core'
import { VideoEditor } from '@whiteguru/capacitor-plugin-video-editor'
import { platform } from './device'
import { chooseAction, showOverlay } from './feedback'
import { lastPart } from './fileNames'
import { fileSize, phoneUri, readFile, removeFile, tempFile } from './files'
import { receiveFile } from './filesOnPhone'
import type { Media, PickOptions } from './media'
import { keepPagesDuring } from './pages'
import { failAs } from './phoneError'

type Way = [label: string, take: () => Promise<MediaResult[]>]

export async function pick({ withVideos, count, sources }: Required<PickOptions> & { withVideos: boolean }) {
  // Without metadata: for that Android decodes every photo whole, and gives none at all if it can't read one of them.
  const photograph: Way = ['拍照', async () => [await Camera.takePhoto({ correctOrientation: true })]]
  const film: Way = ['录像', async () => [await Camera.recordVideo({ isPersistent: false })]]
  const choose: Way = ['从相册选择', async () => (await Camera.chooseFromGallery({
    mediaType: withVideos ? MediaTypeSelection.All : MediaTypeSelection.Photo,
    allowMultipleSelection: count > 1,
    limit: count,
  })).results]

  const ways = sources.flatMap(source => (source === 'album' ? [choose] : withVideos ? [photograph, film] : [photograph]))
  const take = async () => {
    const index = ways.length > 1 ? await chooseAction(ways.map(([label]) => label)) : 0
    // Many photos take seconds after the album has closed, and nobody should send a form without them meanwhile.
    const done = showOverlay('处理中...')
    return keepPagesDuring(ways[index]![1]()).finally(done)
  }
  return take().then(taken => Promise.all(taken.map(toMedia))).catch(failAs('chooseMedia'))
}

async function toMedia({ uri = '', type, thumbnail }: MediaResult): Promise<Media> {
  // Android gives the bare path, which may hold signs such as "#" that end an address.
  const path = uri.startsWith('file:') ? uri : `file://${uri.split('/').map(encodeURIComponent).join('/')}`
  return {
    path,
    size: await fileSize(path),
    kind: type === MediaType.Video ? 'video' : 'image',
    name: lastPart(path),
    ...(type === MediaType.Video && {
      thumbnail: thumbnail && tempFile(await readFile(`data:image/jpeg;base64,${thumbnail}`), 'cover.jpg'),
    }),
  }
}

/** The app's own plugin, in `native/`: the camera's can't tell the phone when to stop filming. */
interface FilmRecorder {
  record(order: { file: string; maxSeconds: number }): Promise<void>
}

const recorder = registerPlugin<FilmRecorder>('FilmRecorder')

export async function recordVideo(maxSeconds: number): Promise<Media> {
  const { uri, giveName } = await receiveFile()
  await keepPagesDuring(recorder.record({ file: uri, maxSeconds })).catch(failAs('recordVideo'))
  const name = platform() === 'ios' ? 'film.mov' : 'film.mp4'
  const path = await giveName(name)
  return { path, name, size: await fileSize(path), kind: 'video' }
}

/** Enough to recognise a face or a fault, at about 15 MB a minute. */
const LONGER_SIDE = 960

export async function compressVideo(path: string) {
  const { file } = await VideoEditor.edit({
    path: await phoneUri(path),
    transcode: { width: LONGER_SIDE, height: LONGER_SIDE, keepAspectRatio: true },
  })
  if (file.size < await fileSize(path)) return file.path
  await removeFile(file.path)
  return path
}
