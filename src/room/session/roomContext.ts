import { inject, type InjectionKey, provide } from 'vue'
import type { TakenSeat } from '@/records'

/** Actions of the open room page for its panels. */
export interface Room {
  /**
   * Requests the room's status at once, e.g. to show the player's own action without delay.
   * Resolves when this status or a later one has arrived, even if some replies are lost, or when
   * the polls stop.
   */
  refreshStatus(): Promise<void>
  /** Like `refreshStatus`, but also requests the room's messages, e.g. after a gift. */
  refreshAll(): Promise<void>
  /**
   * Whether the back arrow leaves the page. If not, a game is running: the arrow then closes the
   * microphone instead, unless it is the player's turn to speak.
   */
  leadsBack(): boolean

  // The following actions are undefined in rooms without the panel that they open.
  /** Opens the gift panel. At first, the store's `currentGiftsUser` is chosen as the receiver. */
  openGifts?(): void
  /** Opens the role sheet at a role (`isSelf` = the player's own); without a role, at the rules. */
  openRoles?(role?: number, isSelf?: boolean): void
  /** Opens the voting records of a mission, "1" to "5". */
  openVotingRecords?(mission: string): void
  openUserCard?(user: TakenSeat): void
  /** Opens the panel that invites friends and shares the room. */
  openShare?(): void
  openSpectators?(): void
}

const key: InjectionKey<Room> = Symbol('room')

export const provideRoom = (room: Room) => provide(key, room)

export const useRoom = (): Room => {
  const room = inject(key)
  if (!room) throw new Error('useRoom was called outside of a room page')
  return room
}
