import { shallowRef, watch } from 'vue'
import { CardGamePhase as Phase } from '@/records'
import { useDelay } from '@/utils/timers'
import { useGame } from '@/store'

/** Played cards that fly to the pile. */
export interface Flight {
  readonly id: number
  /** Seat from which the cards come; undefined = the player's own hand. */
  readonly from?: number
  /** Codes of the cards; undefined = the card shows its back. */
  readonly cards: readonly (string | undefined)[]
}

/** Time that opponents' cards fly, in ms. */
const flightTime = 1000
/** Time that the player's own cards fly and fade out, in ms. Then the pile shows them face down. */
const ownFlightTime = 1200

/** Shows how played cards fly to the pile, one play at a time. */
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
