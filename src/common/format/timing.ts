/** Of a burst of calls only the last one runs, once `wait` ms have passed without another. */
export function debounce<This, A extends unknown[]>(fn: (this: This, ...args: A) => unknown, wait?: number) {
  let timer: ReturnType<typeof setTimeout> | undefined
  return function (this: This, ...args: A) {
    clearTimeout(timer)
    timer = setTimeout(() => fn.apply(this, args), wait || 300)
  }
}

/** Runs on each tap that follows another within `ms`. */
export function useDoubleClick<A extends unknown[]>(fn: (...args: A) => unknown, ms = 300) {
  let last = -Infinity
  return (...args: A) => {
    const isDouble = Date.now() - last <= ms
    last = Date.now()
    if (isDouble) fn(...args)
  }
}
