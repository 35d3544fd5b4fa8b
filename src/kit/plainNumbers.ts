/** "１２。５" as "12.5". */
export const plainNumber = (text: string) => text.normalize('NFKC').replace(/。/g, '.')

/**
 * Chinese keyboards write "１２。５" where a number is asked for. Fields drop what they don't know, and of 12。5 tons they
 * would keep 125.
 */
export function readPlainNumbers() {
  document.addEventListener('input', event => {
    const input = event.target as HTMLInputElement
    const isForFigures = input.type === 'tel' || ['decimal', 'numeric'].includes(input.inputMode)
    if (!isForFigures || (event as InputEvent).isComposing) return
    const plain = plainNumber(input.value)
    if (plain === input.value) return
    const caret = input.selectionEnd
    input.value = plain
    input.setSelectionRange(caret, caret)
  }, true)
  // The fields of tables hear nothing more of a text once its keyboard has finished it.
  document.addEventListener('compositionend', ({ target }) => {
    if (target instanceof HTMLInputElement) target.dispatchEvent(new Event('input', { bubbles: true }))
  }, true)
}
