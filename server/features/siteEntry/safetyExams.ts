import { post, publicPost, type Feature } from '../../feature'
import type { Params } from '../../params'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { WORD_TYPE, wordFile } from '../../word'
import { keepFile } from '../account/files'
import { mainSeat, ownPerson, type Person } from '../account/people'
import { forcedPapers, paperFor } from '../entryExams/examPapers'
import { entryOf, tellDeciders } from './siteEntry'

declare module '../../state' {
  interface State { examAttempts: ExamAttempt[] }
}

/** A paper that somebody was given, and what became of it. */
interface ExamAttempt {
  id: number
  personId: number
  projectId: number
  paperId: number
  score: number
  isPassed: boolean
}

export const safetyExams: Feature = {
  admitsNewcomers: true,
  tables: ['examAttempts'],

  seed(state, { housing, managerOnSite, foremanOnSite, workerOnSite, guestOnSite, applicant }) {
    // The approval only begins after the exam.
    for (const { id: personId } of [managerOnSite, foremanOnSite, workerOnSite, guestOnSite, applicant]) {
      state.add(state.examAttempts, { personId, projectId: housing.id, paperId: state.examPapers[0]!.id, score: 92, isPassed: true })
    }
  },

  operations: [
    post('v5/exam/entry-exam-gate', ({ state, user, person, params }) => {
      const examinee = ownPerson(state, user, params.number('person_id', person.id))
      return { need_exam: mustTakeExam(state, examinee, params.number('project_id')) ? 1 : 0 }
    }),

    post('v5/exam/worker-exam-status', ({ state, person, params }) => {
      const taken = state.examAttempts.filter(({ personId, projectId, score }) =>
        personId === person.id && projectId === params.number('project_id') && score > 0).at(-1)
      if (!taken || (taken.isPassed && mustTakeExam(state, person))) return { has_exam: 0 }
      return { has_exam: 1, passed: taken.isPassed ? 1 : 0, score: taken.score, answer_file_url: '' }
    }),

    post('v5/exam/paper-get', ({ state, user, person, params }) => {
      const examinee = ownPerson(state, user, params.number('person_id', person.id))
      return giveOut(state, examinee, params.number('project_id'), params.number('paper_id', 0))
    }),
    post('v5/exam/submit', ({ state, user, params }) => {
      const attempt = one(state.examAttempts, params.number('record_id'))
      ownPerson(state, user, attempt.personId)
      return handIn(state, attempt, params)
    }),

    publicPost('v5/labor-entry/exam-paper', ({ state, params }) => {
      const { personId, pending } = one(state.siteEntries, params.number('entry_id'))
      if (pending !== 1) throw new Refusal('该登记无需考试')
      const person = one(state.persons, personId)
      return giveOut(state, person, person.projectId)
    }),
    publicPost('v5/labor-entry/exam-submit', ({ state, params }) => {
      const attempt = one(state.examAttempts, params.number('record_id'))
      if (one(state.siteEntries, params.number('entry_id')).personId !== attempt.personId) throw new Refusal('试卷记录不存在')
      return handIn(state, attempt, params)
    }),
  ],
}

/** Once for each project, and once more for a paper that everybody there must pass. */
export function mustTakeExam(state: State, person: Person, projectId = person.projectId) {
  if (!projectId) return false
  const passed = state.examAttempts.filter(attempt => attempt.personId === person.id && attempt.projectId === projectId && attempt.isPassed)
  return (one(state.projects, projectId).needsExam && !passed.length)
    || forcedPapers(state, person, projectId).some(paperId => !passed.some(attempt => attempt.paperId === paperId))
}

/** Why somebody may not work in their project yet; empty when nothing stands in the way. */
export function entryObstacle(state: State, person: Person) {
  if (entryOf(state, person)?.pending) return '您的入职手续尚未办完，暂时不能签到'
  return mustTakeExam(state, person) ? '您还没有通过本项目的安全考试，暂时不能签到' : ''
}

function giveOut(state: State, person: Person, projectId: number, paperId = 0) {
  const passed = state.examAttempts.filter(({ personId, isPassed }) => personId === person.id && isPassed)
  const forced = forcedPapers(state, person, projectId).find(paperId => !passed.some(attempt => attempt.paperId === paperId))
  const workType = entryOf(state, person)?.facts.work_type ?? mainSeat(state, person).position
  const wanted = paperId || forced
  const paper = wanted ? one(state.examPapers, wanted) : paperFor(state, projectId, workType)
  const { id } = state.add(state.examAttempts, { personId: person.id, projectId, paperId: paper.id, score: 0, isPassed: false })
  return { record_id: id, questions: paper.questions.map(question => ({ ...question, right: undefined })) }
}

async function handIn(state: State, attempt: ExamAttempt, params: Params) {
  const given = new Map(params.list<{ question_id: number; answer: string[] }>('answers')
    .map(({ question_id, answer }) => [Number(question_id), answer.join('、')]))
  const { questions, passScore } = one(state.examPapers, attempt.paperId)
  const graded = questions.map(({ id, content, score, right }) => {
    const answer = given.get(id)
    if (!answer) throw new Refusal('请完成全部题目')
    return { content, answer, right: right.join('、'), score: answer === right.join('、') ? score : 0 }
  })
  attempt.score = graded.reduce((sum, { score }) => sum + score, 0)
  attempt.isPassed = attempt.score >= passScore

  // The approval begins by itself.
  const entry = state.siteEntries.find(({ personId }) => personId === attempt.personId)
  if (attempt.isPassed && entry?.pending === 1) {
    entry.pending = 2
    tellDeciders(state, entry)
  }

  const lines = graded.flatMap(({ content, answer, right, score }) => [content, `答：${answer}，正确答案：${right}，得分：${score}`])
  const sheet = await wordFile(`安全考试答题卡（${attempt.score}分）`, lines)
  return {
    pass_status: attempt.isPassed ? 1 : 0,
    score: attempt.score,
    answer_file_url: keepFile(state, sheet, WORD_TYPE, 'answers.docx').url,
  }
}
