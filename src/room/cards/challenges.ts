import { type GameMessage, MessageType } from '@/records'
import { ofKind } from '@/room/session/messages'
import { useGame } from '@/store'

const tips: Readonly<Record<number, (message: GameMessage) => string | undefined>> = {
  [MessageType.challenge]: ({ lanchSeqId = 0, acceptSeqId = 0 }) =>
    `${lanchSeqId + 1}号质疑${acceptSeqId + 1}号`,
  [MessageType.challengeText]: ({ questionMsg }) => questionMsg,
  [MessageType.challengeRecord]: () => undefined,
}

/**
 * Stores the newest message about a challenge, and shows its text, if any, above the table. Queues
 * revealed cards, which are then shown one after another, but not those in old messages.
 */
export const takeChallenges = (messages: readonly GameMessage[], areOld: boolean) => {
  const game = useGame()
  for (const message of messages) {
    const tipOf = tips[message.mType]
    if (!tipOf) continue
    game.setQueryListMsg(message)
    const tip = tipOf(message)
    if (tip) game.setTipB(tip)
  }
  if (!areOld) ofKind(messages, MessageType.challengeReveal).forEach(game.pushWaitQueryList)
}
