import { TeamVotePhase as Phase } from '../../../src/records'
import type { Game } from '../teamVote/game'
import { only, refuseUnless } from '../teamVote/moves'
import { lasts, type PhaseRule } from '../teamVote/phases'
import { flagshipRules, type Rules } from '../teamVote/rules'

const isPerson =
  ({ host }: Game) =>
  (seat: number) =>
    !host.isAuto(seat)

/** Returns the rules of a discussion that ends when one of the `enders` ends it or time is up. */
const discussionRule = (
  rule: Pick<PhaseRule, 'seconds' | 'robotsAfter'>,
  next: number,
  enders: (game: Game) => readonly number[],
): PhaseRule => ({
  ...rule,
  enter(game) {
    game.speaker = -1
    game.isSpeechOver = false
  },
  waitsFor: (game) => (game.isSpeechOver ? [] : enders(game)),
  leave: () => next,
})

/** Ends a discussion. The request may be repeated, because the first reply may have been lost. */
const endDiscussion = (game: Game, phase: number, next: number) => {
  if (game.phase === next) return
  only(game, phase)
  game.isSpeechOver = true
}

export const rules: Rules = {
  ...flagshipRules,
  phases: {
    ...flagshipRules.phases,
    [Phase.roleGrab]: {
      ...flagshipRules.phases[Phase.roleGrab],
      seconds: lasts(3),
      enter(game) {
        game.offers = []
      },
    },
    [Phase.speeches]: discussionRule(
      {
        seconds: lasts(300),
        // Leave several real players time to talk before a robot captain ends the discussion.
        robotsAfter: (game) => (game.seats.filter(isPerson(game)).length > 1 ? 120 : 15),
      },
      Phase.captainConfirms,
      ({ captain }) => [captain],
    ),
    [Phase.evilDiscussion]: discussionRule(
      {
        seconds: lasts(120),
        robotsAfter: (game) => (game.evilSeats.some(isPerson(game)) ? Infinity : 15),
      },
      Phase.assassinationPick,
      ({ evilSeats }) => evilSeats,
    ),
  },
  moves: {
    ...flagshipRules.moves,
    overteamdis(game, seat) {
      refuseUnless(seat === game.captain, '只有队长可以结束发言')
      endDiscussion(game, Phase.speeches, Phase.captainConfirms)
    },
    overbaddis(game, seat) {
      refuseUnless(game.isEvil(seat), '只有坏人可以结束讨论')
      endDiscussion(game, Phase.evilDiscussion, Phase.assassinationPick)
    },
  },
  botMoves: {
    ...flagshipRules.botMoves,
    [Phase.speeches]: () => ({ do: 'overteamdis' }),
    [Phase.evilDiscussion]: () => ({ do: 'overbaddis' }),
  },
}
