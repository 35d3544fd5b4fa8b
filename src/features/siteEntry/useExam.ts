import { computed, ref, watch } from 'vue'
import { busy } from '@/common/busy'
import { p } from '@/common/p'
import { once } from '@/common/timing'
import { useRecord } from '@/common/useRecord'
import { thisPage } from '@/kit/pages'
import { endEntryExam, knownIds } from './entryStore'
import { examKey, handInPaper, isEntryExam, readPaper, type ExamSetting } from './exam'
import { choose, keepAnswers, restoreAnswers, type Answers } from './examPaper'
import { examDraft, failedAnswers, keepExamResult, keepFailedAnswers, type ExamResult } from './examStore'

/** Nobody has read a question sooner: the second half of a double tap was meant for the one before. */
const READ_MS = 500

/** An exam, question by question. */
export function useExam(setting: ExamSetting) {
  const exam = examKey(setting)
  const { record: paper, hasFailed, load } = useRecord(() => readPaper(setting), { reloads: 'never' })
  const questions = computed(() => paper.value?.questions ?? [])
  const currentIndex = ref(0)
  const answers = ref<Answers>([])
  const question = computed(() => questions.value[currentIndex.value])
  const isLast = computed(() => currentIndex.value === questions.value.length - 1)
  let readFrom = 0
  watch(currentIndex, () => { readFrom = performance.now() + READ_MS })

  const firstOpen = () => answers.value.findIndex(answer => !answer.length)

  watch(questions, list => {
    const draft = examDraft.get(exam)
    answers.value = restoreAnswers(list, draft ?? failedAnswers(exam))
    if (draft) currentIndex.value = firstOpen() < 0 ? list.length - 1 : firstOpen()
  })

  function select(label: string) {
    readFrom = 0
    answers.value[currentIndex.value] = choose(question.value!, answers.value[currentIndex.value]!, label)
    examDraft.set(exam, keepAnswers(questions.value, answers.value))
  }

  function next() {
    if (performance.now() < readFrom) return
    if (!answers.value[currentIndex.value]?.length) return p.t('请先选择答案')
    if (isLast.value) return handIn()
    currentIndex.value++
  }

  /** A paper is graded once, though the page that tells the result may not open at once. */
  let graded: ExamResult | undefined

  const handIn = once(async () => {
    const open = firstOpen()
    if (open >= 0) {
      currentIndex.value = open
      return p.t(`请完成第${open + 1}题`)
    }
    if (!paper.value!.recordId) return p.t('试卷记录不存在')
    // Whoever presses back meanwhile is told the result all the same.
    const page = thisPage()
    const result = graded ??= await busy(handInPaper(setting, paper.value!, answers.value), '交卷中...')
    keepFailedAnswers(exam, result.passed ? undefined : keepAnswers(questions.value, answers.value))
    examDraft.remove()
    keepExamResult(result)
    if (result.passed) endEntryExam(Number(setting.entry_id))
    const { entry_id, company_id } = setting
    const ids = isEntryExam(setting) ? knownIds({ entry_id, company_id }) : {}
    await page.goOn('/pages/user/login/exam/result', { passed: result.passed ? 1 : 0, ...ids })
  })

  return {
    questions, question, currentIndex, isLast, hasFailed, load, select, next,
    isEmpty: computed(() => paper.value?.questions.length === 0),
    chosen: computed(() => answers.value[currentIndex.value] ?? []),
    previous: () => { currentIndex.value-- },
  }
}
