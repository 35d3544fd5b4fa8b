/** Pictures that make up a paragraph stand side by side, as Word shows them, and shrink rather than break the line. */
export function lineUpPictures(paper: HTMLElement) {
  for (const paragraph of paper.querySelectorAll('p')) {
    const pictures = [...paragraph.querySelectorAll('img, svg')]
    const boxes = pictures.map(picture => picture.closest<HTMLElement>('p div'))
    // A stamp that lies free over the text has a box without a width.
    const standInLine = boxes.every(box => box?.offsetWidth)
    if (pictures.length < 2 || paragraph.textContent?.trim() || !standInLine) continue

    for (const picture of pictures) {
      const { width, height } = picture.getBoundingClientRect()
      if (picture.tagName === 'svg') picture.setAttribute('viewBox', `0 0 ${width} ${height}`)
    }
    for (const box of boxes) box!.style.maxWidth = `${96 / pictures.length}%`
    paragraph.classList.add('pictures')
  }
}

/** A picture alone in its line shrinks as a whole. */
export function shrinkPictures(paper: HTMLElement) {
  for (const box of paper.querySelectorAll<HTMLElement>('p:not(.pictures) div')) {
    const room = box.closest('p')!.clientWidth
    if (box.offsetWidth > room) box.style.zoom = String(room / box.offsetWidth)
  }
}
