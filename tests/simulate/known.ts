/** Rules that the app still breaks, by the beginning of their names. Each mended fault takes its line away. */
const known: readonly string[] = []

export const isKnown = (rule: string) => known.some((name) => rule.startsWith(name))
