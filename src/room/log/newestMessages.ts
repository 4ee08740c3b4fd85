const fewest = 500
const atOnce = 100

/**
 * Returns the newest 500 to 599 messages of a log, or all if there are fewer. Old ones are removed
 * 100 at a time: `useNewestMessage` notices new messages only if they change the log's height.
 */
export const newestMessages = <Line>(lines: readonly Line[]) =>
  lines.slice(Math.max(0, Math.floor((lines.length - fewest) / atOnce) * atOnce))
