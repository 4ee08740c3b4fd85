/** A seat chosen in a team-vote room. */
export interface SeatPick {
  readonly index: number
  readonly avat: string
  readonly border: string
  readonly id: number
}

/** A sound effect for the voice engine. */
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

/** The minimised room, which is shown as a floating bubble. */
export interface HangingRoom {
  readonly logo: string
  readonly title: string
  readonly gId: number | string
  readonly zId: number | string
}

/** A sound for rooms without a voice channel. `force` drops the sounds queued before it. */
export interface ClipRequest {
  readonly src: string
  readonly force?: boolean
}

/** A gift that waits to be shown. */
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
  /** Only for gifts with a full-screen animation. */
  readonly picUrl?: string
}

/** The player's private note about a seat: a guessed role, and nine marks ("0" or "1"). */
export interface StorytellerSeatNote {
  readonly roleId: number
  readonly state: string
}

/** Action of the player's role, or information for it, in a game without a human storyteller. */
export interface RoleStep {
  readonly gId: number | string
  readonly round: number
  readonly phase: number
  readonly roleId: number
  /**
   * Text for the player. It is "" while `resultRequest` is pending, and for a living spy, who sees
   * a list of roles instead.
   */
  readonly rolelaunch: string
  /** `actionType` of the request for what the role learns; undefined if none is needed. */
  readonly resultRequest?: string
}
