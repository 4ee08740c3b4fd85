import { hasRealName } from '@/account/accountStatus'
import { useIsOnTop, useNextShow } from '@/kit'
import type { Id } from '@/records'
import { leaveHungRoom } from '@/room/session/hungRoom'
import { type DoorQuestion, useDialogue, useGame } from '@/store'
import { addDoor } from './doors'
import { type EntranceName, enterRoom, onwardFrom } from './enterRoom'
import { mayPlay } from './entryGate'
import { useEntering } from './useEntering'

/** Tells whether a room page has opened. */
type Way = (rooms: ReturnType<typeof enterRoom>) => Promise<boolean>

export interface DoorOptions {
  /** A room page has opened. */
  readonly entered?: () => void
  /** The player has to answer something else on the page before the door asks him. */
  readonly isHeld?: () => boolean
}

/**
 * The way from a page into the rooms:
 *
 *     const { enter, busy } = useRoomDoor('leisure')
 *     enter((rooms) => rooms.spectateRoom(room))
 *
 * What keeps the player out `RoomDoor` asks him, over this page only.
 */
export const useRoomDoor = (
  from: EntranceName,
  { entered, isHeld = () => false }: DoorOptions = {},
) => {
  const dialogue = useDialogue()
  const game = useGame()
  const isOnTop = useIsOnTop()
  const whenShown = useNextShow()
  const { busy, run } = useEntering(entered)
  addDoor({ isOnTop, isHeld })

  const ask = (about: DoorQuestion['about'], goOn?: () => unknown) =>
    dialogue.setDoorQuestion({ about, isOnTop, goOn })

  /** Leaves the hung room for the one with this number, which may have changed meanwhile. */
  const switchRoom = (zId: Id) =>
    run(async () => {
      const hasLeft = !game.myInitLevitatedSphere || (await leaveHungRoom())
      return hasLeft && enterRoom(onwardFrom(from), checkoutTip).searchRoom(zId)
    })
  const checkoutTip = (zId: Id) => whenShown(() => ask('checkoutTip', () => switchRoom(zId)))

  const canGoGame = async () => {
    const may = await mayPlay()
    if (may === false && !hasRealName()) whenShown(() => hasRealName() || ask('realnameShow'))
    return !!may
  }

  return {
    busy,
    canGoGame,
    /** Through the gate. Whoever leaves the page meanwhile isn't taken into a room. */
    enter: (way: Way) =>
      run(
        async () => (await canGoGame()) && isOnTop() && way(enterRoom(from, checkoutTip, isOnTop)),
      ),
    /** For a player who has passed the gate, or is still in his room. */
    letIn: (way: Way) => run(() => way(enterRoom(from, checkoutTip))),
  }
}
