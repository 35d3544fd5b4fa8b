const justifyNames: Record<string, string> = {
  start: 'flex-start',
  left: 'flex-start',
  end: 'flex-end',
  right: 'flex-end',
  around: 'space-around',
  between: 'space-between',
}
const alignNames: Record<string, string> = { top: 'flex-start', bottom: 'flex-end' }

/** The grid's words for where things stand, in CSS; other words are CSS already. */
export const flexPlace = (justify: string, align: string) => ({
  justifyContent: justifyNames[justify] ?? justify,
  alignItems: alignNames[align] ?? align,
})
