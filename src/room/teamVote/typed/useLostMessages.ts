import { type Ref, watch } from 'vue'
import { isOwnLine } from '@/room/log/ownLines'
import { useGame } from '@/store'
import { useUnsentText } from '@/utils/useUnsentText'

interface SentMessage {
  readonly content: string
  /** The newest message when it was sent. */
  readonly after: number
}

/**
 * Lines that were not taken, or got no answer, come back into the field, unless they have got through:
 * then they stand in the log, at once or a while later.
 */
export const useLostMessages = (field: Ref<string>) => {
  const game = useGame()
  const { keep, clear } = useUnsentText(field)
  const lost = new Set<SentMessage>()

  const isThere = ({ content, after }: SentMessage) =>
    game.processBList.some(
      (line) => line.mId > after && line.content === content && isOwnLine(line),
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
