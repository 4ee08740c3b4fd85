import { inject, type InjectionKey, provide } from 'vue'
import type { TakenSeat } from '@/records'

/** What the open room page does for the panels on it. */
export interface Room {
  /**
   * Asks for the room's status at once: an own action shows without waiting for the next poll. Settles
   * when a status has come that was asked for by then, however many are lost before.
   */
  refreshStatus(): Promise<void>
  /** The same with the room's messages, after a gift. */
  refreshAll(): Promise<void>
  /** False while the back arrow only silences the microphone. */
  leadsBack(): boolean

  // Rooms without one of these panels leave it out.
  /** The gift panel; it gives to the store's `currentGiftsUser`. */
  openGifts?(): void
  /** The role sheet on one role; without a role, on the rules of the game. */
  openRoles?(role?: number, isSelf?: boolean): void
  /** The voting records of a mission, "1" to "5". */
  openVotingRecords?(mission: string): void
  openUserCard?(user: TakenSeat): void
  /** Friends to invite, and the ways to share the room. */
  openShare?(): void
  openSpectators?(): void
}

const key: InjectionKey<Room> = Symbol('room')

export const provideRoom = (room: Room) => provide(key, room)

export const useRoom = (): Room => {
  const room = inject(key)
  if (!room) throw new Error('a room panel stands outside of a room page')
  return room
}
