const length = 2

/** The numbers last searched for, the newest first; a known one keeps its place. */
export const addToHistory = (history: readonly string[], number: string): string[] =>
  history.includes(number) ? [...history] : [number, ...history].slice(0, length)
