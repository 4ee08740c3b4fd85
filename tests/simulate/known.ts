/** What the app still does wrong, by the beginning of the finding. A mended fault loses its line. */
const knownFaults: readonly string[] = []

export const isKnown = (finding: string) => knownFaults.some((name) => finding.startsWith(name))
