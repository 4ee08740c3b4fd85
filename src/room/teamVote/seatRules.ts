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

/** What a phase lets a player choose on the seats. */
export interface PickRule {
  readonly isOwnTurn: () => boolean
  readonly offers: (seat: TakenSeat) => boolean
  /** Light around the seats that are offered. */
  readonly glow: string
  /** The choice is made: the seats still glow, but a tap chooses nothing. */
  readonly isDone?: () => boolean
  /** Everybody may mark a seat on his own screen, though only one player can send it. */
  readonly isForAll?: boolean
  /** Says why a seat can't be chosen; otherwise a tap on it opens the player's card. */
  readonly refuse?: () => void
  readonly pick: (seat: TakenSeat) => void
}

const green = 'var(--speaking)'
const red = '#ff8888'

const own = () => useGame().gameSelf?.userGame

/** Puts a seat into the mission team or takes it out; `isChange` = the proposal is known already. */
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

/** Moves the own knife at once; the next status tells the same. */
export const moveKnife = (
  seats: SeatList,
  launcher: { readonly seqId: number; readonly selfRole: number },
  target: number,
): SeatList => {
  if (!seats.user.some(({ userGame }) => userGame?.seqId === target)) return seats
  const knife = {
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
      const attackData = seat.userGame.seqId === target ? [...others, knife] : others
      return { ...seat, userGame: { ...seat.userGame, attackData } }
    }),
  }
}

const sendTarget = async (seqId: number) => {
  const game = useGame()
  const reply = await $API.game.preAttack({ gId: game.gameId, seqId }).catch(() => undefined)
  const launcher = own()
  // By now he may aim elsewhere, or the phase be over.
  if (isAccepted(reply) && launcher && game.currentSelKillUser?.index === seqId)
    game.setGameUserList(moveKnife(game.gameUserList, launcher, seqId))
}

const knife: PickRule = {
  isOwnTurn: () => isEvilNow(own()?.selfRole),
  offers: ({ userGame }) => !isEvilNow(userGame?.showRole),
  glow: red,
  isDone: () => useGame().isLockKill || !!useGame().unpaidKnife,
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
  [Phase.knifePick]: knife,
}

const ruleOf = (phase: number) => currentVariant().seatPicks[phase] ?? rules[phase]

/** Somebody chooses on the seats in this phase, and a tap beside a portrait opens nothing. */
export const isPickPhase = (phase: number) => !!rules[phase]

/** The rule by which the player himself chooses now. */
export const ownPickRule = (): PickRule | undefined => {
  const rule = ruleOf(useGame().phase)
  return rule?.isOwnTurn() ? rule : undefined
}

/** The rule for the player's taps on the seats. */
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

/** The room waits for this seat: its speech, its team or its check. */
export const isOnTurn = ({ userGame }: TakenSeat, index: number): boolean => {
  const game = useGame()
  const { phase } = game
  if (isSpeechPhase(phase)) return game.videoSeqId === index && currentVariant().showsSpeaker(phase)
  if (captainActs.includes(phase)) return userGame?.isCaptain === 1
  if (phase === Phase.swordCut) return userGame?.isSwordHolder === 1
  return phase === Phase.goddessPick && userGame?.isGoddess === 1
}

/** Colour of the light around a seat's portrait. */
export const seatGlow = (
  seat: TakenSeat,
  { index, volume, isBanned }: { index: number; volume: number; isBanned: boolean },
): string | undefined => {
  const game = useGame()
  const { phase } = game
  if (!game.isStart) return volume > 0 ? green : undefined
  // Where nobody has a microphone, all see alike who is on.
  if (isSpeechPhase(phase))
    return (!isBanned || !currentVariant().hasVoice) && isOnTurn(seat, index) ? green : undefined
  const pick = ownPickRule()
  return pick?.offers(seat) ? pick.glow : undefined
}
