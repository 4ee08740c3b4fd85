import { type Ref, shallowRef, watch } from 'vue'
import { useGame } from '@/store'
import { isOwnLine } from '@/room/log/ownLines'

interface Line {
  readonly content: string
  /** The newest message when it was sent. */
  readonly after: number
}

/**
 * Lines that were not taken, or got no answer, come back into the field, one after the other, unless
 * they have got through: then they stand in the log, at once or a while later.
 */
export const useLostLines = (field: Ref<string>) => {
  const game = useGame()
  const lost = shallowRef<readonly Line[]>([])
  let shown: Line | undefined

  const isThere = ({ content, after }: Line) =>
    game.processBList.some(
      (line) => line.mId > after && line.content === content && isOwnLine(line),
    )

  watch([lost, field, () => game.processBList], () => {
    if (shown && isThere(shown)) {
      if (field.value === shown.content) field.value = ''
      shown = undefined
    }
    const [next, ...others] = lost.value.filter((line) => !isThere(line))
    if (!next || field.value) return
    shown = next
    field.value = next.content
    lost.value = others
  })

  return { takeBack: (line: Line) => void (lost.value = [...lost.value, line]) }
}
