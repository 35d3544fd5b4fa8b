type Speaker = (value: unknown, name: string) => unknown

const isEmptyList = (value: unknown) => Array.isArray(value) && !value.length
const speaker = (speak: Speaker) => speak

/**
 * The company's server was written in another language and says the same in more than one manner. Any journey shows what
 * the app makes of it: `ANSWERS=numbers,text,dates,names npm test -- leave`.
 */
const manners = {
  /** Numbers and flags as texts. */
  numbers: speaker(value => (typeof value === 'number' ? String(value) : value)),
  /** Empty lists as `null`, or as a text. */
  null: speaker(value => (isEmptyList(value) ? null : value)),
  text: speaker(value => (isEmptyList(value) ? '' : value)),
  /** No time as the year 0 of a database. */
  dates: speaker((value, name) => ((value === null || value === '') && /time|date/i.test(name) ? '0000-00-00 00:00:00' : value)),
  /** Without the name of somebody who was deleted since. */
  names: speaker(value => (value === '许文静' ? null : value)),
}

export type Manner = keyof typeof manners

/** The manners of all answers, unless a journey takes others. */
export const usualManners = (process.env.ANSWERS ? process.env.ANSWERS.split(',') : []) as Manner[]

/** The envelope around the data is the same in all of them. */
export const inManners = <Answer extends { data?: unknown }>(answer: Answer, chosen: readonly Manner[]): Answer => ({
  ...answer,
  ...JSON.parse(JSON.stringify({ data: answer.data }), (name, value) =>
    // What one manner has said, another doesn't say again.
    chosen.reduce((said, manner) => (said === value ? manners[manner](said, name) : said), value)),
})
