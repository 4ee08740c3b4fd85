import { computed } from 'vue'
import { type ApiReply, isAccepted } from '@/records'
import { useGame } from '@/store'
import { useRoom } from './roomContext'

type Send = (who: { gId: string | number }) => Promise<ApiReply | undefined>
type Choice = string | number

/** The phase that runs: the same one of another game, round or captain is another. */
export const phaseNow = () => {
  const { gameId, gameStatus, currentRound, currentCaptain } = useGame()
  return [gameId, gameStatus, currentRound, currentCaptain].join()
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
export const useMove = (question: () => unknown = phaseNow) => {
  const game = useGame()
  const room = useRoom()
  /** A new phase asks something new: what the last one left unanswered locks nothing. */
  const sent = computed(() => (game.sentMove?.phase === phaseNow() ? game.sentMove : null))
  return {
    /**
     * A lost move has no reply, nor has one whose question is over. What an accepted one changed shows
     * at once.
     */
    async move(send: Send, choice?: Choice): Promise<ApiReply | undefined> {
      const own = { choice, phase: phaseNow() }
      const asked = question()
      game.setSentMove(own)
      const who = { gId: game.gameId }
      const reply = await send(who).catch(() => undefined)
      // The next status tells whether a lost one counted: until then nobody is asked again.
      if (!reply) await room.refreshStatus()
      if (game.sentMove === own) game.setSentMove(null)
      if (isAccepted(reply)) room.refreshStatus()
      return Object.is(question(), asked) ? reply : undefined
    },
    isMoving: computed(() => !!sent.value),
    /** Attributes of a button; one that sends nothing has no name. */
    choice: (name?: Choice) => ({
      disabled: !!sent.value,
      'aria-busy': !!sent.value && name !== undefined && sent.value.choice === name,
    }),
  }
}
