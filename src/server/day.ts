/** The day of the servers, which is China's wherever the phone is. */
export const serverDay = () => new Date(Date.now() + 8 * 3600_000).toISOString().slice(0, 10)
