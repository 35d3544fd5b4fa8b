import { appendFileSync, existsSync, mkdirSync, readFileSync, readdirSync, renameSync, rmSync, statSync } from 'node:fs'
import { basename, dirname, extname, join } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'

export type Kind = 'android' | 'ios'

/** Where the system lets an app keep its files, and the recorder puts its own. */
const places = {
  android: {
    home: '/data/user/0/com.tandrel.app',
    folders: { DATA: 'files', CACHE: 'cache', TEMPORARY: 'cache' },
    recordings: 'cache/capacitor-audio-recorder',
  },
  ios: {
    home: '/var/mobile/Containers/Data/Application/5B0E2E1A-1111-4222-8333-C0FFEE000000',
    folders: { DATA: 'Documents', CACHE: 'Library/Caches', TEMPORARY: 'tmp' },
    recordings: 'tmp/CapacitorAudioRecorder',
  },
}

/** What the app may ask for, up to which Android. */
const permissions = new Map([...readFileSync('native/settings.yaml', 'utf8')
  .matchAll(/permission\.(\w+)"(?: android:maxSdkVersion="(\d+)")?/g)]
  .map(([, name, last = Infinity]) => [name!, Number(last)]))

interface Place {
  path: string
  directory?: 'DATA' | 'CACHE' | 'TEMPORARY'
  recursive?: boolean
}

interface Move extends Pick<Place, 'directory'> {
  from: string
  to: string
  toDirectory?: Place['directory']
}

interface Order {
  url: string
  file: string
  head: string
  tail: string
  headers: Record<string, string>
}

/** What the phone's plugins answer, each as its own sources do. */
export function createPlugins(kind: Kind, disk: string, coords: object) {
  const { home, folders, recordings } = places[kind]
  const phone = {
    /** The number of its Android. */
    version: 34,
    isFull: false,
    granted: new Set(['ACCESS_FINE_LOCATION', 'CAMERA', 'RECORD_AUDIO']),
    preferences: new Map<string, string>(),
    /** What the user photographs, films or chooses next: files, or nothing. */
    picks: [] as string[][],
    /** What the phone's viewer has shown. */
    opened: [] as string[],
    /** What its list of notifications shows. */
    notifications: [] as string[],
    /** Where the app has sent its user. */
    settings: [] as string[],
    /** What was saved from the app into its album. */
    saved: [] as string[],
    /** The names of the app's own files. */
    files: () => readdirSync(disk + home, { recursive: true, withFileTypes: true })
      .filter(entry => entry.isFile()).map(({ name }) => name),
  }
  for (const folder of Object.values(folders)) mkdirSync(join(disk, home, folder), { recursive: true })

  // A path keeps no slash at its end.
  const pathOf = ({ path, directory }: Place) =>
    directory ? join(home, folders[directory], path) : path.startsWith('file:') ? fileURLToPath(path).replace(/\/$/, '') : path
  const uriOf = (path: string) => pathToFileURL(path).href

  function ask(permission: string) {
    if (kind === 'android' && phone.version > (permissions.get(permission) ?? 0)) {
      throw new Error(`Missing the following permissions in AndroidManifest.xml:\nandroid.permission.${permission}\n`)
    }
    phone.granted.add(permission)
    return 'granted'
  }

  /** The photos that all apps share lie apart, and older phones guard them. */
  function find(place: Place) {
    const path = pathOf(place)
    if (path.startsWith('/storage/') && phone.version < 33) ask('READ_EXTERNAL_STORAGE')
    if (path.startsWith('/storage/') && phone.version < 30) ask('WRITE_EXTERNAL_STORAGE')
    return disk + path
  }

  function write(path: string, bytes: Uint8Array) {
    if (phone.isFull && path.startsWith(home)) throw new Error(`${path}: write failed: ENOSPC (No space left on device)`)
    mkdirSync(dirname(disk + path), { recursive: true })
    appendFileSync(disk + path, bytes)
  }

  let count = 1000000033
  function handOver(file: string, folder: string) {
    const isFilm = /\.(mp4|mov)$/.test(file)
    const path = phone.saved.includes(file) ? file : `${folder}/${count++}${extname(file)}`
    // Nobody looks at a film here.
    if (path !== file) write(path, isFilm ? Buffer.alloc(200_000, 1) : readFileSync(file))
    return { type: isFilm ? 1 : 0, uri: kind === 'ios' ? uriOf(path) : path, saved: false }
  }

  function takePicture() {
    ask('CAMERA')
    const [file] = phone.picks.shift() ?? []
    if (!file) throw new Error('Couldn\'t take photo because the process was canceled.')
    return handOver(file, join(home, folders.TEMPORARY))
  }

  const album = (file: string) =>
    kind === 'ios' ? join(home, file.endsWith('.mp4') ? 'Documents/ion_ios_camera_videos' : folders.CACHE)
    : phone.version >= 33 ? '/sdcard/.transforms/synthetic/picker/0/com.android.providers.media.photopicker/media'
    : phone.granted.has('READ_EXTERNAL_STORAGE') ? '/storage/emulated/0/DCIM/Camera' : join(home, folders.CACHE)

  /** Without the right to see all albums, the app has some in a folder of its own. */
  const ALBUMS = '/storage/emulated/0/Android/media/com.tandrel.app'
  const albums: string[] = []

  const nothing = () => {}
  const secrets = new Map<string, string>()
  let recordedSince = 0

  const plugins = {
    App: { getInfo: () => ({ version: '4.0.7', build: '407' }), getState: () => ({ isActive: true }), minimizeApp: nothing },
    AppShortcuts: { get: () => ({ shortcuts: [] }), set: nothing },
    Badge: { set: nothing, clear: nothing },
    Camera: {
      checkPermissions: () => ({ camera: phone.granted.has('CAMERA') ? 'granted' : 'prompt' }),
      requestPermissions: () => ({ camera: ask('CAMERA') }),
      takePhoto: takePicture,
      recordVideo: takePicture,
      chooseFromGallery({ limit }: { limit: number }) {
        const files = phone.picks.shift() ?? []
        if (!files.length) throw new Error('Couldn\'t choose media from the gallery because the process was canceled.')
        return { results: files.slice(0, limit).map(file => handOver(file, album(file))) }
      },
    },
    CapacitorAudioRecorder: {
      checkPermissions: () => ({ recordAudio: phone.granted.has('RECORD_AUDIO') ? 'granted' : 'prompt' }),
      requestPermissions: () => ({ recordAudio: ask('RECORD_AUDIO') }),
      startRecording() { recordedSince = Date.now() },
      stopRecording() {
        const path = join(home, recordings, 'recording-20261216-100000.m4a')
        write(path, readFileSync('server/files/pre-shift-talk.wav'))
        return { duration: Date.now() - recordedSince, uri: uriOf(path) }
      },
    },
    CapacitorHttp: {
      async request({ url, method, headers, data }: { url: string; method: string; headers: Record<string, string>; data?: unknown }) {
        const answer = await fetch(url, { method, headers, body: typeof data === 'string' ? data : JSON.stringify(data) })
        const read = answer.headers.get('content-type')?.includes('application/json') ? answer.json() : answer.text()
        return { status: answer.status, url, headers: Object.fromEntries(answer.headers), data: await read }
      },
    },
    Device: {
      getInfo: () => ({ manufacturer: 'Tandrel', model: 'Test', operatingSystem: kind, osVersion: '14', platform: kind, isVirtual: false }),
    },
    FileOpener: {
      open({ filePath }: { filePath: string }) {
        statSync(find({ path: filePath }))
        phone.opened.push(basename(fileURLToPath(filePath)))
      },
    },
    Filesystem: {
      getUri(place: Place) {
        const path = pathOf(place)
        // Without a dot, what doesn't exist is taken for a folder.
        const isFolder = existsSync(disk + path) ? statSync(disk + path).isDirectory() : !basename(path).includes('.')
        return { uri: uriOf(path) + (kind === 'android' && isFolder ? '/' : '') }
      },
      stat: (place: Place) => ({ size: statSync(find(place)).size }),
      readdir: (place: Place) => ({
        files: readdirSync(find(place), { withFileTypes: true })
          .map(entry => ({ name: entry.name, type: entry.isFile() ? 'file' : 'directory' })),
      }),
      mkdir(place: Place) {
        if (existsSync(find(place))) throw new Error(`Directory at '${place.path}' already exists, cannot be overwritten.`)
        mkdirSync(find(place), { recursive: place.recursive })
      },
      rmdir: (place: Place) => rmSync(find(place), { recursive: true }),
      deleteFile: (place: Place) => rmSync(find(place)),
      writeFile(place: Place & { data: string }) {
        rmSync(find(place), { force: true })
        write(pathOf(place), Buffer.from(place.data, 'base64'))
      },
      appendFile: (place: Place & { data: string }) => write(pathOf(place), Buffer.from(place.data, 'base64')),
      copy({ from, to, directory, toDirectory = directory }: Move) {
        write(pathOf({ path: to, directory: toDirectory }), readFileSync(find({ path: from, directory })))
      },
      rename: ({ from, to, directory, toDirectory = directory }: Move) =>
        renameSync(find({ path: from, directory }), find({ path: to, directory: toDirectory })),
    },
    FileTransfer: {
      async upload({ url, file, head, tail, headers }: Order) {
        const body = Buffer.concat([Buffer.from(head), readFileSync(find({ path: file })), Buffer.from(tail)])
        const answer = await fetch(url, { method: 'POST', headers, body })
        return { status: answer.status, body: await answer.text() }
      },
      async download({ url, file }: Order) {
        const answer = await fetch(url)
        write(pathOf({ path: file }), await answer.bytes())
        return { status: answer.status, type: answer.headers.get('content-type'), disposition: answer.headers.get('content-disposition') }
      },
      abort: nothing,
    },
    Geolocation: {
      checkPermissions: () => ({ location: phone.granted.has('ACCESS_FINE_LOCATION') ? 'granted' : 'prompt' }),
      requestPermissions: () => ({ location: ask('ACCESS_FINE_LOCATION') }),
      getCurrentPosition() {
        // Without Google's services an Android phone listens to the satellites alone, and hears none indoors.
        if (kind === 'android') throw Object.assign(new Error('Could not obtain location in time.'), { code: 'OS-PLUG-GLOC-0010' })
        return { coords: { accuracy: 30, ...coords } }
      },
    },
    KeepAwake: { keepAwake: nothing, allowSleep: nothing },
    LocalNotifications: {
      schedule({ notifications }: { notifications: { title: string; isExactNotification?: boolean }[] }) {
        // The app comes back only once its user does.
        if (kind === 'android' && phone.version >= 34 && notifications.some(({ isExactNotification = true }) => isExactNotification)) {
          phone.settings.push('闹钟和提醒')
          return new Promise(() => {})
        }
        phone.notifications.push(...notifications.map(({ title }) => title))
      },
    },
    Media: {
      getAlbums: () => ({ albums: albums.map(name => ({ name, identifier: `${ALBUMS}/${name}` })) }),
      createAlbum({ name }: { name: string }) { albums.push(name) },
      savePhoto({ path, albumIdentifier }: { path: string; albumIdentifier?: string }) {
        if (kind === 'android' && !albumIdentifier) throw new Error('Album identifier required')
        const file = `${albumIdentifier ?? '/photos'}/IMG_${count++}${extname(path)}`
        write(file, readFileSync(find({ path })))
        phone.saved.push(file)
      },
    },
    Network: { getStatus: () => ({ connected: true, connectionType: 'cellular' }) },
    Preferences: {
      keys: () => ({ keys: [...phone.preferences.keys()] }),
      get: ({ key }: { key: string }) => ({ value: phone.preferences.get(key) ?? null }),
      set({ key, value }: { key: string; value: string }) { phone.preferences.set(key, value) },
      remove({ key }: { key: string }) { phone.preferences.delete(key) },
    },
    PushNotifications: {},
    SecureStorage: {
      internalGetItem: ({ prefixedKey }: { prefixedKey: string }) => ({ data: secrets.get(prefixedKey) ?? null }),
      internalSetItem({ prefixedKey, data }: { prefixedKey: string; data: string }) { secrets.set(prefixedKey, data) },
      internalRemoveItem: ({ prefixedKey }: { prefixedKey: string }) => ({ success: secrets.delete(prefixedKey) }),
    },
    SystemBars: { setStyle: nothing },
    VideoEditor: {
      edit({ path }: { path: string }) {
        if (phone.version < 33) ask('READ_EXTERNAL_STORAGE')
        const film = readFileSync(find({ path }))
        const smaller = join(home, folders.TEMPORARY, `VID_20261216_100000_${count++}.mp4`)
        write(smaller, film.subarray(film.length / 2))
        return { file: { path: uriOf(smaller), size: statSync(disk + smaller).size } }
      },
    },
  }
  return { phone, plugins, find }
}
