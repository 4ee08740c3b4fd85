/*
 * Checks the players' moves and applies them to the game. Each rule first refuses what the phase,
 * the seat or the choice doesn't allow, by throwing a `Refusal`, and only then changes the state
 * or takes payment. Rules don't switch phases: they set fields such as `isTeamSet` or `votes`,
 * from which the phase rules tell whom they still wait for. Many moves accept an identical repeat,
 * so that a client can send a request again.
 */
import { TeamVotePhase as Phase } from '../../../src/records'
import { Refusal } from '../../world'
import type { Game } from './game'
import { checkable } from './goddess'

type Team = { readonly team: readonly number[] }
type Vote = { readonly vote: boolean }
type Target = { readonly seat: number }

/** Moves of the players, by the names in their requests. */
interface Choices {
  readonly selectrole: { readonly role: number }
  readonly tmsubmit: Team
  readonly tmconfirm: Team
  readonly tmvote: Vote
  readonly tkvote: Vote
  readonly vover: object
  readonly vaddtime: object
  readonly check: Target
  readonly preattack: Target
  readonly attack: Target
  readonly fattack: object
  readonly fattackvote: Vote
}
/**
 * Makes a union with one member per entry of `Choices`, so `do` tells which other fields a move
 * has.
 */
export type Move = {
  [Name in keyof Choices]: { readonly do: Name } & Choices[Name]
}[keyof Choices]

type Pay = (price: number) => void
type Rule<Choice> = (game: Game, seat: number, choice: Choice, pay: Pay) => void

export const refuseUnless = (isAllowed: boolean, text: string) => {
  if (!isAllowed) throw new Refusal(500, text)
}
export const only = (game: Game, ...allowed: number[]) =>
  refuseUnless(allowed.includes(game.phase), '当前阶段无法操作')

/** Stores a choice. Players can send it again if they got no reply, but can't change it. */
const record = <T>(choices: Map<number, T>, seat: number, choice: T) => {
  // A stored false counts as a choice too, because `??` only replaces a missing one. After a no,
  // another no passes and a yes is refused.
  refuseUnless((choices.get(seat) ?? choice) === choice, '你已经投过票了')
  choices.set(seat, choice)
}

const isSameTeam = (a: readonly number[], b: readonly number[]) =>
  a.length === b.length && a.every((seat) => b.includes(seat))

const changeTeam = (game: Game, seat: number, team: readonly number[]) => {
  refuseUnless(seat === game.captain, '只有队长可以组队')
  const isValid = new Set(team).size === team.length && team.every((s) => game.seats.includes(s))
  refuseUnless(isValid && team.length === game.mission.teamSize, '组队人数不正确')
  // This must come before the next check: confirming the same seats, in whatever order, has to
  // work even after the team was changed once.
  if (isSameTeam(team, game.team)) return
  refuseUnless(!game.isTeamSet && !game.isTeamChanged, '队伍只能修改一次')
  game.team = team
  // Only a change while confirming uses up the single correction. The first pick doesn't, so the
  // captain can still correct it after the speeches.
  game.isTeamChanged = game.phase === Phase.captainConfirms
}

/**
 * Function parameters are compared in reverse, so a rule for whatever choice fits `Rule<never>`.
 * This lets a variant add moves that `Choices` doesn't have.
 */
export type MoveRules = Readonly<Record<string, Rule<never>>>

export const moveRules: { readonly [Name in keyof Choices]: Rule<Choices[Name]> } = {
  selectrole(game, seat, { role }, pay) {
    only(game, Phase.roleGrab)
    // A repeated request ends here, before `pay`, so the same role isn't charged twice.
    if (game.bought.get(seat) === role) return
    const offer = game.offers.find(({ roleId }) => roleId === role)
    refuseUnless(game.freeOffers.includes(role) && !game.bought.has(seat), '被抢了')
    // `pay` returns nothing, so it can only refuse by throwing. It comes before the purchase is
    // stored, so a refused payment leaves no bought role behind.
    pay(offer!.price)
    game.bought.set(seat, role)
  },

  tmsubmit(game, seat, { team }) {
    only(game, Phase.captainPicks, Phase.captainConfirms)
    changeTeam(game, seat, team)
    // While confirming, this move may change the team, but the captain still has to send
    // `tmconfirm`.
    if (game.phase === Phase.captainPicks) game.isTeamSet = true
  },

  tmconfirm(game, seat, { team }) {
    only(game, Phase.captainConfirms)
    changeTeam(game, seat, team)
    game.isTeamSet = true
  },

  tmvote(game, seat, { vote }) {
    only(game, Phase.teamVote)
    record(game.votes, seat, vote)
  },

  tkvote(game, seat, { vote }) {
    only(game, Phase.missionCards)
    refuseUnless(game.team.includes(seat), '你不在任务队伍中')
    refuseUnless(vote || game.isEvil(seat), '好人无法投坏票')
    record(game.cards, seat, vote)
  },

  vover(game, seat) {
    only(game, Phase.speeches, Phase.evilDiscussion)
    refuseUnless(seat === game.speaker, '还没有轮到你发言')
    game.isSpeechOver = true
  },

  vaddtime(game, seat, _choice, pay) {
    only(game, Phase.speeches)
    refuseUnless(seat === game.speaker && !game.isSpeechOver, '还没有轮到你发言')
    refuseUnless(!game.hasExtraTime, '每次发言只能加时一次')
    // A time card is used up first; the price is due only if the player has none.
    if (!game.host.takeTimeCard(seat)) pay(10)
    game.hasExtraTime = true
    // `endsAt` is in milliseconds: six players get 30 seconds more, seven get 40.
    game.endsAt += (game.seats.length < 7 ? 30 : 40) * 1000
  },

  check(game, seat, { seat: target }) {
    only(game, Phase.goddessPick)
    refuseUnless(seat === game.goddess, '你不是女神')
    refuseUnless(checkable(game.seats, game.goddesses).includes(target), '不能查验该玩家')
    refuseUnless((game.checked ?? target) === target, '你已经查验过了')
    game.checked = target
  },

  preattack(game, seat, { seat: target }) {
    only(game, Phase.assassinationPick)
    refuseUnless(game.isEvil(seat), '只有坏人可以刺杀')
    const isTarget = game.seats.includes(target) && !game.isEvil(target)
    refuseUnless(isTarget, '不能刺杀该玩家')
    const attempt = game.attempts.get(seat)
    // An attempt that isn't locked can move to another target freely; a locked one can only be
    // repeated.
    refuseUnless(!attempt?.isLocked || attempt.target === target, '你已经确定刺杀对象')
    // Keeps the lock, so that a late `preattack` can't turn a confirmed attempt back into a mere
    // selection.
    game.attempts.set(seat, { target, isLocked: !!attempt?.isLocked })
  },

  attack(game, seat, choice, pay) {
    // Runs all checks of `preattack` and stores the target, not yet locked. If the payment below
    // throws, that selection remains.
    moveRules.preattack(game, seat, choice, pay)
    if (game.attempts.get(seat)!.isLocked) return
    pay(game.attemptPriceOf(seat))
    game.attempts.set(seat, { target: choice.seat, isLocked: true })
  },

  fattack: (game, seat) => game.proposeAssassination(seat),
  fattackvote: (game, seat, { vote }) => game.voteAssassination(seat, vote),
}
