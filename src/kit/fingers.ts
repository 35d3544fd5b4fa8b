/** Where one or two fingers are on an element: the middle between them, and how far they are apart. */
export function readFingers({ touches, timeStamp }: TouchEvent, element: HTMLElement) {
  const [first, second = first] = [...touches] as [Touch, Touch?]
  const { left, top } = element.getBoundingClientRect()
  return {
    x: (first.clientX + second.clientX) / 2 - left,
    y: (first.clientY + second.clientY) / 2 - top,
    distance: Math.hypot(first.clientX - second.clientX, first.clientY - second.clientY),
    time: timeStamp,
  }
}
