/**
 * What the servers keep for each player, or each room: made when somebody asks for it first, and gone
 * with its owner.
 */
export function keptFor<Owner extends object, Kept>(
  make: (owner: Owner) => Kept,
): (owner: Owner) => Kept {
  const all = new WeakMap<Owner, Kept>()
  return (owner) => {
    const kept = all.get(owner) ?? make(owner)
    all.set(owner, kept)
    return kept
  }
}
