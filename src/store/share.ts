const isPlain = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype

/**
 * Returns the new value, but with the old objects for all parts that are equal. Polls repeat the
 * same data again and again: components must update only for what has changed.
 */
export const shareEqual = <T>(old: unknown, next: T): T => {
  if (Object.is(old, next)) return next
  if (Array.isArray(old) && Array.isArray(next)) {
    const shared = next.map((item, index) => shareEqual(old[index], item))
    const same = old.length === next.length && shared.every((item, i) => Object.is(item, old[i]))
    return (same ? old : shared) as T
  }
  if (isPlain(old) && isPlain(next)) {
    const names = Object.keys(next)
    const shared = Object.fromEntries(
      names.map((name) => [name, shareEqual(old[name], next[name])]),
    )
    const same =
      names.length === Object.keys(old).length &&
      names.every((name) => name in old && Object.is(shared[name], old[name]))
    return (same ? old : shared) as T
  }
  return next
}
