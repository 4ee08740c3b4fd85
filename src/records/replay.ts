import type { ApiReply } from './reply'
import type { GameOverRes } from './result'
import type { TaskResults } from './teamVote'
import type { AttackMark, SeatList, UserRecord } from './user'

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

export interface GameLogReply extends ApiReply {
  readonly user?: Pick<UserRecord, 'userBase' | 'userOutcome'>
  readonly gameLogList?: { readonly gameLog: readonly GameLogEntry[] }
}

/** What a replay of a team-vote game tells beside its result. */
export interface TeamVoteCourse {
  readonly gameUserCount: number
  readonly taskResult: TaskResults
  /** The first holder of the goddess, then every seat that was checked. */
  readonly goddesCheckList: readonly number[]
  readonly killAttackList: readonly AttackMark[]
}

export interface TeamVoteReplay
  extends ApiReply, Omit<GameOverRes, 'user' | 'medalCompleteList'>, TeamVoteCourse {}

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

export interface StorytellerReplay extends ApiReply, StorytellerCourse {
  /** 1 = the evil side won */
  readonly gameResult: number | string
  readonly addExperience: number
  readonly niceUser?: SeatList
  readonly badUser?: SeatList
}
