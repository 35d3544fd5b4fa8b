import { fileSize, removeFile } from '@/kit/files'
import type { MediaType } from './mediaItem'

/** The part of a name that tells the kind of file, in lower case; empty when there is none. */
export const getFileExt = (name: string) => name.match(/^.+\.([a-z\d]{1,10})$/i)?.[1]?.toLowerCase() ?? ''

export const isGifFile = (name: string) => getFileExt(name) === 'gif'

/** The name under which a file is sent. */
export const buildUploadFileName = (path: string, type: MediaType) =>
  `upload_${Date.now()}.${getFileExt(path.split('/').pop()!) || (type === 'video' ? 'mp4' : 'jpg')}`

const isRemote = (path: string) => /^https?:\/\//i.test(path)

/** Some phones hand over files that can't be read, or read empty. */
export const isUsableLocalFile = async (path: string) =>
  isRemote(path) || (path !== '' && (await fileSize(path).catch(() => 0)) > 0)

export const unusable = (type: MediaType) => (type === 'video' ? '视频处理失败，请重试或改用拍摄' : '文件处理失败，请重试')

/** For files that nobody needs any longer; it doesn't matter whether one is gone already. */
export function removeLocalFiles(paths: (string | undefined)[]) {
  for (const path of paths) if (path && /^(saved|blob|file):/.test(path)) removeFile(path).catch(() => {})
}
