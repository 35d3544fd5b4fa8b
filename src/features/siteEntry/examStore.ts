import type { Numeric } from '@/common/answers'
import { storage } from '@/kit/storage'
import type { KeptAnswers } from './examPaper'

export interface ExamResult {
  passed: boolean
  score?: Numeric
  /** The graded answer sheet; empty when there is none. */
  fileUrl: string
}

const FAILED = 'exam_fail_answers'
const RESULT = 'exam_result'
const DRAFT = 'exam_draft'

type ByExam = Record<string, KeptAnswers>

/** The answers with which an exam was failed last. */
export const failedAnswers = (exam: string) => storage.get<ByExam>(FAILED)?.[exam]

/** A pass leaves nothing to keep. */
export function keepFailedAnswers(exam: string, answers?: KeptAnswers) {
  if (exam) storage.set(FAILED, { ...storage.get<ByExam>(FAILED), [exam]: answers })
}

export const examResult = () => storage.get<ExamResult>(RESULT)
export const keepExamResult = (result: ExamResult) => storage.set(RESULT, result)
export const forgetExamResult = () => storage.remove(RESULT)

interface ExamDraft {
  exam: string
  answers: KeptAnswers
}

/** Answers that haven't been handed in outlast the app. */
export const examDraft = {
  get: (exam: string) => {
    const draft = storage.get<ExamDraft>(DRAFT)
    return draft?.exam === exam ? draft.answers : undefined
  },
  set: (exam: string, answers: KeptAnswers) => storage.set(DRAFT, { exam, answers }),
  remove: () => storage.remove(DRAFT),
}
