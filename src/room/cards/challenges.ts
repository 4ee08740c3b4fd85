import { type GameMessage, MessageType } from '@/records'
import { useGame } from '@/store'

const tips: Readonly<Record<number, (message: GameMessage) => string | undefined>> = {
  [MessageType.challenge]: ({ lanchSeqId = 0, acceptSeqId = 0 }) =>
    `${lanchSeqId + 1}号质疑${acceptSeqId + 1}号`,
  [MessageType.challengeText]: ({ questionMsg }) => questionMsg,
  [MessageType.challengeRecord]: () => undefined,
}

/** Stores the newest message about a challenge, and shows its text, if any, above the table. */
export const takeChallenges = (messages: readonly GameMessage[]) => {
  const game = useGame()
  for (const message of messages) {
    const tipOf = tips[message.mType]
    if (!tipOf) continue
    game.setQueryListMsg(message)
    const tip = tipOf(message)
    if (tip) game.setTipB(tip)
  }
}
