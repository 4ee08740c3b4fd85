import { $API } from '@/api'
import {
  isAccepted,
  type SeatList,
  type TakenSeat,
  TeamVotePhase as Phase,
  type TeamVoteStatusData,
} from '@/records'
import { useGame } from '@/store'
import { playClick, playSelect } from '@/utils/tap'
import { toSeatPick } from '@/room/frame/pickedSeat'
import { isSpeechPhase } from './phases'
import { currentVariant, isEvilNow } from './variant'

/** Rule for choosing a seat in a phase. */
export interface PickRule {
  readonly isOwnTurn: () => boolean
  readonly offers: (seat: TakenSeat) => boolean
  /** Colour of the glow around seats that can be chosen. */
  readonly glow: string
  /** Whether the choice is final or being paid: then seats still glow, but can't be chosen. */
  readonly isDone?: () => boolean
  /** Whether every player can mark a seat, although only one player can send the choice. */
  readonly isForAll?: boolean
  /** Says why a seat can't be chosen. By default, a tap on such a seat opens its player's card. */
  readonly refuse?: () => void
  readonly pick: (seat: TakenSeat) => void
}

const green = 'var(--speaking)'
const red = '#ff8888'

const own = () => useGame().gameSelf?.userGame

/** Adds a seat to the team or removes it. `isChange` = the team has already been proposed. */
export const toggleMember = (seat: TakenSeat, isChange: boolean) => {
  const game = useGame()
  const pick = toSeatPick(seat)
  playSelect()
  if (game.chooseTeamerId.some((id) => `${id}` === `${pick.id}`)) {
    game.setIsChangeTeam(isChange)
    game.deleteChooseTeamerId(pick.id)
    game.deleteChooseTeamer(pick.id)
  } else if (game.chooseTeamerId.length !== game.chooseTeamerLimit) {
    game.setIsChangeTeam(isChange)
    game.pushChooseTeamerId(pick.id)
    game.pushChooseTeamer(pick)
  }
}

const team = (isChange: boolean): PickRule => ({
  isOwnTurn: () => useGame().isCaptain === 1,
  offers: () => true,
  glow: green,
  pick: (seat) => toggleMember(seat, isChange),
})

const goddess: PickRule = {
  isOwnTurn: () => own()?.isGoddess === 1,
  offers({ userGame }) {
    const { historyGoddessSeqList: holders = [] } = (useGame().statusData ??
      {}) as TeamVoteStatusData
    const seat = userGame!.seqId
    return seat !== own()?.seqId && !holders.includes(seat)
  },
  glow: green,
  pick(seat) {
    const game = useGame()
    const pick = toSeatPick(seat)
    if (game.currentGodSelUser?.id === pick.id) return
    playSelect()
    game.setCurrentGodSelUser(pick)
  },
}

/** Returns the seats with the `launcher`'s assassination mark moved to the seat `target`. */
export const withTargetMark = (
  seats: SeatList,
  launcher: { readonly seqId: number; readonly selfRole: number },
  target: number,
): SeatList => {
  if (!seats.user.some(({ userGame }) => userGame?.seqId === target)) return seats
  const mark = {
    launchAttackSeqId: launcher.seqId,
    launchAttackRoleId: launcher.selfRole,
    acceptAttackSeqId: target,
    attackPoint: 0,
  }
  return {
    ...seats,
    user: seats.user.map((seat) => {
      if (!seat.userGame) return seat
      const others = (seat.userGame.attackData ?? []).filter(
        ({ launchAttackSeqId }) => launchAttackSeqId !== launcher.seqId,
      )
      const attackData = seat.userGame.seqId === target ? [...others, mark] : others
      return { ...seat, userGame: { ...seat.userGame, attackData } }
    }),
  }
}

const sendTarget = async (seqId: number) => {
  const game = useGame()
  const reply = await $API.game.preAttack({ gId: game.gameId, seqId }).catch(() => undefined)
  const launcher = own()
  // Show the mark only if this seat is still the player's choice.
  if (isAccepted(reply) && launcher && game.currentSelKillUser?.index === seqId)
    game.setGameUserList(withTargetMark(game.gameUserList, launcher, seqId))
}

const assassination: PickRule = {
  isOwnTurn: () => isEvilNow(own()?.selfRole),
  offers: ({ userGame }) => !isEvilNow(userGame?.showRole),
  glow: red,
  isDone: () => useGame().isLockKill || !!useGame().unpaidAssassination,
  pick(seat) {
    const game = useGame()
    const pick = toSeatPick(seat)
    if (game.currentSelKillUser?.id === pick.id) return
    playClick()
    game.setCurrentSelKillUser(pick)
    void sendTarget(pick.index)
  },
}

const rules: Readonly<Partial<Record<number, PickRule>>> = {
  [Phase.captainPicks]: team(false),
  [Phase.captainConfirms]: team(true),
  [Phase.goddessPick]: goddess,
  [Phase.assassinationPick]: assassination,
}

const ruleOf = (phase: number) => currentVariant().seatPicks[phase] ?? rules[phase]

/** Whether a team, a player to check or an assassination target is chosen in this phase. */
export const isPickPhase = (phase: number) => !!rules[phase]

/** Returns the rule by which the player can choose seats now; undefined if there is none. */
export const ownPickRule = (): PickRule | undefined => {
  const rule = ruleOf(useGame().phase)
  return rule?.isOwnTurn() ? rule : undefined
}

/** Like `ownPickRule`, but also returns rules by which every player can mark a seat. */
export const tapRule = (): PickRule | undefined => {
  const rule = ruleOf(useGame().phase)
  return rule?.isForAll ? rule : ownPickRule()
}

const captainActs: readonly number[] = [
  Phase.captainPicks,
  Phase.captainConfirms,
  Phase.swordGive,
  Phase.swordConfirm,
]

/** Whether to show a player's turn, e.g. to speak, pick a team, use the sword or check a player. */
export const isOnTurn = ({ userGame }: TakenSeat, index: number): boolean => {
  const game = useGame()
  const { phase } = game
  if (isSpeechPhase(phase)) return game.videoSeqId === index && currentVariant().showsSpeaker(phase)
  if (captainActs.includes(phase)) return userGame?.isCaptain === 1
  if (phase === Phase.swordCut) return userGame?.isSwordHolder === 1
  return phase === Phase.goddessPick && userGame?.isGoddess === 1
}

/** Returns the colour of the glow around a seat's portrait; undefined = no glow. */
export const seatGlow = (
  seat: TakenSeat,
  { index, volume, isBanned }: { index: number; volume: number; isBanned: boolean },
): string | undefined => {
  const game = useGame()
  const { phase } = game
  if (!game.isStart) return volume > 0 ? green : undefined
  // In rooms with a voice channel, the speaker's seat glows only on the speaker's own phone.
  if (isSpeechPhase(phase))
    return (!isBanned || !currentVariant().hasVoice) && isOnTurn(seat, index) ? green : undefined
  const pick = ownPickRule()
  return pick?.offers(seat) ? pick.glow : undefined
}
