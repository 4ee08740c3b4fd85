import { type SeatRules, storytellerSeats } from '@/room/storyteller/seatRules'

/** Seats of a party look like those of a storyteller game, which a party never plays. */
export const partySeats: SeatRules = {
  ...storytellerSeats,
  hostTitle: '房主',
  hostLabel: ({ isHost }) => (isHost === 1 ? '房主' : undefined),
}
