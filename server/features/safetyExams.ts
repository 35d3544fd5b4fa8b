/*
 * Gives out a safety exam, grades it and records who has passed, for signed-in users and, on the
 * public routes, for somebody known by a site entry. giveOut stores an attempt that counts as
 * failed and sends its id with the paper. handIn takes that id back, writes the score and, on a
 * pass, moves a waiting site entry on from pending 1 to 2. From then on mustTakeExam finds the
 * passed attempt and asks for no other in that project.
 */
import { post, publicPost, type Feature } from '../feature'
import type { Params } from '../params'
import { Refusal } from '../refusal'
import { one, type State } from '../state'
import { WORD_TYPE, wordFile } from '../word'
import { keepFile } from './files'
import { ownPerson, type Person } from './people'

declare module '../state' {
  interface State { examAttempts: ExamAttempt[] }
}

/** A paper that somebody was given, and what became of it. */
interface ExamAttempt {
  id: number
  personId: number
  projectId: number
  score: number
  isPassed: boolean
}

/**
 * With five questions of 20 points, four right answers make 80 and pass, while three make 60 and
 * fail.
 */
const PASS_MARK = 80

const Type = { single: 1, multiple: 2, judge: 3 } as const

/** Written by different people, as papers are. */
const questions = [
  {
    id: 301, question_type: Type.single, sort: 2, score: 20, content: '二、进入施工现场必须佩戴什么？',
    options: ['A、安全帽', 'B、遮阳帽', 'C、草帽'], right: ['A'],
  },
  {
    id: 302, question_type: Type.judge, sort: 1, score: 20, content: '1. 酒后可以进入施工现场作业。',
    options: [], right: ['错'],
  },
  {
    id: 303, question_type: Type.multiple, sort: 3, score: 20, content: '3、高处作业前应检查哪些用品？',
    options: ['A. 安全带', 'B. 防滑鞋', 'C. 手机', 'D. 安全绳'], right: ['A', 'B', 'D'],
  },
  {
    id: 304, question_type: Type.single, sort: 4, score: 20, content: '2.5米深的基坑应当怎样上下？',
    options: ['A,走专用梯道', 'B,攀爬支撑', 'C,直接跳下'], right: ['A'],
  },
  {
    id: 305, question_type: Type.judge, sort: 5, score: 20, content: '发现配电箱漏电，应立即报告并由电工处理。',
    options: ['A.对', 'B.错'], right: ['A'],
  },
]

export const safetyExams: Feature = {
  tables: ['examAttempts'],

  seed(state, { housing, managerOnSite, foremanOnSite, workerOnSite, guestOnSite, applicant }) {
    // The approval only begins after the exam.
    for (const { id: personId } of [managerOnSite, foremanOnSite, workerOnSite, guestOnSite, applicant]) {
      // mustTakeExam reads isPassed and not the score, so 92 may stand here although grading moves
      // in steps of 20.
      state.add(state.examAttempts, { personId, projectId: housing.id, score: 92, isPassed: true })
    }
  },

  operations: [
    post('v5/exam/entry-exam-gate', ({ state, user, person, params }) => {
      // Without person_id the question is about the caller's current person.
      const examinee = ownPerson(state, user, params.number('person_id', person.id))
      return { need_exam: mustTakeExam(state, examinee, params.number('project_id')) ? 1 : 0 }
    }),

    post('v5/exam/paper-get', ({ state, user, person, params }) =>
      giveOut(state, ownPerson(state, user, params.number('person_id', person.id)), params.number('project_id'))),
    post('v5/exam/submit', ({ state, user, params }) => {
      const attempt = one(state.examAttempts, params.number('record_id'))
      // The result is dropped: the call stands here to check the attempt's person against the user
      // before anything is graded.
      ownPerson(state, user, attempt.personId)
      return handIn(state, attempt, params)
    }),

    publicPost('v5/labor-entry/exam-paper', ({ state, params }) => {
      const { personId, pending } = one(state.siteEntries, params.number('entry_id'))
      // pending 1 is the stage in which the exam is due; handIn moves the entry to 2, after which
      // no paper is given out here.
      if (pending !== 1) throw new Refusal('该登记无需考试')
      const person = one(state.persons, personId)
      return giveOut(state, person, person.projectId)
    }),
    publicPost('v5/labor-entry/exam-submit', ({ state, params }) => {
      const attempt = one(state.examAttempts, params.number('record_id'))
      // Two ids are sent, and they must lead to the same person. Otherwise one entry could hand in
      // the attempt of another.
      if (one(state.siteEntries, params.number('entry_id')).personId !== attempt.personId) throw new Refusal('试卷记录不存在')
      return handIn(state, attempt, params)
    }),
  ],
}

/**
 * Project 0 is ruled out first, so it is never looked up. One pass in the same project is enough;
 * failed attempts and passes in other projects don't count.
 */
export const mustTakeExam = (state: State, { id, projectId: own }: Person, projectId = own) =>
  projectId !== 0 && one(state.projects, projectId).needsExam && !state.examAttempts.some(attempt =>
    attempt.personId === id && attempt.projectId === projectId && attempt.isPassed)

/**
 * A new attempt is stored at each call, so whoever asks twice has two records, and the record_id
 * decides which one is graded. The right answers are blanked in copies of the questions; the
 * originals keep them for grading.
 */
function giveOut(state: State, { id: personId }: Person, projectId: number) {
  const { id } = state.add(state.examAttempts, { personId, projectId, score: 0, isPassed: false })
  return { record_id: id, questions: questions.map(question => ({ ...question, right: undefined })) }
}

async function handIn(state: State, attempt: ExamAttempt, params: Params) {
  // Ids are turned into numbers so that '301' finds question 301. If a question is answered twice
  // the later answer holds, and ids that aren't on the paper are ignored.
  const given = new Map(params.list<{ question_id: number; answer: string[] }>('answers')
    .map(({ question_id, answer }) => [Number(question_id), answer.join('、')]))
  // Answers are compared as joined text, without part marks. For question 303 the text is 'A、B、D':
  // that earns 20, and 'A、B' earns 0.
  const graded = questions.map(({ id, content, score, right }) => {
    const answer = given.get(id)
    // Catches a missing question as well as an empty list, which joins to ''. It throws before the
    // attempt is touched, so an incomplete paper leaves score and entry as they were.
    if (!answer) throw new Refusal('请完成全部题目')
    return { content, answer, right: right.join('、'), score: answer === right.join('、') ? score : 0 }
  })
  attempt.score = graded.reduce((sum, { score }) => sum + score, 0)
  attempt.isPassed = attempt.score >= PASS_MARK

  // The approval begins by itself.
  const entry = state.siteEntries.find(({ personId }) => personId === attempt.personId)
  // Somebody without an entry still gets a result, and an entry that has left stage 1 is not set
  // back to 2.
  if (attempt.isPassed && entry?.pending === 1) entry.pending = 2

  // Two lines for each question: its text, then what was answered, what is right and the points.
  const lines = graded.flatMap(({ content, answer, right, score }) => [content, `答：${answer}，正确答案：${right}，得分：${score}`])
  const sheet = await wordFile(`安全考试答题卡（${attempt.score}分）`, lines)
  return {
    pass_status: attempt.isPassed ? 1 : 0,
    score: attempt.score,
    answer_file_url: keepFile(state, sheet, WORD_TYPE, 'answers.docx').url,
  }
}
