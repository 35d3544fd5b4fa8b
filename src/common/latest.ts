/**
 * Latest wins: each `start()` makes all earlier ones stale, so that a late answer never overwrites a newer choice.
 *
 *     const isCurrent = loads.start()
 *     const { data } = await api.list(…)
 *     if (isCurrent()) rows.value = data
 */
export function latest() {
  let turn = 0
  const isStillAt = (started: number) => () => started === turn
  return {
    start: () => isStillAt(++turn),
    /** Watches the current turn without starting a new one. */
    current: () => isStillAt(turn),
    drop: () => void turn++,
  }
}
