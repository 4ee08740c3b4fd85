import { $API } from '@/api'
import { onLoad, switchTab, toast } from '@/kit'
import { ApiErrno } from '@/records'
import { useDelay } from '@/utils/timers'
import { useLatest } from '@/utils/useLatest'
import { useGame } from '@/store'

const home = '/pages/tabbar/index/index'
const homeDelay = 2000

/**
 * Joins the game if the player opened a link to it on a phone that has no room stored. If the game
 * is over or the server refuses the player, opens the home tab.
 * Call before `useTeamVoteRoom`, which stores the room.
 */
export const useJoinAtLoad = () => {
  const game = useGame()
  const homeTimer = useDelay()
  const markLatest = useLatest()
  const goHome = () => void switchTab(home)

  onLoad(async ({ gId = '' }) => {
    if (game.roomId) return
    const isWanted = markLatest()
    const reply = await $API.game
      .submitAction({ gId, source: 2, actionType: game.bolSpectator ? 'spectate' : 'join' })
      .catch(() => undefined)
    if (!reply || !isWanted()) return
    if (reply.error.errno === ApiErrno.refused) return goHome()
    if (!reply.zroom || `${reply.zroom.gId}` === `${gId}`) return
    toast('游戏已结束')
    homeTimer.start(homeDelay, goHome)
  })
}
