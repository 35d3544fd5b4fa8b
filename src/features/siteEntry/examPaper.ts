import type { Id, Numeric } from '@/common/answers'
import { numberOf, textOf } from './siteCode'

export interface ServerQuestion {
  id: Id
  question_type?: Numeric
  sort?: Numeric
  score?: Numeric
  content?: string
  options?: (string | null)[] | null
}

type Kind = 'single' | 'multiple' | 'judge'

export interface Question {
  id: Id
  type: Kind
  typeName: string
  score?: Numeric
  title: string
  options: { label: string; text: string }[]
}

/** The labels chosen for each question of a paper, in the order of choosing. */
export type Answers = string[][]
/** The chosen labels by question, for another paper that may share some of them. */
export type KeptAnswers = Record<string, string[]>

const kinds: Record<number, [Kind, string]> = { 1: ['single', '单选题'], 2: ['multiple', '多选题'], 3: ['judge', '判断题'] }

/** The paper's own number, unless the question begins with a quantity such as 2.5. */
const OWN_NUMBER = /^(?:[0-9]+|[一二三四五六七八九十百零]+)[、.．](?![0-9])\s*/
const LETTERED = /^([A-Za-z])[、,.．]\s*([^]*)$/

function titleOf(content?: string) {
  const title = textOf(content)
  return title.replace(OWN_NUMBER, '') || title
}

function optionOf(option: string) {
  const [, letter, text] = option.match(LETTERED) ?? []
  return letter ? { label: letter.toUpperCase(), text: text! } : { label: option, text: option }
}

const YES_OR_NO = ['对', '错'].map(optionOf)

/** The questions in their order, as they are shown. */
export const questionsOf = (questions?: ServerQuestion[] | null): Question[] =>
  [...questions ?? []].sort((a, b) => numberOf(a.sort) - numberOf(b.sort)).map(({ id, question_type, score, content, options }) => {
    const [type, typeName] = kinds[Number(question_type)] ?? kinds[1]!
    const given = (options ?? []).map(textOf).filter(Boolean).map(optionOf)
    return { id, type, typeName, score, title: titleOf(content), options: given.length || type !== 'judge' ? given : YES_OR_NO }
  })

/** An option without a letter of its own is its own label. */
export const optionText = ({ type }: Question, { label, text }: Question['options'][number], index: number) =>
  (type === 'judge' ? `${index + 1}. ${text}` : label === text ? text : `${label}. ${text}`)

export function choose({ type }: Question, chosen: string[], label: string) {
  if (type !== 'multiple') return [label]
  return chosen.includes(label) ? chosen.filter(other => other !== label) : [...chosen, label]
}

export const keepAnswers = (questions: Question[], answers: Answers): KeptAnswers =>
  Object.fromEntries(questions.flatMap(({ id }, index) => (answers[index]?.length ? [[id, answers[index]]] : [])))

/** Of earlier answers those that the paper still offers. */
export const restoreAnswers = (questions: Question[], kept: KeptAnswers = {}): Answers => questions.map(({ id, options }) =>
  (kept[id] ?? []).filter(label => options.some(option => option.label === label)))

/** What is handed in: letters stand in their order. */
export const answersToSend = (questions: Question[], answers: Answers) => questions.map(({ id, type }, index) => ({
  question_id: id,
  answer: type === 'judge' ? [...answers[index]!] : [...answers[index]!].sort(),
}))
