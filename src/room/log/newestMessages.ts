const fewest = 500
const atOnce = 100

/**
 * Returns the newest messages of a log, at least 500. Old ones are removed 100 at a time:
 * `useNewestMessage` notices new messages only if they change the log's height.
 */
export const newestMessages = <Line>(lines: readonly Line[]) =>
  lines.slice(Math.max(0, Math.floor((lines.length - fewest) / atOnce) * atOnce))
