import { type Ref, watch } from 'vue'
import { isOwnMessage } from '@/room/log/ownMessages'
import { useGame } from '@/store'
import { useFailedTexts } from '@/utils/useFailedTexts'

interface SentMessage {
  readonly content: string
  /** Id of the newest message in the log when the player sent this message. */
  readonly after: number
}

/**
 * Puts lost messages back into the text field, unless the log shows that they have arrived. If such
 * a message appears in the log later, it is removed from the field again.
 */
export const useLostMessages = (field: Ref<string>) => {
  const game = useGame()
  const { keep, clear } = useFailedTexts(field)
  const lost = new Set<SentMessage>()

  const isThere = ({ content, after }: SentMessage) =>
    game.processBList.some(
      (line) => line.mId > after && line.content === content && isOwnMessage(line),
    )
  watch(
    () => game.processBList,
    () => lost.forEach((line) => isThere(line) && lost.delete(line) && clear(line.content)),
  )

  return {
    takeBack(line: SentMessage) {
      if (isThere(line)) return
      lost.add(line)
      keep(line.content)
    },
  }
}
