/** The texts of a journal, under the names that forms, drafts and the server share. */
export type TextField = 'Content' | 'MaterialEnter' | 'Question' | 'talk_content' | 'acceptance_record' | 'progress_description'

/** Its photos, films and recordings: what forms and drafts call each list, a stored journal, and a sent one. */
export const mediaLists = {
  workContentFiles: { stored: 'Substance_pic', sent: 'content_img' },
  completionFiles: { stored: 'Finish_pic', sent: 'material_enter_img' },
  problemFiles: { stored: 'Question_pic', sent: 'question_img' },
  preShiftAudio: { stored: 'Pre_shift_audio', sent: 'pre_shift_audio' },
  preShiftPic: { stored: 'Pre_shift_pic', sent: 'pre_shift_pic' },
  acceptanceFiles: { stored: 'Acceptance_pic', sent: 'acceptance_img' },
  progressFiles: { stored: 'Progress_pic', sent: 'progress_img' },
} as const
export type MediaList = keyof typeof mediaLists
export type StoredList = (typeof mediaLists)[MediaList]['stored']
export type SentList = (typeof mediaLists)[MediaList]['sent']

export type JournalType = 0 | 1 | 2 | 3

/** One heading of a journal with what stands below it. */
export interface Section {
  title: string
  /** What its text is called, where that isn't the title. */
  label?: string
  text: TextField
  /** In the empty text; otherwise it asks for the label. */
  hint?: string
  media?: Exclude<MediaList, 'preShiftAudio'>
  recording?: 'preShiftAudio'
  /** What its photos show, where another section says it. */
  about?: TextField
  isRequired?: true
}

interface JournalKind {
  type: JournalType
  name: string
  sections: Section[]
}

/** All kinds in the order in which they are offered. Form, draft, checks, sending and details follow from this. */
export const journalKinds: readonly JournalKind[] = [
  {
    type: 1,
    name: '班前教育',
    sections: [
      { title: '工作内容', text: 'Content' },
      {
        title: '班前讲话内容',
        text: 'talk_content',
        hint: '识别结果可编辑，也可手填后提交',
        recording: 'preShiftAudio',
        media: 'preShiftPic',
        about: 'Content',
        isRequired: true,
      },
    ],
  },
  {
    type: 0,
    name: '日常巡检',
    sections: [
      { title: '工作内容', text: 'Content', media: 'workContentFiles' },
      { title: '完成情况', text: 'MaterialEnter', media: 'completionFiles' },
      { title: '存在问题', text: 'Question', media: 'problemFiles' },
    ],
  },
  {
    type: 2,
    name: '今日验收',
    sections: [{ title: '验收情况', label: '验收记录', text: 'acceptance_record', media: 'acceptanceFiles', isRequired: true }],
  },
  {
    type: 3,
    name: '进度上报',
    sections: [{ title: '施工进度', label: '进度详细说明', text: 'progress_description', media: 'progressFiles', isRequired: true }],
  },
]

export const kindOf = (type: unknown) => journalKinds.find(kind => kind.type === Number(type))

export const kindName = (type: unknown) => kindOf(type)?.name ?? '工作日志'
