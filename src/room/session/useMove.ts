import { computed } from 'vue'
import { type ApiReply, isAccepted } from '@/records'
import { useGame } from '@/store'
import { useRoom } from './roomContext'

type Send = (who: { gId: string | number }) => Promise<ApiReply>
type Choice = string | number

/**
 * Sends the player's moves. While one is under way its button is pressed and busy, and every other
 * choice is locked:
 *
 *     const { move, choice } = useMove()
 *     <RoomButton v-tap="agree" v-bind="choice('agree')">
 */
export const useMove = () => {
  const game = useGame()
  const room = useRoom()
  /** A new phase asks something new: what the last one left unanswered locks nothing. */
  const sent = computed(() => (game.sentMove?.phase === game.gameStatus ? game.sentMove : null))

  return {
    /** A lost move has no reply. What an accepted one changed shows at once. */
    async move(send: Send, choice?: Choice): Promise<ApiReply | undefined> {
      const own = { choice, phase: game.gameStatus }
      game.setSentMove(own)
      const who = { gId: game.gameId }
      const reply = await send(who).catch(() => undefined)
      if (game.sentMove === own) game.setSentMove(null)
      if (isAccepted(reply)) room.refreshStatus()
      return reply
    },
    isMoving: computed(() => !!sent.value),
    /** Attributes of a button; one that sends nothing has no name. */
    choice: (name?: Choice) => ({
      disabled: !!sent.value,
      'aria-busy': !!sent.value && name !== undefined && sent.value.choice === name,
    }),
  }
}
