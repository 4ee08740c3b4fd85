/** Known faults, by the first words of their finding. Delete a row when its fault is fixed. */
const knownFaults: readonly string[] = []

export const isKnown = (finding: string) => knownFaults.some((name) => finding.startsWith(name))
