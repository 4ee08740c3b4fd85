/** A number from 0 up to but not including 1, like `Math.random`. */
export type Random = () => number

export const oneOf = <T>(list: readonly T[], random: Random): T =>
  list[Math.floor(random() * list.length)]

export const shuffled = <T>(list: readonly T[], random: Random): T[] =>
  list
    .map((item) => ({ item, order: random() }))
    .sort((a, b) => a.order - b.order)
    .map(({ item }) => item)
