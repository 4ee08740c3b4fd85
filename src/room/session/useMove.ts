import { computed, watch } from 'vue'
import { useShown } from '@/kit'
import { type ApiReply, isAccepted } from '@/records'
import { useGame } from '@/store'
import { useRoom } from './roomContext'
import { useIsStatusFresh } from './useIsStatusFresh'

type Send = (who: { gId: string | number }) => Promise<ApiReply | undefined>
type Choice = string | number

/** Returns a text that identifies the current phase, including its game, round and captain. */
export const phaseKey = () => {
  const { gameId, gameStatus, currentRound, currentCaptain } = useGame()
  return [gameId, gameStatus, currentRound, currentCaptain].join()
}

/** Longest wait for a status after a return to the app, in ms. After it, moves are sent anyway. */
const statusTimeout = 4000

/**
 * After a return to the app, the page shows an old phase until the first status arrives. A tap that
 * was meant for the old phase could count for the new one. So `untilFresh` waits for that status;
 * it resolves with false if the player leaves the app again.
 */
const useWaitForStatus = () => {
  const isShown = useShown()
  const isStatusFresh = useIsStatusFresh()
  const untilFresh = () =>
    new Promise<boolean>((resolve) => {
      const settle = (isHere: boolean) => {
        stop()
        clearTimeout(timer)
        resolve(isHere)
      }
      const stop = watch([isStatusFresh, isShown], () => settle(isShown.value))
      const timer = setTimeout(settle, statusTimeout, true)
    })
  return { isStatusFresh, untilFresh }
}

/**
 * Sends the player's moves. While a move is pending, its button is marked as busy, and all choices
 * are disabled:
 *
 *     const { move, choice } = useMove()
 *     <RoomButton v-tap="agree" v-bind="choice('agree')">
 *
 * `question` identifies what the player is deciding: by default, it returns the current phase. If
 * it returns another value when the reply arrives, the reply is ignored.
 */
export const useMove = (question: () => unknown = phaseKey) => {
  const game = useGame()
  const room = useRoom()
  const { isStatusFresh, untilFresh } = useWaitForStatus()
  /** Whether the panels still show an old phase; false if the caller has its own `question`. */
  const isPast = () => question === phaseKey && game.isPhasePast
  /** The pending move. A move from an earlier phase doesn't count: it must not lock new choices. */
  const sent = computed(() => (game.sentMove?.phase === phaseKey() ? game.sentMove : null))
  return {
    /**
     * Sends a move, unless the player leaves the page or `question` returns a new value first.
     * Resolves with undefined if there is no reply, or if that value is new when the reply arrives.
     * After an accepted move, requests the status at once.
     */
    async move(send: Send, choice?: Choice): Promise<ApiReply | undefined> {
      const own = { choice, phase: phaseKey() }
      const asked = question()
      game.setSentMove(own)
      const who = { gId: game.gameId }
      const isOpen = () => Object.is(question(), asked)
      const isHere = isStatusFresh.value || (await untilFresh())
      const isDue = isHere && isOpen() && !isPast()
      const reply = isDue ? await send(who).catch(() => undefined) : undefined
      // After a lost reply, the next status shows whether the move counted: keep choices locked.
      if (isDue && !reply) await room.refreshStatus()
      if (game.sentMove === own) game.setSentMove(null)
      if (isAccepted(reply)) room.refreshStatus()
      return isOpen() ? reply : undefined
    },
    isMoving: computed(() => !!sent.value),
    /** Returns the attributes of a button. Buttons that send no move, e.g. 取消, pass no name. */
    choice: (name?: Choice) => ({
      disabled: !!sent.value,
      'aria-busy': !!sent.value && name !== undefined && sent.value.choice === name,
    }),
  }
}
