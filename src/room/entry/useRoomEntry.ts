import { hasRealName } from '@/account/accountStatus'
import { useIsOnTop, useWhenShown } from '@/kit'
import type { Id } from '@/records'
import { leaveMinimisedRoom } from '@/room/session/minimisedRoom'
import { type RoomEntryPrompt, useDialogue, useGame } from '@/store'
import { allowEntryPrompts } from './entryPrompts'
import { type EntranceName, enterRoom, entranceAfterLeaving } from './enterRoom'
import { mayPlay } from './entryGate'
import { useEntryLock } from './useEntryLock'

/** Function that enters a room. Resolves with whether the player has entered it. */
type EntryFunction = (rooms: ReturnType<typeof enterRoom>) => Promise<boolean>

export interface RoomEntryOptions {
  /** Called when the player has entered a room. */
  readonly entered?: () => void
  /** Whether another pop-up on the page must be closed before an entry prompt may show. */
  readonly hasOtherPopUp?: () => boolean
}

/**
 * Lets a page enter rooms:
 *
 *     const { enter, busy } = useRoomEntry('leisure')
 *     enter((rooms) => rooms.spectateRoom(room))
 *
 * If the player must do something first, e.g. leave another room, `EntryPrompts` asks for it.
 */
export const useRoomEntry = (
  from: EntranceName,
  { entered, hasOtherPopUp = () => false }: RoomEntryOptions = {},
) => {
  const dialogue = useDialogue()
  const game = useGame()
  const isOnTop = useIsOnTop()
  const whenShown = useWhenShown()
  const { busy, run } = useEntryLock(entered)
  allowEntryPrompts({ isOnTop, hasOtherPopUp })

  const ask = (about: RoomEntryPrompt['about'], goOn?: () => unknown) =>
    dialogue.setEntryPrompt({ about, isOnTop, goOn })

  /** Leaves the minimised room, if there is one. Then looks up the given room and enters it. */
  const switchRoom = (zId: Id) =>
    run(async () => {
      const hasLeft = !game.myInitLevitatedSphere || (await leaveMinimisedRoom())
      return hasLeft && enterRoom(entranceAfterLeaving(from), checkoutTip).searchRoom(zId)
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
    /** Enters a room if the player may enter rooms, and is still on this page after that check. */
    enter: (step: EntryFunction) =>
      run(
        async () => (await canGoGame()) && isOnTop() && step(enterRoom(from, checkoutTip, isOnTop)),
      ),
    /** Like `enter`, but without the check: for players who passed it, or are still in the room. */
    enterUnchecked: (step: EntryFunction) => run(() => step(enterRoom(from, checkoutTip))),
  }
}
