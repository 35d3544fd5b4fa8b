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
