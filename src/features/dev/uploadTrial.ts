import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { sessionToken } from '@/common/session'
import { removeLocalFiles } from '@/components/upload/localFile'
import { sendFile } from '@/components/upload/sendFile'
import { compressImage } from '@/components/upload/watermark/redrawPhoto'
import { chooseFiles } from '@/kit/chooseFiles'
import { fileSize, fileUrl, readFile, saveFile, tempFile } from '@/kit/files'
import { compressVideo, pickMedia, pickPhotos, recordVideo, type Media } from '@/kit/media'
import type { WriteLog } from './trialLog'

export interface TrialCase {
  id: string
  title: string
  source: string
  pick: () => Promise<Media[]>
}

export const trialCases: TrialCase[] = [
  {
    id: 'media-album-video',
    title: 'pickMedia 相册（图片+视频）',
    source: 'album',
    pick: () => pickMedia({ count: 1, sources: ['album'] }),
  },
  { id: 'media-camera', title: 'pickMedia 拍摄', source: 'camera', pick: () => pickMedia({ count: 1, sources: ['camera'] }) },
  {
    id: 'video-album',
    title: 'chooseFiles 相册',
    source: 'album',
    pick: async () => (await chooseFiles({ accept: 'video/*' }))
      .map(file => ({ path: tempFile(file), size: file.size, kind: 'video', name: file.name })),
  },
  { id: 'video-camera', title: 'recordVideo 录像', source: 'camera', pick: async () => [await recordVideo(60)] },
  { id: 'image-album', title: 'pickPhotos 相册', source: 'album', pick: () => pickPhotos({ count: 1, sources: ['album'] }) },
]

export const describePath = (path: string) => ({
  empty: !path,
  length: path.length,
  path,
  scheme: path.match(/^(.*?):\/\//)?.[1] ?? '',
  isContent: path.startsWith('content://'),
  isFile: path.startsWith('file://'),
  isBlob: path.startsWith('blob:'),
  isSaved: path.startsWith('saved:'),
  isStorage: path.includes('/storage'),
  isPhotopicker: path.includes('photopicker'),
  isMediaExternal: path.includes('media/external'),
})

/** Takes the steps of the upload control one by one, and writes down what each of them gives. */
export async function runTrial({ title, source, pick }: TrialCase, write: WriteLog) {
  write('开始用例', { title, source }, 'ok')
  let files: Media[]
  try {
    files = await pick()
  } catch (failure) {
    return write('选择失败', failure, 'error')
  }
  write('选择原始结果 keys', files.map(file => Object.keys(file)))
  write('选择原始结果', files)
  write('归一化文件列表', files.map(file => ({ ...file, ...describePath(file.path) })))
  if (!files.length) return write('无文件', '选择结果和临时路径都为空，服务器会回答“上传文件不能为空”', 'error')
  await busy(inspectAll(files, write), '处理中...')
}

async function inspectAll(files: Media[], write: WriteLog) {
  for (const [index, file] of files.entries()) await inspect(file, `文件${index + 1} `, write)
}

async function inspect(file: Media, prefix: string, write: WriteLog) {
  const attempt = async <T>(step: string, work: () => Promise<T>) => {
    try {
      const result = await work()
      write(prefix + step, result, 'ok')
      return result
    } catch (failure) {
      write(prefix + step, failure, 'error')
      return undefined
    }
  }
  const lookAt = (step: string, path: string) => attempt(step, async () => ({ size: await fileSize(path), ...describePath(path) }))

  write(`${prefix}路径分析`, describePath(file.path), file.path ? 'ok' : 'error')
  await lookAt('文件信息', file.path)
  await attempt('读取', async () => {
    const { name, size, type, lastModified } = await readFile(file.path)
    return { name, size, type, lastModified, url: await fileUrl(file.path) }
  })

  const kind = file.kind === 'video' || file.duration ? 'video' : file.kind
  write(`${prefix}判定类型`, kind)
  const compressed = await attempt('压缩', () =>
    (kind === 'video' ? compressVideo(file.path) : compressImage(file.path, { maxWidth: 1920 })))
  if (compressed) await lookAt('压缩后文件信息', compressed)

  const compressedPath = compressed ?? file.path
  const saved = await attempt('转存', () => saveFile(compressedPath))
  if (saved) await lookAt('转存后文件信息', saved)
  const persistedPath = saved ?? compressedPath
  const sameAsOrigin = persistedPath === file.path
  write(`${prefix}CustomUpload 实际会用的路径`, { originPath: file.path, compressedPath, persistedPath, sameAsOrigin })

  await upload(file.path, `${prefix}原路径 `, write)
  if (sameAsOrigin) write(`${prefix}跳过转存上传`, '转存失败或路径没变')
  else await upload(persistedPath, `${prefix}转存路径 `, write)
  removeLocalFiles([file.path, file.thumbnail, compressed, saved])
}

export const uploadAddress = api.uploadworklogpicture()

async function upload(path: string, label: string, write: WriteLog) {
  const url = uploadAddress
  write(`${label}准备上传`, { url, name: 'file', ...describePath(path), formData: { token: sessionToken() ? '有' : '无' } })
  if (!path) return write(`${label}中止`, 'filePath 为空，不会发请求', 'error')
  try {
    const { statusCode, data, answer } = await sendFile(path, { url, token: 'form' }).result
    const isRefused = statusCode >= 400 || answer?.message?.includes('不能为空') || (answer && answer.status !== 1000)
    write(`${label}响应`, { statusCode, data: answer ?? data }, isRefused ? 'error' : 'ok')
  } catch (failure) {
    write(`${label}fail`, failure, 'error')
  }
}
