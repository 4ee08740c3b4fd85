/*
 * Adapts the flagship rules to a game in which discussion happens in writing. Both discussions
 * share one rule: `enter` resets the game's state, robots speak one at a time, and the phase waits
 * for the speakers who have not finished. The remaining changes set phase lengths, publish votes
 * as a message and let a robot comment on a failed mission.
 */
import { MessageType, TeamVotePhase as Phase } from '../../../src/records'
import type { Game } from '../teamVote/game'
import { only, refuseUnless } from '../teamVote/moves'
import { lasts, type PhaseRule } from '../teamVote/phases'
import { flagshipRules, type Rules } from '../teamVote/rules'
import type { TypedGame } from './game'

/**
 * The cast is unchecked, so these rules fit only a `TypedGame`, which passes them to its base
 * class itself.
 */
const typed = (game: Game) => game as TypedGame
const { phases, moves, botMoves } = flagshipRules

/** Returns the rules of a discussion, whose time is shared by all its speakers. */
const discussionRule = (next: number): PhaseRule => ({
  // Six speakers share 180 seconds; `endSpeech` in the game shortens this.
  seconds: ({ speakers }) => 30 * speakers.length,
  enter: (game) => typed(game).beginDiscussion(),
  waitsFor: (game) => game.speakers.filter((seat) => !typed(game).finished.has(seat)),
  // Only the current speaker acts, after 2 to 4 seconds. Infinity holds the other robots back
  // until `passTurn` reaches them.
  robotsAfter: ({ speaker, host }, seat) => (seat === speaker ? 2 + 2 * host.random() : Infinity),
  leave: () => next,
})

const endSpeech = (game: Game, seat: number) => {
  // The player may repeat the request, because the first reply may have been lost.
  if (typed(game).finished.has(seat)) return
  // Comes after the check for a repeat, so a repeated request that arrives when the phase is
  // already over is ignored instead of refused.
  only(game, Phase.speeches, Phase.evilDiscussion)
  refuseUnless(game.speakers.includes(seat), '只有坏人可以结束讨论')
  typed(game).endSpeech(seat)
}

const speak = () => ({ do: 'speak' })

export const rules: Rules = {
  ...flagshipRules,
  // Clients show a phase up to three seconds after it has begun, so they could miss shorter ones.
  shortestPhase: 5000,
  namesVoters: false,
  phases: {
    ...phases,
    [Phase.speeches]: discussionRule(Phase.captainConfirms),
    [Phase.teamVote]: {
      ...phases[Phase.teamVote],
      leave(game) {
        // Runs before the proposal is read, so the message shows the votes as that call leaves
        // them.
        const next = phases[Phase.teamVote].leave(game)
        const { agreed, opposed } = game.mission.proposals.at(-1)!
        game.host.post(MessageType.typedVoteResult, '组队投票', {
          details: { voteList: { voteTrue: agreed, voteFalse: opposed } },
        })
        return next
      },
    },
    [Phase.teamVoteResult]: { ...phases[Phase.teamVoteResult], seconds: lasts(5) },
    [Phase.missionResult]: {
      ...phases[Phase.missionResult],
      // Replaces any `enter` that the spread brings in. The comparison with `false` leaves out an
      // undecided mission.
      enter(game) {
        if (game.mission.isSuccess === false) typed(game).remarkOnFailure()
      },
    },
    [Phase.beforeAssassination]: { ...phases[Phase.beforeAssassination], seconds: lasts(5) },
    [Phase.evilDiscussion]: discussionRule(Phase.assassinationPick),
  },
  moves: {
    ...moves,
    vover: endSpeech,
    overspeech: endSpeech,
    speak: (game, seat) => typed(game).speak(seat),
  },
  botMoves: { ...botMoves, [Phase.speeches]: speak, [Phase.evilDiscussion]: speak },
}
