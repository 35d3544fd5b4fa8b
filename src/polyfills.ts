/** What the app uses and the oldest phones named in package.json lack. */
if (!Object.hasOwn) {
  Object.hasOwn = (record, name) => Object.prototype.hasOwnProperty.call(record, name)
}

for (const { prototype } of [Array, String]) {
  if ('at' in prototype) continue
  Object.defineProperty(prototype, 'at', {
    value(this: ArrayLike<unknown>, index: number) {
      return this[index < 0 ? this.length + index : index]
    },
    configurable: true,
    writable: true,
  })
}
