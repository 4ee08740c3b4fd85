import { shallowReactive } from 'vue'
import type { BarrageMessage } from '@/records'
import { useQueue } from '@/utils/useQueue'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'

export interface FlyingComment {
  readonly content: string
  readonly name: string
  readonly avat: string
  /** Unique number: each comment gets a new element, so that its animation starts. */
  readonly id: number
  readonly track: number
  /** Distance from the top of the area with the comments, in percent of its height. */
  readonly top: number
  /** Time from which another comment may use this slot, in epoch ms. */
  readonly freeAt: number
}

/** Time in which a comment crosses the screen, in seconds. */
export const flightTime = 12
/** Delay between two comments, in ms. */
const pause = 100
/** Time for which a comment's track isn't used again, unless all tracks are in use, in ms. */
const trackTime = 5000
const trackHeight = 40
const tracks = [0, 1, 2]

const randomBelow = (count: number) => Math.floor(Math.random() * count)

/**
 * Returns the bullet comments that fly across the room. Each starts at least 100 ms after the last
 * one, even if the two overlap. New comments reuse the slots of comments that have left the screen.
 */
export const useBarrage = () => {
  const game = useGame()
  const slots = shallowReactive<FlyingComment[]>([])
  const trackReset = useDelay()
  /** Time at which the last comment started on each track, in epoch ms; 0 = never. */
  const startedAt = tracks.map(() => 0)
  let lastId = 0

  const add = ({ content, danName: name, user }: BarrageMessage) => {
    const now = Date.now()
    const isFree = (track: number) => startedAt[track] <= now - trackTime
    const track = [game.danmuTrack, ...tracks].find(isFree) ?? game.danmuTrack
    startedAt[track] = now
    game.setDanmuTrack(tracks.filter((other) => other !== track)[randomBelow(2)])
    trackReset.start(flightTime * 1000, () => game.setDanmuTrack(0))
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
