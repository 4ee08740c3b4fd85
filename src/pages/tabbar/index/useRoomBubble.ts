import { floatingBubble, modal, whileWaiting } from '@/kit'
import {
  checkMinimisedRoom,
  isRoomMinimised,
  leaveMinimisedRoom,
  minimisedRoomInfo,
  removeRoomBubble,
} from '@/room/session/minimisedRoom'
import { type HangingRoom, useGame } from '@/store'
import { useBusy } from '@/utils/useBusy'

/**
 * Bubble of the minimised room, which opens the room again. `onLeft` is called when the player has
 * left the room by closing the bubble.
 */
export const useRoomBubble = (
  searchRoom: (zId: number | string) => unknown,
  onLeft: () => unknown,
) => {
  const game = useGame()

  const { run: askToLeave } = useBusy(async () => {
    const sure = await modal({ title: '关闭房间', content: '确定要关闭房间吗？' })
    if (sure && (await whileWaiting('正在离开房间', leaveMinimisedRoom(), { blocks: false })))
      void onLeft()
  })

  const getInitLevitatedSphere = () => {
    const { logo = '', title = '', zId = '' } = game.hangingRoom
    game.setMyInitLevitatedSphere(
      floatingBubble({ logo, title }, { click: () => searchRoom(zId), jieshuClick: askToLeave }),
    )
  }

  const showPlayed = (room: HangingRoom) => {
    if (game.myInitLevitatedSphere) return
    game.setHangingRoom(room)
    getInitLevitatedSphere()
  }

  return {
    /**
     * Hides the bubble until the server has said in which game the player is. A room that the
     * player only watches stays stored: the server doesn't report such rooms.
     */
    hideBubble() {
      if (!game.myInitLevitatedSphere) return
      const watched = game.bolSpectator ? game.hangingRoom : {}
      removeRoomBubble()
      game.setHangingRoom(watched)
    },
    showWatched() {
      const isMinimised = game.bolSpectator && Object.keys(game.hangingRoom).length > 0
      if (isMinimised && !game.myInitLevitatedSphere) getInitLevitatedSphere()
    },
    showPlayed,
    /**
     * Call when the server reports that the player isn't in a game. If a room is minimised
     * nevertheless, shows its bubble, and checks whether the player still has a seat there. Does
     * nothing for spectators.
     */
    showMinimised() {
      if (!isRoomMinimised() || game.bolSpectator) return
      showPlayed(minimisedRoomInfo())
      void checkMinimisedRoom()
    },
  }
}
