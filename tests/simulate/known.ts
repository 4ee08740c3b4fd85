/** First words of the findings that are known faults. Delete a row when its fault is fixed. */
const knownFaults: readonly string[] = []

export const isKnown = (finding: string) => knownFaults.some((name) => finding.startsWith(name))
