import type { GameOverRes } from './result'
import type { TaskResults } from './teamVote'
import type { AttackMark, UserRecord } from './user'

/** A finished game in a player's list of games. */
export interface GameLogEntry {
  readonly gId: number
  /** 0 = Tolvane, 2 = Ostravel. The app doesn't list other games. */
  readonly zType: number
  readonly roleId: number
  readonly roleName: string
  readonly rolePortrait: string
  /** 0 = the player lost. */
  readonly isSucc: number
  readonly duration: string
  readonly timeShow: string
}

export interface GameLogReply {
  readonly user: Pick<UserRecord, 'userBase' | 'userOutcome'>
  readonly gameLogList: { readonly gameLog: readonly GameLogEntry[] }
}

/** Course of a team-vote game. The replay contains it, the result after the game doesn't. */
export interface TeamVoteCourse {
  readonly gameUserCount: number
  readonly taskResult: TaskResults
  /** Seats that have held the goddess, first holder first. */
  readonly goddesCheckList: readonly number[]
  readonly killAttackList: readonly AttackMark[]
}

type ReplayResult = Omit<GameOverRes, 'user' | 'medalCompleteList'>

export interface TeamVoteReplay extends ReplayResult, TeamVoteCourse {}

/** Course of a storyteller game. The replay contains it, the result after the game doesn't. */
export interface StorytellerCourse {
  readonly roleSetting: Readonly<
    Record<'villagerNums' | 'outSidersNums' | 'clawNums' | 'devilNums', number | string>
  >
  /** All events of the game, by day and night. */
  readonly gameStreamList: readonly {
    readonly roundTitle: string
    readonly actionRecord: readonly string[]
  }[]
}

export interface StorytellerReplay extends ReplayResult, StorytellerCourse {}
