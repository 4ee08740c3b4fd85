import { $API, report } from '@/api'
import { importWithRetry } from '@/kit'
import type { Id } from '@/records'
import { useDownload, useGame } from '@/store'
import { creations, modeName, quickMatches, type RoomLetter } from '@/room/entry/newRooms'
import type { RoomAddress } from '@/room/entry/roomKinds'
import { type RoomEntryOptions, useRoomEntry } from '@/room/entry/useRoomEntry'

/** The home tab's ways into a room. One at a time: `busy` while the server is asked. */
export const useRoomActions = (options: RoomEntryOptions) => {
  const download = useDownload()
  const game = useGame()
  const { busy, canGoGame, enter, letIn } = useRoomEntry('lobby', options)

  /**
   * Nobody enters a room while an update is waiting: it is offered again instead. It waits for who has
   * a room in the bubble, and he may go back.
   */
  const unlessUpdating = async (go: () => Promise<void>) => {
    if (download.isUpdate || game.inGame) return go()
    const { updateFlow } = await importWithRetry(() => import('@/app/update'))
    return updateFlow()
  }

  return {
    busy,
    canGoGame,
    /** These two are for players who have passed the gate, or are still in their room. */
    joinRoom: (room: RoomAddress) => letIn((rooms) => rooms.joinRoom(room)),
    searchRoom: (zId: Id) => unlessUpdating(() => letIn((rooms) => rooms.searchRoom(zId))),

    /** A room of the lists: by now its game may have begun or ended, so it is looked up again. */
    enterListed: (zId: Id) => unlessUpdating(() => enter((rooms) => rooms.searchRoom(zId))),

    async createRoom(letter: RoomLetter = 'A', variant: Id = 1) {
      const room = creations[letter]
      const mode = modeName(room, variant)
      if (mode) report(`首页-创建房间-${mode}`)
      const params = { fastType: variant, ...room.params }
      await unlessUpdating(() =>
        enter(async (rooms) => rooms.joinReply(await $API.user.createRoom(params), '创建房间失败')),
      )
    },

    async gameQuick(letter: RoomLetter, variant: Id) {
      const match = quickMatches[letter]
      if (!match) return
      const mode = modeName(match, variant)
      if (mode) report(`首页-快速游戏-${mode}`)
      const params = { fastType: variant, ...match.params }
      await unlessUpdating(() =>
        enter(async (rooms) => rooms.joinReply(await $API.game.roomAction(params), '')),
      )
    },
  }
}
