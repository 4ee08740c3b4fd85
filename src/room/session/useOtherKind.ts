import { watch } from 'vue'
import { redirectTo, withQuery } from '@/kit'
import { useGame } from '@/store'
import { useDelay } from '@/utils/timers'
import type { RoomSpec } from './roomSpec'

const retryDelay = 2000

/**
 * The host may turn the room into another kind: its players follow to the page of that, each once he
 * sees the room.
 */
export const useOtherKind = (
  pages: RoomSpec<never>['typePages'] = {},
  onceShown: (step: () => void) => void,
) => {
  const game = useGame()
  const retry = useDelay()
  const kind = { isOther: false, isFollowed: false }

  const follow = async () => {
    const page = pages[game.zType ?? -1]
    if (!page) return
    kind.isFollowed = true
    kind.isFollowed = await redirectTo(withQuery(page, { gId: game.gameId, zId: game.roomId }))
    if (!kind.isFollowed) retry.start(retryDelay, () => onceShown(follow))
  }
  watch(
    () => game.zType,
    (zType) => {
      kind.isOther = !!pages[zType ?? -1]
      if (kind.isOther) onceShown(follow)
    },
  )
  return kind
}
