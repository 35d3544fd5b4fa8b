/** The editing engine calls it, and the oldest phones lack it. */
if (!('findLast' in Array.prototype)) {
  Object.defineProperty(Array.prototype, 'findLast', {
    value<T>(this: T[], matches: (item: T, index: number, list: T[]) => unknown) {
      for (let index = this.length - 1; index >= 0; index--) {
        if (matches(this[index]!, index, this)) return this[index]
      }
      return undefined
    },
    configurable: true,
    writable: true,
  })
}
