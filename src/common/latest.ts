/**
 * Latest wins: each `start()` makes all earlier ones stale, so that a late answer never overwrites a newer choice.
 *
 *     const isCurrent = loads.start()
 *     const { data } = await api.list(…)
 *     if (isCurrent()) rows.value = data
 */
export function latest() {
  let turn = 0
  let giveUp = () => {}
  const next = () => {
    giveUp()
    return ++turn
  }
  const isStillAt = (started: number) => () => started === turn
  return {
    start: () => isStillAt(next()),
    /** Watches the current turn without starting a new one. */
    current: () => isStillAt(turn),
    drop: () => void next(),
    /** The work of this turn; it fails at once when the next turn makes waiting for it pointless. */
    whileCurrent: <T>(work: Promise<T>) => Promise.race([work, new Promise<never>((_, reject) => { giveUp = reject })]),
  }
}
