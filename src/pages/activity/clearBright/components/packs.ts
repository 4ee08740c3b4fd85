import type { ContestPack } from '@/records'

const picture = (name: string) => `/static/contest/${name}.png`

/** Returns the gifts in a pack: they depend on its price. */
export const contentsOf = ({ priceStr }: ContestPack) => {
  const isBig = priceStr === '49元'
  const count = isBig ? 30 : 10
  return [
    ...(isBig ? [{ name: '干杯', picture: picture('cheers'), count: 10 }] : []),
    { name: '飞吻', picture: picture('kiss'), count },
    { name: '迟早要完', picture: picture('doom'), count },
  ]
}
