/** Returns the time left until `target` as "hh:mm:ss". The hours can exceed 24. */
export const updateCountdown = (target: number): string => {
  const seconds = Math.max(0, Math.floor((target - Date.now()) / 1000))
  return [seconds / 3600, (seconds / 60) % 60, seconds % 60]
    .map((part) => `${Math.floor(part)}`.padStart(2, '0'))
    .join(':')
}
