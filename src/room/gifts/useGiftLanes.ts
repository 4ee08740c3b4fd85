import { shallowReactive } from 'vue'
import { useShown } from '@/kit'
import { useQueue } from '@/utils/useQueue'
import type { GiftShowItem } from '@/store'
import { placeGift } from './giftLanes'
import { useDelay } from '@/utils/timers'

const pause = 100

export interface GiftQueue {
  readonly waiting: () => readonly GiftShowItem[]
  readonly shift: () => void
  readonly clear: () => void
  /** Time for which a banner is normally shown, in ms. */
  readonly duration: number
  readonly onTake?: (gift: GiftShowItem) => void
  readonly onTaken?: () => void
}

export interface GiftBanner {
  readonly gift: GiftShowItem
  /** Number of times that the same gift was given again while its banner was shown. */
  readonly repeats: number
}

/** Returns two lanes of banners, which show the gifts of a queue one after another. */
export const useGiftLanes = ({ waiting, shift, clear, duration, onTake, onTaken }: GiftQueue) => {
  const lanes = shallowReactive<(GiftBanner | undefined)[]>([undefined, undefined])
  const ends = [useDelay(), useDelay()]
  const next = useDelay()
  let turn = 0
  const isShown = useShown()

  const show = (newGift: GiftShowItem) => {
    const shown = lanes.map((banner) => banner?.gift)
    const { lane, isAlreadyShown, gift } = placeGift(shown, turn, newGift)
    turn = 1 - lane
    lanes[lane] = { gift, repeats: isAlreadyShown ? lanes[lane]!.repeats + 1 : 0 }
    ends[lane].start(duration, () => (lanes[lane] = undefined))
  }

  useQueue(waiting, shift, (gift, done) => {
    // Drop all gifts that arrived while the player didn't see the room.
    if (!isShown.value) {
      clear()
      return done()
    }
    onTake?.(gift)
    show(gift)
    next.start(pause, () => {
      onTaken?.()
      done()
    })
  })

  return lanes
}
