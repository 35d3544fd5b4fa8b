export const wait = (ms: number) => new Promise<void>(resolve => { setTimeout(resolve, ms) })

/** However often it is tapped, the action runs once at a time. */
export function once<A extends unknown[]>(action: (...args: A) => Promise<unknown>) {
  let running = false
  return async (...args: A) => {
    if (running) return
    running = true
    try {
      await action(...args)
    } finally {
      running = false
    }
  }
}

/** Whoever asks while an answer is on its way gets the same one. */
export function shared<T>(ask: () => Promise<T>) {
  let running: Promise<T> | undefined
  return () => running ??= ask().finally(() => { running = undefined })
}

/** Settles as `work` does; when that takes longer than `ms`, fails with `message`, and a late result is ignored. */
export function withTimeout<T>(work: Promise<T>, ms: number, message: string): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(message)), ms)
    work.finally(() => clearTimeout(timer)).then(resolve, reject)
  })
}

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
