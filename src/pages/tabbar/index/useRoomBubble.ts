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
 * The room that the player left running: a bubble over the pages leads back into it. `left` follows when
 * he has closed it.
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
    /** Until the server told where the player is. What a spectator watches it does not tell. */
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
    /** The server names no room although one is minimised: show its bubble, and ask the room itself. */
    showMinimised() {
      if (!isRoomMinimised() || game.bolSpectator) return
      showPlayed(minimisedRoomInfo())
      void checkMinimisedRoom()
    },
  }
}
