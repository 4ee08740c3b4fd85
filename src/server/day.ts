/** Returns the day in the servers' time zone, which is that of China. */
export const serverDay = () => new Date(Date.now() + 8 * 3600_000).toISOString().slice(0, 10)
