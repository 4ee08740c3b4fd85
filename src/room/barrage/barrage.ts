import { shallowReactive } from 'vue'
import type { BarrageMessage } from '@/records'
import { useQueue } from '@/room/useQueue'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'

export interface FlyingComment {
  readonly content: string
  readonly name: string
  readonly avat: string
  /** Tells the lines of one slot apart. */
  readonly id: number
  readonly track: number
  /** percent of the lanes' height */
  readonly top: number
  /** From this moment on another line may take the slot. epoch ms */
  readonly freeAt: number
}

/** Seconds that a line takes from one edge to the other. */
export const flightTime = 12
/** One after the other. ms */
const pause = 100
const trackHeight = 40
const tracks = [0, 1, 2]

const randomBelow = (count: number) => Math.floor(Math.random() * count)

/**
 * The lines in the air, each from the moment it came: they fly in their order, and rather over each
 * other than late. A line that has freeSlot leaves its slot to a new one.
 */
export const useBarrage = () => {
  const game = useGame()
  const slots = shallowReactive<FlyingComment[]>([])
  const trackReset = useDelay()
  let lastId = 0

  const add = ({ content, danName: name, user }: BarrageMessage) => {
    const track = game.danmuTrack
    game.setDanmuTrack(tracks.filter((other) => other !== track)[randomBelow(2)])
    trackReset.start(flightTime * 1000, () => game.setDanmuTrack(0))
    const now = Date.now()
    const freeSlot = slots.findIndex(({ freeAt }) => freeAt <= now)
    slots[freeSlot < 0 ? slots.length : freeSlot] = {
      content,
      name,
      avat: user.userBase.cdnPortraitUrl,
      id: ++lastId,
      track,
      top: trackHeight * track + 1 + randomBelow(20),
      freeAt: now + 1200 * flightTime,
    }
  }

  const turn = useDelay()
  useQueue(
    () => game.waitDanMuList,
    game.shiftWaitDanMuList,
    (line, done) => {
      add(line)
      turn.start(pause, done)
    },
  )

  return slots
}
