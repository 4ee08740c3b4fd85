const interval = 3 * 24 * 60 * 60 * 1000

/** Whether to remind the player to turn on notifications: three days after `since`, in epoch ms. */
export const isReminderDue = (since: number, now = Date.now()) => now - since > interval

const others = 'samsung sony lg motorola google nokia htc lenovo asus zte meizu coolpad'

const pictures: Readonly<Record<string, string>> = {
  apple: 'iPhone',
  huawei: 'huawei',
  xiaomi: 'xiaomi',
  oppo: 'oppo',
  oneplus: 'oppo',
  vivo: 'vivo',
  ...Object.fromEntries(others.split(' ').map((brand) => [brand, 'else'])),
}

/** Returns the picture of a phone maker's notification settings; undefined for unknown makers. */
export const guideOf = (brand: string) => {
  const picture = pictures[brand.toLowerCase()]
  return picture && `/static/brand/${picture}.png`
}
