import { computed, watch } from 'vue'
import { useShown } from '@/kit'
import { type ApiReply, isAccepted } from '@/records'
import { useGame } from '@/store'
import { useRoom } from './roomContext'
import { useIsRoomFresh } from './useIsRoomFresh'

type Send = (who: { gId: string | number }) => Promise<ApiReply | undefined>
type Choice = string | number

/** The phase that runs: the same one of another game, round or captain is another. */
export const phaseKey = () => {
  const { gameId, gameStatus, currentRound, currentCaptain } = useGame()
  return [gameId, gameStatus, currentRound, currentCaptain].join()
}

/** A slow line brings its first status by then, and must not cost him his move. ms */
const statusTimeout = 4000

/**
 * Whoever is back sees an old question until the first status comes, and his tap would answer the newer
 * one. `untilSeen` settles with that status, or when it is late; false when he has left again.
 */
const useStatusAfterReturn = () => {
  const isShown = useShown()
  const isRoomFresh = useIsRoomFresh()
  const untilFresh = () =>
    new Promise<boolean>((resolve) => {
      const settle = (isHere: boolean) => {
        stop()
        clearTimeout(timer)
        resolve(isHere)
      }
      const stop = watch([isRoomFresh, isShown], () => settle(isShown.value))
      const timer = setTimeout(settle, statusTimeout, true)
    })
  return { isRoomFresh, untilFresh }
}

/**
 * Sends the player's moves. While one is under way its button is pressed and busy, and every other
 * choice is locked:
 *
 *     const { move, choice } = useMove()
 *     <RoomButton v-tap="agree" v-bind="choice('agree')">
 *
 * A move answers a question, mostly that of its phase: once that is over, nobody waits for the reply.
 */
export const useMove = (question: () => unknown = phaseKey) => {
  const game = useGame()
  const room = useRoom()
  const { isRoomFresh, untilFresh } = useStatusAfterReturn()
  /** The panels of some rooms follow the phase a moment later; a question of its own may outlast it. */
  const isPast = () => question === phaseKey && game.isPhasePast
  /** A new phase asks something new: what the last one left unanswered locks nothing. */
  const sent = computed(() => (game.sentMove?.phase === phaseKey() ? game.sentMove : null))
  return {
    /**
     * A lost move has no reply, nor has one whose question is over; when that is known before, it isn't
     * sent. What an accepted one changed shows at once.
     */
    async move(send: Send, choice?: Choice): Promise<ApiReply | undefined> {
      const own = { choice, phase: phaseKey() }
      const asked = question()
      game.setSentMove(own)
      const who = { gId: game.gameId }
      const isOpen = () => Object.is(question(), asked)
      const isHere = isRoomFresh.value || (await untilFresh())
      const isDue = isHere && isOpen() && !isPast()
      const reply = isDue ? await send(who).catch(() => undefined) : undefined
      // The next status tells whether a lost one counted: until then nobody is asked again.
      if (isDue && !reply) await room.refreshStatus()
      if (game.sentMove === own) game.setSentMove(null)
      if (isAccepted(reply)) room.refreshStatus()
      return isOpen() ? reply : undefined
    },
    isMoving: computed(() => !!sent.value),
    /** Attributes of a button; one that sends nothing has no name. */
    choice: (name?: Choice) => ({
      disabled: !!sent.value,
      'aria-busy': !!sent.value && name !== undefined && sent.value.choice === name,
    }),
  }
}
