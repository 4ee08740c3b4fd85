import { computed, ref, shallowRef, watch } from 'vue'
import { $API } from '@/api'
import { toast } from '@/kit'
import { CardGamePhase as Phase, isAccepted } from '@/records'
import { phaseKey, useMove } from '@/room/session/useMove'
import { useGame } from '@/store'
import { playSelect } from '@/utils/tap'
import { removedCards } from '../cards'
import { isOwnTurn } from '../turn'

export interface HandCardItem {
  readonly id: number
  readonly card: string
  readonly isPicked: boolean
}

const maxCardsPerPlay = 3
const withoutHand: readonly unknown[] = [
  '',
  0,
  Phase.waiting,
  Phase.start,
  Phase.luckyCard,
  Phase.deal,
]

/**
 * The player's hand, and the moves with it. `onPlay` gets the played cards, also those that the
 * server has played because the time was up.
 */
export const useHand = (onPlay: (cards: readonly string[]) => void) => {
  const game = useGame()
  // Replies that arrive after the player's turn are ignored. All turns of a round have the same
  // phase, so a change of the hand also shows that the turn is over.
  const { move, choice } = useMove(() => [phaseKey(), ...serverHand.value].join())
  const hand = shallowRef<readonly HandCardItem[]>([])
  /** Accepted play that no status contains yet: its round, and the number of cards left. */
  const played = shallowRef<{ readonly round: number; readonly left: number }>()
  const hasChallenged = ref(false)
  let lastId = 0

  const chosen = computed(() => hand.value.filter(({ isPicked }) => isPicked))
  const serverHand = computed(() => {
    if (game.bolSpectator || withoutHand.includes(game.gameStatus)) return []
    return game.gameSelf?.userGame?.userCards ?? []
  })

  /** Replaces the hand. Cards that stay keep their ids, so that only new cards are animated. */
  const setHand = (codes: readonly string[]) => {
    const old = [...hand.value]
    hand.value = codes.map((card) => {
      const at = old.findIndex((item) => item.card === card)
      const id = at < 0 ? ++lastId : old.splice(at, 1)[0].id
      return { id, card, isPicked: false }
    })
  }

  watch(
    serverHand,
    (codes) => {
      const { round, left = 0 } = played.value ?? {}
      // Ignore a status from before the play: it still contains the played cards.
      if (round === game.round && codes.length > left) return
      played.value = undefined
      const before = hand.value.map(({ card }) => card)
      if (`${before}` === `${codes}`) return
      const gone = removedCards(before, codes)
      // Cards that disappear in the play phase were played: by the player, if the reply is pending
      // or lost, or by the server because the time was up.
      const isPlay = game.gameStatus === Phase.play && gone.length + codes.length === before.length
      setHand(codes)
      if (isPlay) onPlay(gone)
    },
    { immediate: true },
  )

  const deselect = () => {
    if (chosen.value.length) hand.value = hand.value.map((item) => ({ ...item, isPicked: false }))
  }
  watch([() => game.videoSeqId, () => game.gameStatus], () => {
    hasChallenged.value = false
    // Unlock the buttons if the last move got no reply. Usually a new phase does this, but all
    // turns of a round are one phase.
    game.setSentMove(null)
    deselect()
  })

  return {
    hand,
    choice,
    canMove: computed(
      () => isOwnTurn() && hand.value.length > 0 && !played.value && !hasChallenged.value,
    ),
    toggle({ id, isPicked }: HandCardItem) {
      if (!isOwnTurn()) return
      playSelect()
      if (!isPicked && chosen.value.length === maxCardsPerPlay) return toast('最多只能选择 3 张牌')
      hand.value = hand.value.map((item) =>
        item.id === id ? { ...item, isPicked: !isPicked } : item,
      )
    },
    async produce() {
      const sent = chosen.value
      if (!sent.length) return toast('请至少选择一张牌')
      const held = hand.value.length
      const cards = sent.map(({ card }) => card)
      const reply = await move(
        (who) => $API.gameH.produce({ ...who, cards: cards.join() }),
        'produce',
      )
      if (!reply) return
      if (!isAccepted(reply)) return toast(reply.error.errmsg || '出牌失败')
      // A status may have arrived before the reply, and have removed the cards already.
      if (hand.value.length !== held) return
      const left = hand.value.filter(({ id }) => !sent.some((item) => item.id === id))
      played.value = { round: game.round, left: left.length }
      hand.value = left
      onPlay(cards)
    },
    async question() {
      const reply = await move((who) => $API.gameH.question(who), 'question')
      if (!reply) return
      if (isAccepted(reply)) hasChallenged.value = true
      else toast(reply.error.errmsg || '质疑失败')
    },
  }
}
