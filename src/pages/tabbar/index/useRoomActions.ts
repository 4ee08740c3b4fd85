import { $API, report } from '@/api'
import { importWithRetry } from '@/kit'
import type { Id } from '@/records'
import { useDownload, useGame } from '@/store'
import { creations, modeName, quickMatches, type RoomLetter } from '@/room/entry/newRooms'
import type { RoomAddress } from '@/room/entry/roomKinds'
import { type RoomEntryOptions, useRoomEntry } from '@/room/entry/useRoomEntry'

/** Functions that enter rooms from the home tab, one at a time. `busy`: a request is pending. */
export const useRoomActions = (options: RoomEntryOptions) => {
  const download = useDownload()
  const game = useGame()
  const { busy, canGoGame, enter, enterUnchecked } = useRoomEntry('lobby', options)

  /**
   * Runs `go`, which enters a room. If an update is waiting, offers the update instead. Players who
   * are still in a minimised room may return to it first: the update waits for them.
   */
  const unlessUpdating = async (go: () => Promise<void>) => {
    if (download.isUpdate || game.inGame) return go()
    const { updateFlow } = await importWithRetry(() => import('@/app/update'))
    return updateFlow()
  }

  return {
    busy,
    canGoGame,
    /** `joinRoom` and `searchRoom` skip the entry check: the player must have passed it before. */
    joinRoom: (room: RoomAddress) => enterUnchecked((rooms) => rooms.joinRoom(room)),
    searchRoom: (zId: Id) => unlessUpdating(() => enterUnchecked((rooms) => rooms.searchRoom(zId))),

    /** Enters a room from the list. Looks it up first, because the list may be out of date. */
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
