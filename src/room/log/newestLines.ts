const fewest = 500
const atOnce = 100

/**
 * The end of a log. Old lines go many at a time: with one going for each that comes the height would
 * stay the same, and by that the log knows of a new line.
 */
export const newestLines = <Line>(lines: readonly Line[]) =>
  lines.slice(Math.max(0, Math.floor((lines.length - fewest) / atOnce) * atOnce))
