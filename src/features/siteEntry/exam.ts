import { recordOf, settingsOf, type Id, type Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { p } from '@/common/p'
import { companyId, storedUser, type UserRecord } from '@/features/account/userRecord'
import { answersToSend, questionsOf, type Answers, type Question, type ServerQuestion } from './examPaper'
import { knownIds } from './entryStore'

/** Whose exam it is: that of a site entry (`entry_id`), or of the user's project. */
export interface ExamSetting {
  paper_id?: Id
  entry_id?: Id
  company_id?: Id
}

interface PaperAnswer {
  record_id?: Id
  questions?: ServerQuestion[] | null
}

interface GradedAnswer {
  pass_status?: Numeric
  score?: Numeric
  answer_file_url?: string
}

export interface Paper {
  recordId: string
  questions: Question[]
}

export const isEntryExam = ({ entry_id }: ExamSetting) => Number(entry_id) > 0

/** Whose answers are kept: those of a registration, as many may use one phone, or of the user; empty when nobody is known. */
export const examKey = (setting: ExamSetting) =>
  (isEntryExam(setting) ? `entry ${setting.entry_id}` : String(storedUser()?.org_self_person_id || ''))

export async function readPaper(setting: ExamSetting): Promise<Paper> {
  const { record_id, questions } = recordOf(await (isEntryExam(setting) ? askForEntry(setting) : askForProject(setting)))
  return { recordId: String(record_id ?? ''), questions: questionsOf(questions) }
}

const askForEntry = ({ entry_id, company_id }: ExamSetting) =>
  api.laborEntryExamPaper<PaperAnswer>(knownIds({ entry_id, company_id }))

function askForProject({ paper_id }: ExamSetting) {
  const user: Partial<UserRecord> = storedUser() ?? {}
  const place = { company_id: companyId(user), project_id: user.project_id }
  if (!place.company_id || !place.project_id) {
    p.t('缺少公司或项目信息')
    throw new Error('缺少公司或项目信息')
  }
  return api.examPaperGet<PaperAnswer>({ ...place, ...knownIds({ person_id: user.org_self_person_id, paper_id }) })
}

/** The server grades the paper; whoever isn't told to have passed has failed. */
export async function handInPaper(setting: ExamSetting, { recordId, questions }: Paper, answers: Answers) {
  const paper = { record_id: recordId, answers: answersToSend(questions, answers) }
  const { pass_status, score, answer_file_url } = settingsOf(await (isEntryExam(setting)
    ? api.laborEntryExamSubmit<GradedAnswer>({ ...paper, entry_id: Number(setting.entry_id) })
    : api.examSubmit<GradedAnswer>(paper)))
  return { passed: Number(pass_status) === 1, score, fileUrl: answer_file_url ?? '' }
}
