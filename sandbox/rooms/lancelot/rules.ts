import { TeamVotePhase as Phase, TeamVoteRole as Role } from '../../../src/records'
import { oneOf } from '../chance'
import { type BotView, botMoves, isKnownEvil } from '../teamVote/bots'
import type { Game } from '../teamVote/game'
import { type MoveRules, moveRules, only, refuseUnless } from '../teamVote/moves'
import { type PhaseRule, type PhaseRules, lasts, phases } from '../teamVote/phases'
import { flagshipRules, type Rules } from '../teamVote/rules'
import { isLancelot, lineUp, seenAtLancelotDeal } from './camps'
import type { LancelotGame, SwordView } from './game'

/**
 * Returns the rules of a phase in which the captain gives the sword to a team member. If the
 * captain chooses nobody, the last holder keeps the sword. If that player isn't in the team, a
 * random member gets it.
 */
const swordTurn = (seconds: number, next: number): PhaseRule => ({
  seconds: lasts(seconds),
  enter(game: LancelotGame) {
    game.isSwordSettled = false
    game.lastHolder = game.holder
  },
  waitsFor: ({ isSwordSettled, captain }: LancelotGame) => (isSwordSettled ? [] : [captain]),
  leave(game: LancelotGame) {
    const { holder, receivers, host } = game
    if (holder === undefined || !receivers.includes(holder))
      game.holder = oneOf(receivers, host.random)
    if (game.holder !== game.lastHolder) game.log(`宝剑在${game.holder! + 1}号手中`)
    return next
  },
})

/** Returns the rules of `phase`, but with `next` as the following phase. */
const followedBy = (phase: PhaseRule, next: number): PhaseRule => ({
  ...phase,
  leave: (game) => (phase.leave(game), next),
})

const swordPhases: PhaseRules = {
  [Phase.captainPicks]: {
    ...followedBy(phases[Phase.captainPicks], Phase.swordGive),
    enter(game: LancelotGame) {
      phases[Phase.captainPicks].enter?.(game)
      game.holder = undefined
    },
  },
  [Phase.swordGive]: swordTurn(20, Phase.speeches),
  [Phase.captainConfirms]: followedBy(phases[Phase.captainConfirms], Phase.swordConfirm),
  [Phase.swordConfirm]: swordTurn(15, Phase.teamVote),

  [Phase.missionCards]: {
    ...phases[Phase.missionCards],
    leave(game: LancelotGame) {
      for (const seat of game.team)
        if (!game.cards.has(seat)) game.cards.set(seat, game.forcedCard(seat) ?? true)
      return Phase.swordCut
    },
  },
  [Phase.swordCut]: {
    seconds: lasts(15),
    enter(game: LancelotGame) {
      game.isSwordSettled = false
      game.cut = undefined
    },
    waitsFor: ({ isSwordSettled, holder }: LancelotGame) => (isSwordSettled ? [] : [holder!]),
    leave(game: LancelotGame) {
      const { cut, cards, round } = game
      game.cuts[round - 1] = cut
      if (cut !== undefined) cards.set(cut, !cards.get(cut))
      game.log(cut === undefined ? '大宝剑未发动' : `大宝剑对${cut + 1}号使用`)
      return phases[Phase.missionCards].leave(game)
    },
  },
  [Phase.missionResult]: {
    ...phases[Phase.missionResult],
    leave(game: LancelotGame) {
      game.holder = undefined
      return phases[Phase.missionResult].leave(game)
    },
  },

  /** An early assassination interrupts the mission, so nobody has the sword any more. */
  [Phase.beforeAssassination]: {
    ...phases[Phase.beforeAssassination],
    enter(game: LancelotGame) {
      game.holder = undefined
    },
  },
  [Phase.assassinationPick]: {
    ...phases[Phase.assassinationPick],
    leave(game) {
      const next = phases[Phase.assassinationPick].leave(game)
      const { marks } = game.assassinationResult!
      // Clients highlight the attempt with the most points. This must be Morgana's, which decides:
      // if Morgana chose nobody, add an empty attempt.
      if (!marks.some((mark) => mark.launchAttackRoleId === Role.morgana)) {
        const morgana = game.seats.find((seat) => game.roleOf(seat) === Role.morgana)!
        const idle = {
          launchAttackSeqId: morgana,
          launchAttackRoleId: Role.morgana,
          acceptAttackSeqId: '',
          attackPoint: 100,
        } as const
        game.assassinationResult = { ...game.assassinationResult!, marks: [idle, ...marks] }
      }
      return next
    },
  },
}

interface Target {
  readonly seat: number
}

/** Move that gives the sword. It may be repeated, because the first reply may have been lost. */
const giveSword =
  (phase: number) =>
  (game: Game, seat: number, { seat: target }: Target) => {
    const sword = game as LancelotGame
    only(game, phase)
    refuseUnless(seat === game.captain, '只有队长可以分配宝剑')
    refuseUnless(sword.receivers.includes(target), '只能选择队员')
    refuseUnless(!sword.isSwordSettled || sword.holder === target, '宝剑已经分配')
    sword.holder = target
    sword.isSwordSettled = true
  }

const useSword = (game: Game, seat: number, target?: number) => {
  const sword = game as LancelotGame
  only(game, Phase.swordCut)
  refuseUnless(seat === sword.holder, '只有持剑的玩家可以使用宝剑')
  refuseUnless(target === undefined || sword.targets.includes(target), '只能选择其他队员')
  refuseUnless(!sword.isSwordSettled || sword.cut === target, '你已经做出选择')
  sword.cut = target
  sword.isSwordSettled = true
}

const swordMoves: MoveRules = {
  swordsubmit: giveSword(Phase.swordGive),
  swordconfirm: giveSword(Phase.swordConfirm),
  swordcut: (game: Game, seat: number, { seat: target }: Target) => useSword(game, seat, target),
  swordcancel: (game: Game, seat: number) => useSword(game, seat),
  tkvote(game: Game, seat: number, card: { readonly vote: boolean }) {
    const forced = (game as LancelotGame).forcedCard(seat)
    refuseUnless(
      game.phase !== Phase.missionCards || (forced ?? card.vote) === card.vote,
      forced ? '好兰无法投坏票' : '坏兰无法投好票',
    )
    moveRules.tkvote(game, seat, card, () => {})
  },
}

const others = ({ team, seat }: BotView) => team.filter((other) => other !== seat)

const swordBots: Rules['botMoves'] = {
  /** Good captains avoid players whom they know as evil; evil captains choose any team member. */
  [Phase.swordGive](view, random) {
    const trusted = others(view).filter((seat) => view.isEvil || !isKnownEvil(view, seat))
    return { do: 'swordsubmit', seat: oneOf(trusted.length ? trusted : others(view), random) }
  },
  [Phase.swordConfirm](view, random) {
    const { holder } = view as SwordView
    const stays = holder !== undefined && others(view).includes(holder)
    return { do: 'swordconfirm', seat: stays ? holder : oneOf(others(view), random) }
  },
  /** Good robots turn over a known evil player's card; evil ones rarely use the sword. */
  [Phase.swordCut](view, random) {
    const targets = others(view).filter((seat) => isKnownEvil(view, seat) !== view.isEvil)
    const cuts = targets.length > 0 && (!view.isEvil || random() < 0.2)
    return cuts ? { do: 'swordcut', seat: oneOf(targets, random) } : { do: 'swordcancel' }
  },
  [Phase.missionCards]: (view, random) =>
    isLancelot(view.role)
      ? { do: 'tkvote', vote: !view.isEvil }
      : botMoves[Phase.missionCards](view, random),
}

export const lancelotRules: Rules = {
  ...flagshipRules,
  phases: { ...phases, ...swordPhases },
  moves: { ...moveRules, ...swordMoves },
  botMoves: { ...botMoves, ...swordBots },
  assassin: Role.morgana,
  lineUp,
  seenAtDeal: seenAtLancelotDeal,
}
