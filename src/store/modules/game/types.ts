/** A seat chosen in a team-vote room. */
export interface SeatPick {
  readonly index: number
  readonly avat: string
  readonly border: string
  readonly id: number
}

/** One sound for the voice engine's effect player. */
export interface SoundEffectRequest {
  readonly soundId: number
  readonly filePath: string
  readonly loopCount: number
  readonly pitch: number
  readonly pan: number
  readonly gain: number
  readonly publish: boolean
  readonly startPos: number
}

/** The minimised room that the floating bubble stands for. */
export interface HangingRoom {
  readonly logo: string
  readonly title: string
  readonly gId: number | string
  readonly zId: number | string
}

/** One clip for a room page's audio player; `force` drops what is queued. */
export interface ClipRequest {
  readonly src: string
  readonly force?: boolean
}

/** A gift on its way to the screen. */
export interface GiftShowItem {
  readonly mId: number | string
  readonly fromUser: string
  readonly fromAvat: string
  readonly toUser: string
  readonly toAvat: string
  readonly giftId: number
  readonly giftName: string
  readonly giftNum: number
  readonly giftImg: string
  readonly isSvga: 0 | 1
  readonly giftIndex: string
  /** on full-screen items */
  readonly picUrl?: string
}

/** The player's private note on a storyteller seat: a suspected role and nine marks. */
export interface StorytellerSeatNote {
  readonly roleId: number
  readonly state: string
}

/** A step of the player's role in a game without a storyteller: an action, or what it learns. */
export interface RoleStep {
  readonly gId: number | string
  readonly round: number
  readonly phase: number
  readonly roleId: number
  /** What to do, or the answer; nothing while the answer is awaited. */
  readonly rolelaunch: string
  /** The call that brings the answer. */
  readonly question?: string
}
