import { listOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { busy } from '@/common/busy'
import { p } from '@/common/p'
import { removeLocalFiles } from '@/components/upload/localFile'
import { photographPart } from '@/components/upload/photographPart'
import { sendFile, type UploadReply } from '@/components/upload/sendFile'

/** What the server can find on a photo: rebar ends, pipes and the like. */
export interface ObjectModel {
  id: Id
  name: string
}

export interface CountReport {
  total_rectangles: number
  /** 1 where the model measures what it finds. */
  show_diameter: number
  diameter_stats?: { average?: Numeric; min?: Numeric; max?: Numeric } | null
  /** The photo with the server's marks: an address or the picture itself. There may be none, as where nothing was found. */
  report_url_base64?: string | null
}

export const listObjectModels = async () => listOf(await api.annotatorModeType<ObjectModel[]>())

const PHOTO = {
  width: 1280,
  height: 1280,
  quality: 0.8,
  refuse: (name: string) => !/\.jpe?g$/i.test(name) && '不支持jpg/jpeg以外的图片格式',
  mostBytes: 2_097_152,
  tooLarge: '图片不能超过 2MB',
}

/** Has the server count on a photo of the user's choice; whatever comes between, the user has been told. */
export async function countOnPhoto(model?: ObjectModel) {
  const photo = await photographPart(PHOTO)
  if (!photo) return
  const upload = sendFile(photo, { url: api.xfile_upload(), token: 'form', signed: true })
  const reply = await busy(upload.result, '上传中...').catch(() => undefined)
  removeLocalFiles([photo])
  const xfileid = reply?.accepted && reply.answer?.data?.xfileid
  if (!xfileid) return void p.t(reasonOf(reply))

  const { data } = await busy(api.annotatorRebarReport<CountReport | null>({ xfileid, mode_type: model?.id ?? '' }), '识别中...')
  if (data?.total_rectangles === undefined) return void p.t('识别失败，请重试')
  return data
}

function reasonOf(reply?: UploadReply) {
  if (!reply) return '上传失败'
  if (reply.statusCode !== 200) return `服务器返回错误-${reply.statusCode}`
  if (!reply.answer) return '返回格式不是JSON'
  return [1002, 1003].includes(reply.answer.status) ? '登录过期，请重新登录' : reply.answer.message || '上传失败'
}
