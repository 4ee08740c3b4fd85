import { shallowRef, watch } from 'vue'
import { CardGamePhase as Phase } from '@/records'
import { useDelay } from '@/utils/timers'
import { useGame } from '@/store'

/** Cards on their way to the pile. */
export interface Flight {
  readonly id: number
  /** The seat that they leave; nothing = the player's own hand. */
  readonly from?: number
  /** Their faces, where the player sees them. */
  readonly cards: readonly (string | undefined)[]
}

/** ms */
const flightTime = 1000
/** The player's own cards fade, and lie as backs a moment later. */
const ownFlightTime = 1200

/** The plays of a round as they fly to the pile, one at a time. */
export const usePlays = () => {
  const game = useGame()
  const flight = shallowRef<Flight>()
  const landing = useDelay()
  let lastId = 0

  const fly = (play: Omit<Flight, 'id'>, time: number) => {
    flight.value = { ...play, id: ++lastId }
    landing.start(time, () => (flight.value = undefined))
  }

  watch(
    [() => game.gameStatus, () => game.videoSeqId] as const,
    ([phase, turn], [lastPhase, last]) => {
      if (phase !== Phase.play) {
        landing.cancel()
        flight.value = undefined
        return
      }
      const isPlay = lastPhase === Phase.play && turn !== last && game.lastProduceCount > 0
      const isOwn = !game.bolSpectator && game.gameSelf?.userGame?.seqId === last
      if (!isPlay || isOwn || last === '') return
      fly(
        { from: last, cards: Array<undefined>(game.lastProduceCount).fill(undefined) },
        flightTime,
      )
    },
  )

  return {
    flight,
    flyOwn: (cards: readonly string[]) => fly({ cards }, ownFlightTime),
  }
}
