/** What an element scrolls with; the root where nothing scrolls. */
export function scrollingParent(element: Element): Element {
  const parent = element.parentElement
  if (!parent || /auto|scroll/.test(getComputedStyle(element).overflowY)) return element
  return scrollingParent(parent)
}
