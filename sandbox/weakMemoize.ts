/**
 * Memoizes `make` by its argument, a player or a room: it runs once for each. The WeakMap lets go of
 * the value together with the player or room.
 */
export function weakMemoize<Owner extends object, Value>(
  make: (owner: Owner) => Value,
): (owner: Owner) => Value {
  const values = new WeakMap<Owner, Value>()
  return (owner) => {
    const value = values.get(owner) ?? make(owner)
    values.set(owner, value)
    return value
  }
}
