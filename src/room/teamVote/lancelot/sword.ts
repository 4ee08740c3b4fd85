import { toast } from '@/kit'
import { toSeatPick } from '@/room/frame/pickedSeat'
import { useGame } from '@/store'
import type { PickRule } from '@/room/teamVote/seatRules'

/** Rule by which the captain chooses another team member, who gets the sword. */
export const swordPick: PickRule = {
  isOwnTurn: () => useGame().gameSelf?.userGame?.isCaptain === 1,
  offers: ({ userGame }) => userGame?.isMember === 1 && userGame.isCaptain === 0,
  glow: 'var(--speaking)',
  isForAll: true,
  refuse: () => toast('只能选择队员'),
  pick: (seat) => useGame().setCurrentSwordUser(toSeatPick(seat)),
}
