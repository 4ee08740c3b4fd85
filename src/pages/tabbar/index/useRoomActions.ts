import { $API, report } from '@/api'
import { fetchPart, toast } from '@/kit'
import { type ApiReply, type Id, isAccepted, type RoomReply } from '@/records'
import { useDownload } from '@/store'
import { enterRoom } from '@/room/entry/enterRoom'
import { creations, modeName, quickMatches, type RoomLetter } from '@/room/entry/newRooms'
import { useEntering } from '@/room/entry/useEntering'

interface Options {
  readonly canGoGame: () => Promise<boolean>
  /** Asks the player to leave the hung room for the one with this number. */
  readonly askToSwitch: (zId: Id) => void
  /** A room page has opened. */
  readonly entered: () => void
}

/** The home tab's ways into a room. One at a time: `busy` while the server is asked. */
export const useRoomActions = ({ canGoGame, askToSwitch, entered }: Options) => {
  const download = useDownload()
  const rooms = enterRoom('lobby', askToSwitch)

  const { busy, run } = useEntering(entered)

  /** Nobody enters a room while an update is waiting: it is offered again instead. */
  const unlessUpdating = async (enter: () => Promise<boolean>) => {
    if (download.isUpdate) return run(enter)
    const { updateFlow } = await fetchPart(() => import('@/app/update'))
    return updateFlow()
  }

  /** Joins the room that the server made or found; `refusal` is said when there is none. */
  const joinReply = async (asked: Promise<ApiReply<RoomReply>>, refusal: string) => {
    const { error, zroom } = await asked
    if (!isAccepted({ error })) toast(refusal)
    return isAccepted({ error }) && !!zroom && rooms.joinRoom(zroom)
  }

  return {
    busy,
    joinRoom: (room: Parameters<typeof rooms.joinRoom>[0]) => run(() => rooms.joinRoom(room)),
    searchRoom: (zId: Id) => unlessUpdating(() => rooms.searchRoom(zId)),

    /** A room of the lists: by now its game may have begun or ended, so it is looked up again. */
    enterListed: (zId: Id) =>
      unlessUpdating(async () => (await canGoGame()) && rooms.searchRoom(zId)),

    async createRoom(letter: RoomLetter = 'A', variant: Id = 1) {
      const room = creations[letter]
      const mode = modeName(room, variant)
      if (mode) report(`首页-创建房间-${mode}`)
      await unlessUpdating(async () => {
        if (!(await canGoGame())) return false
        const params = { fastType: variant, ...room.params }
        return joinReply($API.user.createRoom(params), '创建房间失败')
      })
    },

    async gameQuick(letter: RoomLetter, variant: Id) {
      const match = quickMatches[letter]
      if (!match) return
      const mode = modeName(match, variant)
      if (mode) report(`首页-快速游戏-${mode}`)
      await unlessUpdating(async () => {
        if (!(await canGoGame())) return false
        const params = { fastType: variant, ...match.params }
        return joinReply($API.game.roomAction(params), '')
      })
    },
  }
}
