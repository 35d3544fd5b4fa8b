import { recordOf, type Id, type Numeric } from '@/common/answers'
import { addOnce } from '@/common/addOnce'
import { api } from '@/common/api'
import { getImg } from '@/common/pictures'
import type { MediaItem } from '@/components/upload/mediaItem'
import { photoIds } from '@/components/upload/photos'
import { isStanding } from '@/features/approvalFlow/ownRequest'
import { readPlace, type Place } from '@/features/approvalFlow/place'
import { companyId, storedUser } from '@/features/account/userRecord'
import type { ChosenFlow } from '@/features/approvalFlow/tryFlow'
import { audienceFields, AudienceType, type Audience, type AudienceGroup } from './audience'
import { listNotices, pictureUrl, type StoredPicture } from './notices'

export interface NoticeForm extends Audience {
  title: string
  /** HTML. */
  content: string
  fileList: MediaItem[]
}

export const beginNotice = (): NoticeForm =>
  ({ title: '', content: '', type: AudienceType.everybody, deptGroups: [], selectUsers: [], fileList: [] })

interface StoredNotice {
  title?: string
  content?: string
  type?: Numeric
  deptGroups?: AudienceGroup[] | null
  selectUsers?: AudienceGroup[] | null
  file?: StoredPicture[] | null
}

/** One that is changed, or from which a new one starts. */
export async function readNoticeForm(id: Id): Promise<NoticeForm> {
  const { title = '', content = '', type, deptGroups, selectUsers, file } = recordOf(await api.noticeOne<StoredNotice>({ id }))
  return {
    title,
    content,
    type: (Number(type) || AudienceType.everybody) as AudienceType,
    deptGroups: (deptGroups ?? []).map(nameCompany),
    selectUsers: (selectUsers ?? []).map(group => ({ ...nameCompany(group), users: group.users?.map(personOf) })),
    fileList: (file ?? []).flatMap(picture => {
      const url = pictureUrl(picture)
      if (typeof picture === 'string' || !url) return []
      return { url: getImg(url), id: picture.xfileid || picture.xfileids || picture.id, type: 'image' }
    }),
  }
}

/** The server calls all companies alike. */
const nameCompany = (group: AudienceGroup): AudienceGroup =>
  (group.type === 'company' ? { ...group, name: storedUser()?.groupname || group.name } : group)

/** People come under two spellings. */
const personOf = (person: { id?: Id; ID?: Id; name?: string; Name?: string }) =>
  ({ id: person.id ?? person.ID ?? '', name: person.name || person.Name || '' })

/** The company or project in whose name the user writes. An administrator writes for the company. */
export async function readSender(): Promise<Place> {
  const user = storedUser()
  if (Number(user?.is_supper_manager) !== 1) return readPlace()
  return { id: user!.project_id || companyId(user!) || '', name: user!.groupname }
}

/** The editor leaves an empty line in an empty text. */
export const isBlank = (html: string) => !html || html === '<p><br></p>'

const fieldsOf = (form: NoticeForm, flow: ChosenFlow) => ({
  title: form.title,
  content: form.content,
  ...audienceFields(form),
  ...flow,
  xfileids: photoIds(form.fileList),
})

const changeNotice = (id: Id, fields: ReturnType<typeof fieldsOf>) => api.noticeAddPost({ ...fields, id: Number(id) })

export const addNotice = addOnce('公告', {
  toSend: fieldsOf,
  send: api.noticeAddPost,
  list: (_, page) => listNotices({ search: '', ...page }),
  counts: notice => isStanding(notice) && notice.name === storedUser()?.Name,
  showsEnough: true,
  change: ({ id }, fields) => changeNotice(id, fields),
})

export const sendNotice = (form: NoticeForm, flow: ChosenFlow, id?: Id) =>
  (id ? changeNotice(id, fieldsOf(form, flow)) : addNotice(form, flow))
