const minKept = 500
const removedAtOnce = 100

/**
 * Returns the newest 500 to 599 messages of a log, or all if there are fewer. Removes old messages
 * 100 at a time: `useScrollToNewest` scrolls when the log's height changes, and the height might
 * stay the same if each new message replaced an old one.
 */
export const newestMessages = <Line>(lines: readonly Line[]) =>
  lines.slice(Math.max(0, Math.floor((lines.length - minKept) / removedAtOnce) * removedAtOnce))
