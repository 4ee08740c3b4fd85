const minKept = 500
const removedAtOnce = 100

/**
 * Returns the newest 500 to 599 messages of a log, or all if there are fewer. Old messages are
 * removed 100 at a time. If each new message replaced one old message, the log's height might not
 * change, and then `useScrollToNewest` wouldn't scroll.
 */
export const newestMessages = <Line>(lines: readonly Line[]) =>
  lines.slice(Math.max(0, Math.floor((lines.length - minKept) / removedAtOnce) * removedAtOnce))
