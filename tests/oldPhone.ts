/** Takes away what browsers learned after the oldest phones that the app serves, so that every journey shows what it lacks. */
export function lackOfOldPhones() {
  const newer: [object, string][] = [
    [Array, 'fromAsync'],
    [Array.prototype, 'at findLast findLastIndex toReversed toSorted toSpliced with'],
    [String.prototype, 'at isWellFormed replaceAll toWellFormed'],
    [Object, 'groupBy hasOwn'],
    [Map, 'groupBy'],
    [Set.prototype, 'difference intersection isDisjointFrom isSubsetOf isSupersetOf symmetricDifference union'],
    [Promise, 'any try withResolvers'],
    [URL, 'canParse parse'],
    [AbortSignal, 'any timeout'],
    [Element.prototype, 'checkVisibility replaceChildren'],
    [Crypto.prototype, 'randomUUID'],
    [globalThis, 'AggregateError Iterator WeakRef scheduler structuredClone'],
  ]
  for (const [owner, names] of newer) {
    for (const name of names.split(' ')) delete (owner as Record<string, unknown>)[name]
  }
}
