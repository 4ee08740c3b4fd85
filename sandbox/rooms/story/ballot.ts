/*
 * Records who voted for and against each nominee, and finds out whom the day condemns. `open` adds
 * a nominee, and `add` and `hasVoted` then refer to the one opened last, so a vote must be opened
 * before votes come in.
 */
import type { StorytellerVoteRound } from '../../../src/records'
import type { Mutable } from '../../world'

type Vote = Mutable<StorytellerVoteRound>['voteData'][number]

/** All votes of a game, grouped by day. */
export class Ballot {
  readonly rounds: Mutable<StorytellerVoteRound>[] = []

  get last(): Vote | undefined {
    return this.rounds.at(-1)?.voteData.at(-1)
  }

  open(round: number, nominee: number) {
    // Only the first nominee of a day starts a new group.
    if (this.rounds.at(-1)?.round !== round) {
      this.rounds.push({ round, roundTitle: `第${round / 2}天`, voteData: [] })
    }
    this.rounds
      .at(-1)!
      .voteData.push({ beVoteSeqId: nominee, list: { voteTrue: [], voteFalse: [] } })
  }

  add(seat: number, agrees: boolean) {
    this.last?.list[agrees ? 'voteTrue' : 'voteFalse'].push(seat)
  }

  hasVoted(seat: number) {
    const { voteTrue = [], voteFalse = [] } = this.last?.list ?? {}
    return voteTrue.includes(seat) || voteFalse.includes(seat)
  }

  ofRound(round: number): readonly Vote[] {
    return this.rounds.find((entry) => entry.round === round)?.voteData ?? []
  }

  /** Returns the day's nominee with the most valid votes; undefined if tied or without votes. */
  condemned(round: number, validVotes: (voters: readonly number[]) => readonly number[]) {
    const counts = this.ofRound(round)
      .map(({ beVoteSeqId, list }) => ({
        seat: beVoteSeqId,
        count: validVotes(list.voteTrue).length,
      }))
      .filter(({ count }) => count > 0)
      .sort((a, b) => b.count - a.count)
    // Counts of 5 and 3 condemn the first, 4 and 4 nobody. A single nominee wins, as a number
    // never equals undefined.
    return counts[0] && counts[0].count !== counts[1]?.count ? counts[0].seat : undefined
  }
}
