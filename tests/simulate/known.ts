/** What the app still does wrong, by the beginning of the finding. A mended fault loses its line. */
const known: readonly string[] = []

export const isKnown = (finding: string) => known.some((name) => finding.startsWith(name))
