const KEYWORDS = ['外出', '出差', '外勤', '公干', '外派', '异地办公']

/** Whether remarks or kinds of work tell of a day away from the site. */
export const hasOutsideWorkKeyword = (texts: readonly unknown[]) =>
  texts.some(text => KEYWORDS.some(keyword => String(text ?? '').includes(keyword)))
