import type { Media } from '@/kit/media'
import type { ChoiceSettings } from './mediaChoice'
import type { UploadEntry } from './mediaItem'
import type { UploadAnswer, UploadReply } from './sendFile'
import type { QueueSettings, UploadFailure } from './uploadQueue'

type Hook = (position: number, items: UploadEntry[]) => unknown

export interface UploadProps extends Partial<QueueSettings>, Partial<ChoiceSettings> {
  /** Starts with the upload as soon as files are picked. */
  autoUpload?: boolean
  /** False, or a failure, keeps the item. */
  beforeRemove?: Hook
  /** Uploaded items have a caption. */
  showRemark?: boolean
  remarkHint?: string
  /** How the dialog asks for a caption; an `isOptional` one can be emptied again. */
  captionDialog?: { title: string; placeholder: string; isOptional?: boolean }
  /** The page edits captions itself. */
  onCaption?: (caption: string, position: number) => void
  /** Comes back as the last argument of every event. */
  index?: number | string

  showUploadList?: boolean
  showProgress?: boolean
  showTips?: boolean
  deletable?: boolean
  previewFullImage?: boolean
  /** "aspectFit" shows the whole picture, anything else fills the tile. */
  imageMode?: string
  /** Of a tile; a bare number is in rpx. */
  width?: number | string
  height?: number | string
  uploadText?: string
  /** The page adds items that the server has already, in place of picking files. */
  onAdd?: () => void
  /** The page has its own button, which calls `selectFile`. */
  customBtn?: boolean
  delBgColor?: string
  delColor?: string
  delIcon?: string
}

type List = [items: UploadEntry[], index: number | string]
type Item = [position: number, ...List]

export interface UploadEvents {
  'on-list-change': List
  'on-choose-complete': List
  'on-choose-fail': [failure: unknown]
  'on-exceed': [file: Media, ...List]
  'on-oversize': [file: Media, ...List]
  'on-progress': [report: { progress: number }, ...Item]
  'on-success': [answer: UploadAnswer, ...Item]
  'on-error': [failure: UploadFailure, ...Item]
  'on-change': [result: UploadReply | UploadFailure, ...Item]
  'on-uploaded': List
  'on-remove': Item
  'on-preview': [url: string, ...List]
  'on-copy-debug': [copy: { src: string; dest: string }]
}
