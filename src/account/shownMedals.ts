import { $API } from '@/api'
import { useGame } from '@/store'
import { isAccepted } from '@/records'

let reporting = false

/**
 * Tells the server of medals that the player has seen, one after the other. The whole app reports
 * through here: each accepted id is removed by itself, so none is lost when others come or go.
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
    // The medals stay for the next show.
  } finally {
    reporting = false
  }
}
