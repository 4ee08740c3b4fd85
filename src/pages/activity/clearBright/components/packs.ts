import { musicUrl } from '@/config'
import type { ContestPack } from '@/records'

/** Gifts are drawn where the other gifts' pictures lie. */
const picture = (icon: string) => `${musicUrl}/gift/${icon}.png`

/** What a pack holds is known by its price. */
export const contentsOf = ({ priceStr }: ContestPack) => {
  const isBig = priceStr === '49元'
  const count = isBig ? 30 : 10
  return [
    ...(isBig ? [{ name: '干杯', picture: picture('glass-celebration'), count: 10 }] : []),
    { name: '飞吻', picture: picture('lips'), count },
    { name: '迟早要完', picture: picture('death-skull'), count },
  ]
}
