import { expect, it } from 'vitest'
import { answersToSend, choose, keepAnswers, questionsOf, restoreAnswers } from './examPaper'

const ask = (question: object) => questionsOf([{ id: 1, ...question }])[0]!

it.each([
  ['十二、戴好安全帽', '戴好安全帽'],
  ['12． 戴好安全帽', '戴好安全帽'],
  ['1.5米以上为高处作业', '1.5米以上为高处作业'],
  ['10.2 条', '10.2 条'],
  [' 3、', '3、'],
  ['三人以上作业', '三人以上作业'],
])('replaces the paper\'s own number: %s', (content, title) => {
  expect(ask({ content }).title).toBe(title)
})

it('reads options however they are lettered', () => {
  expect(ask({ question_type: '2', options: ['a、安全带', ' B. 绳', 'C，手机', '', null, 'Dach'] })).toMatchObject({
    type: 'multiple',
    options: [{ label: 'A', text: '安全带' }, { label: 'B', text: '绳' }, { label: 'C，手机' }, { label: 'Dach' }],
  })
  expect(ask({ question_type: 3, options: [''] }).options.map(({ label }) => label)).toEqual(['对', '错'])
  expect(ask({ question_type: 3, options: ['A.对', 'B.错'] }).options.map(({ label }) => label)).toEqual(['A', 'B'])
  expect(ask({ question_type: 9 })).toMatchObject({ type: 'single', typeName: '单选题', options: [] })
})

it('keeps answers as they were chosen, sends letters in their order, and restores what the next paper still offers', () => {
  const first = { id: 7, question_type: 2, sort: 2, options: ['A.1', 'B.2', 'C.3', 'D.4'] }
  const paper = questionsOf([first, { id: 8, question_type: 3, sort: 1 }])
  expect(paper.map(({ id }) => id)).toEqual([8, 7])

  const chosen = ['D', 'A', 'B', 'C', 'B'].reduce((answer, label) => choose(paper[1]!, answer, label), [] as string[])
  const answers = [choose(paper[0]!, ['对'], '错'), chosen]
  expect(answersToSend(paper, answers)).toEqual([{ question_id: 8, answer: ['错'] }, { question_id: 7, answer: ['A', 'C', 'D'] }])

  const kept = keepAnswers(paper, answers)
  expect(kept).toEqual({ 7: ['D', 'A', 'C'], 8: ['错'] })
  const next = questionsOf([{ ...first, options: ['A.1', 'C.3'] }, { id: 9, question_type: 1 }])
  expect(restoreAnswers(next, kept)).toEqual([[], ['A', 'C']])
})
