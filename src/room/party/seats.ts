import { type SeatRules, storytellerSeats } from '@/room/storyteller/seatRules'

/** Party rooms use the seats of storyteller games, but call the host 房主. */
export const partySeats: SeatRules = {
  ...storytellerSeats,
  hostTitle: '房主',
  hostLabel: ({ isHost }) => (isHost === 1 ? '房主' : undefined),
}
