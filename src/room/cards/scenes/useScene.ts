import { computed, ref, shallowRef, watch } from 'vue'
import { CardGamePhase as Phase, type GameMessage, type TakenSeat } from '@/records'
import { useDelay } from '@/utils/timers'
import { useGame } from '@/store'

type Message = Partial<GameMessage>

/** Time after which a scene closes if no new phase begins, in ms: scenes block taps on the room. */
const sceneTimeout = 15_000

const isSeat = (seat = -1) => seat >= 0

const rules: Readonly<
  Record<number, { readonly name: string; readonly hasPlayers: (message: Message) => boolean }>
> = {
  [Phase.challenge]: {
    name: 'challenge',
    hasPlayers: ({ lanchSeqId, acceptSeqId }) => isSeat(lanchSeqId) && isSeat(acceptSeqId),
  },
  [Phase.challengeResult]: { name: 'result', hasPlayers: ({ lanchSeqId }) => isSeat(lanchSeqId) },
  [Phase.trigger]: { name: 'shot', hasPlayers: ({ failSeqId }) => isSeat(failSeqId) },
  [Phase.shot]: { name: 'shot', hasPlayers: ({ failSeqId }) => isSeat(failSeqId) },
}

/** Returns the player on a seat; undefined if the seat is empty. */
export const playerAt = (seat: number | undefined): TakenSeat | undefined => {
  const { gameSelf, gameUserSList } = useGame()
  return [gameSelf, ...gameUserSList.user].find(
    (user): user is TakenSeat => user?.isEmpty === 0 && user.userGame?.seqId === seat,
  )
}

/**
 * Returns the scene that covers the table; undefined if there is none. Scenes of a challenge open
 * when the message about it arrives. All scenes close after their phase, or after `sceneTimeout`.
 */
export const useScene = () => {
  const game = useGame()
  const message = shallowRef<Message>()
  const isTimedOut = ref(false)
  const limit = useDelay()

  watch(
    [() => game.phase, () => game.queryListMsg] as const,
    ([phase, latest], [lastPhase, last]) => {
      const rule = rules[phase]
      if (phase !== lastPhase) {
        isTimedOut.value = false
        limit.start(sceneTimeout, () => (isTimedOut.value = true))
      }
      if (!rule) message.value = undefined
      else if (latest !== last) message.value = rule.hasPlayers(latest) ? latest : undefined
      else if (rules[lastPhase ?? -1]?.name !== rule.name) message.value = undefined
    },
    { immediate: true },
  )

  return computed(() => {
    const { phase } = game
    if (isTimedOut.value) return
    if (phase === Phase.luckyCard && game.round > 1) return { name: 'round', message: {} }
    return message.value && { name: rules[phase]?.name, message: message.value }
  })
}
