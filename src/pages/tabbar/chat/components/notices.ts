const interval = 3 * 24 * 60 * 60 * 1000

/** Whether the next reminder is due: at most one is shown every three days. */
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

/** Returns the picture that explains a brand's notification settings; undefined without one. */
export const guideOf = (brand: string) => {
  const picture = pictures[brand.toLowerCase()]
  return picture && `/static/brand/${picture}.png`
}
