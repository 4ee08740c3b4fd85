/**
 * Returns a function that runs `make` once for each player or room, and then returns the same value
 * again. The value is deleted together with the player or room.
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
