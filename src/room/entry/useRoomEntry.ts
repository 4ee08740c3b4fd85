import { hasRealName } from '@/account/accountStatus'
import { useIsOnTop, useWhenShown } from '@/kit'
import type { Id } from '@/records'
import { leaveMinimisedRoom } from '@/room/session/minimisedRoom'
import { type EntryPrompt, useDialogue, useGame } from '@/store'
import { allowEntryPrompts } from './entryPrompts'
import { type EntranceName, enterRoom, onwardFrom } from './enterRoom'
import { mayPlay } from './entryGate'
import { useEntering } from './useEntering'

/** Tells whether a room page has opened. */
type Way = (rooms: ReturnType<typeof enterRoom>) => Promise<boolean>

export interface RoomEntryOptions {
  /** A room page has opened. */
  readonly entered?: () => void
  /** Whether the player has to answer something else on the page first. */
  readonly isHeld?: () => boolean
}

/**
 * The way from a page into the rooms:
 *
 *     const { enter, busy } = useRoomEntry('leisure')
 *     enter((rooms) => rooms.spectateRoom(room))
 *
 * `EntryPrompts` asks the player about whatever prevents that, over this page only.
 */
export const useRoomEntry = (
  from: EntranceName,
  { entered, isHeld = () => false }: RoomEntryOptions = {},
) => {
  const dialogue = useDialogue()
  const game = useGame()
  const isOnTop = useIsOnTop()
  const whenShown = useWhenShown()
  const { busy, run } = useEntering(entered)
  allowEntryPrompts({ isOnTop, isHeld })

  const ask = (about: EntryPrompt['about'], goOn?: () => unknown) =>
    dialogue.setEntryPrompt({ about, isOnTop, goOn })

  /** Leaves the minimised room for the one with this number, which may have changed meanwhile. */
  const switchRoom = (zId: Id) =>
    run(async () => {
      const hasLeft = !game.myInitLevitatedSphere || (await leaveMinimisedRoom())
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
