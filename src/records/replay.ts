import type { GameOverRes } from './result'
import type { TaskResults } from './teamVote'
import type { AttackMark, UserRecord } from './user'

/** A finished game as its player's log tells it. */
export interface GameLogEntry {
  readonly gId: number
  /** 0 Tolvane, 2 Ostravel */
  readonly zType: number
  readonly roleId: number
  readonly roleName: string
  readonly rolePortrait: string
  /** 0 = lost */
  readonly isSucc: number
  readonly duration: string
  readonly timeShow: string
}

export interface GameLogReply {
  readonly user: Pick<UserRecord, 'userBase' | 'userOutcome'>
  readonly gameLogList: { readonly gameLog: readonly GameLogEntry[] }
}

/** What a replay of a team-vote game tells beside its result. */
export interface TeamVoteCourse {
  readonly gameUserCount: number
  readonly taskResult: TaskResults
  /** The first holder of the goddess, then every seat that was checked. */
  readonly goddesCheckList: readonly number[]
  readonly killAttackList: readonly AttackMark[]
}

type ReplayResult = Omit<GameOverRes, 'user' | 'medalCompleteList'>

export interface TeamVoteReplay extends ReplayResult, TeamVoteCourse {}

/** What a replay of a storyteller game tells beside its result. */
export interface StorytellerCourse {
  readonly roleSetting: Readonly<
    Record<'villagerNums' | 'outSidersNums' | 'clawNums' | 'devilNums', number | string>
  >
  /** Stage by stage, one line for everything that happened. */
  readonly gameStreamList: readonly {
    readonly roundTitle: string
    readonly actionRecord: readonly string[]
  }[]
}

export interface StorytellerReplay extends ReplayResult, StorytellerCourse {}
