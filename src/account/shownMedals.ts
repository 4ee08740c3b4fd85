import { $API } from '@/api'
import { useGame } from '@/store'
import { isAccepted } from '@/records'

let reporting = false

/**
 * Reports to the server which medals the player has seen, one after the other. Removes only the
 * accepted id from `overMedalArr`: other ids may have been added during the request.
 */
export const reportOverMedal = async () => {
  if (reporting) return
  const game = useGame()
  reporting = true
  try {
    while (game.overMedalArr.length) {
      const id = game.overMedalArr[0]
      const { error } = await $API.game.reportMedal(Number(id))
      if (!isAccepted({ error })) break
      game.dropOverMedal(id)
    }
  } catch {
    // The ids stay in the list until the next call.
  } finally {
    reporting = false
  }
}
